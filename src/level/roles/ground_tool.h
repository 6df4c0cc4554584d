#pragma once

#include "framework/engine_names.h"

class Src_BaseRoleControl;

// Added to the root of a tool that is pushed along the ground. A cheering worker lets go of the tool, or the
// raised arms would swing it overhead. With a ToolBumper on the same object, the tool also stops at fences.
class GroundTool : public Component {
 public:
  static GroundTool* HeldBy(const Component& worker);  // null if the worker pushes nothing

  void LetGo(const Src_BaseRoleControl& worker);  // the tool no longer moves with the worker

  float restHeight = 0;  // for a carried tool: how high its origin is once it is put down

  static void Describe(Type<GroundTool>& type);
  void OnEnable() override;
  void OnDisable() override;
};
