#pragma once

#include "demo/skin/u_character_controller.h"

namespace Vela::Skin {

// One character, and a row of buttons for each thing that it wears.
class Main : public Component {
 public:
  UCharacterController* character = nullptr;  // the registry keeps it
  bool combine = true;                        // holds from the next change on

  void OnStart() override;
  void OnFrame() override { App::Game().Update(); }
  void OnDebugGui() override;

 private:
  void ShowRow(int row);

  std::array<int, 5> worn_{0, 2, 0, 0, 1};  // the variant of weapon, head, chest, hand and feet
};

// Builds a character from templates, beside its own object.
class Src_SkinBind : public Component {
 public:
  void Bind();
  void RefreshSkinData(Model newHead, Model chest, Model newLeg, Model feet);

  bool combine = false;
  Model skeleton, head, body, hand, leg, foot, weapon;
  Ref<SceneObject> root;  // the character

  static void Describe(Type<Src_SkinBind>& type);
  void OnStart() override { Bind(); }
};

}  // namespace Vela::Skin
