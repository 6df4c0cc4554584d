#pragma once

#include "framework/engine_names.h"

class Src_BaseRoleControl;

// Added to the root of a tool that the worker puts down to cheer, or the raised arms would swing it overhead.
// With a ToolBumper on the same object, the tool also stops at fences.
class GroundTool : public Component {
 public:
  static GroundTool* HeldBy(const Component& worker);  // null if the worker holds none

  void LetGo(const Src_BaseRoleControl& worker);  // the tool no longer moves with the worker

  float restHeight = 0;  // the height at which a carried tool is put down; 0 if it is on the ground already

  static void Describe(Type<GroundTool>& type);
  void OnEnable() override;
  void OnDisable() override;
};
