// Characters that are merged from a skeleton and parts, which can be changed one by one.
#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "framework/engine_names.h"

namespace engine {
class Animator;
}

namespace Vela::Skin {

using Model = std::shared_ptr<Template>;

// One character. Its skeleton, weapon and parts are named after their templates in builtin/Prefab/.
class UCharacterController {
 public:
  using PartNames = std::array<std::string, 4>;  // head, chest, hand, feet

  UCharacterController(int number, const std::string& skeletonName, const std::string& weapon,
                       PartNames parts, bool combine);
  // Parts and weapon may be null. A character created this way plays no animation.
  UCharacterController(int number, const Model& bones, const Model& weapon, const std::vector<Model>& parts,
                       bool combine);

  void ChangeEquipment(int slot, const std::string& name, bool combine);
  void ChangeHeadEquipment(const std::string& name, bool combine) { ChangeEquipment(0, name, combine); }
  void ChangeChestEquipment(const std::string& name, bool combine) { ChangeEquipment(1, name, combine); }
  void ChangeHandEquipment(const std::string& name, bool combine) { ChangeEquipment(2, name, combine); }
  void ChangeFeetEquipment(const std::string& name, bool combine) { ChangeEquipment(3, name, combine); }
  void ChangeEquipment(const std::vector<Model>& parts, bool combine);  // doesn't change the part names
  void ChangeWeapon(const std::string& name);
  void ChangeWeapon(const Model& weapon);

  void PlayStand();
  void PlayAttack();  // four attacks, over and over
  void Update();

  Ref<SceneObject> Instance, WeaponInstance;
  std::string skeleton;
  std::string equipment_head, equipment_chest, equipment_hand, equipment_feet;
  int index;
  bool rotate = false;
  int animationState = 0;  // 1 while attacking
  Ref<engine::Animator> animationController;

 private:
  void WearNamedParts(bool combine);
};

class UCharacterMgr {
 public:
  template <class... Recipe>  // the arguments of either constructor, without the number
  UCharacterController& Generatecharacter(const Recipe&... recipe) {
    const int number = characterIndex++;
    return characterDic.try_emplace(number, number, recipe...).first->second;
  }
  void Removecharacter(const UCharacterController&) {}  // does nothing: others may still use the character
  void Update();

 private:
  int characterIndex = 0;
  std::map<int, UCharacterController> characterDic;
};

struct App {
  static App& Game();
  void Update() { CharacterMgr.Update(); }

  UCharacterMgr CharacterMgr;
};

}  // namespace Vela::Skin
