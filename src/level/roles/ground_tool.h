#pragma once

#include "framework/engine_names.h"

class Src_BaseRoleControl;

// On the root of a tool that runs on the ground. A cheering worker lets go of it, or his raised arms would
// swing it overhead. With a ToolBumper beside it, it also stops at fences.
class GroundTool : public Component {
 public:
  static GroundTool* HeldBy(const Component& worker);  // none when he pushes nothing

  void LetGo(const Src_BaseRoleControl& worker);  // it stays where it is, wherever he turns

  float restHeight = 0;  // of a tool that is carried and then put down: its origin above the ground

  static void Describe(Type<GroundTool>& type);
  void OnEnable() override;
  void OnDisable() override;
};
