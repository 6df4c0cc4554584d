#pragma once

#include "demo/skin/u_character_controller.h"

namespace Vela::Skin {

// One character, and a row of buttons for each thing that it wears.
class Main : public Component {
 public:
  static constexpr int DEFAULT_WEAPON = 0, DEFAULT_HEAD = 2, DEFAULT_CHEST = 0, DEFAULT_HAND = 0,
                       DEFAULT_FEET = 1;
  static constexpr bool DEFAULT_COMBINEMATERIAL = true;

  UCharacterController* character = nullptr;  // owned by UCharacterMgr
  bool combine = DEFAULT_COMBINEMATERIAL;     // applies from the next change on

  void OnStart() override;
  void OnFrame() override { App::Game().Update(); }
  void OnDebugGui() override;

 private:
  void ShowRow(int row);

  // The chosen variant in each row.
  std::array<int, 5> worn_{DEFAULT_WEAPON, DEFAULT_HEAD, DEFAULT_CHEST, DEFAULT_HAND, DEFAULT_FEET};
};

// Builds a character from templates, as a sibling of its own object.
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
