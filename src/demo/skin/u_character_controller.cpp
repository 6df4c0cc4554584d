/*
 * Builds a character from a copied skeleton, skinned parts merged into it and a weapon hung on its
 * hand, and switches it between standing and attacking. Part names are turned into templates and
 * end up in the same merge as parts that are given directly. App holds the manager, whose Update
 * passes each frame on to the characters it created.
 */
#include "demo/skin/u_character_controller.h"

#include "characters/u_combine_skinned_mgr.h"
#include "engine/animation/animator.h"
#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"

namespace Vela::Skin {
namespace {

constexpr float kDegreesPerSecond = 90;

PerRun<App> app;

Model Resource(const std::string& name) { return engine::BuiltIn("Prefab/" + name); }

}  // namespace

UCharacterController::UCharacterController(int number, const std::string& skeletonName,
                                           const std::string& weapon, PartNames parts, bool combine)
    : Instance(Copy(Resource(skeletonName))),
      skeleton(skeletonName),
      equipment_head(std::move(parts[0])),
      equipment_chest(std::move(parts[1])),
      equipment_hand(std::move(parts[2])),
      equipment_feet(std::move(parts[3])),
      index(number) {
  // Parts and weapon go onto Instance, which the initializer list has already made. PlayStand has
  // to follow the line that sets animationController, because it uses it.
  WearNamedParts(combine);
  ChangeWeapon(weapon);
  animationController = Instance->Need<engine::Animator>();
  PlayStand();
}

UCharacterController::UCharacterController(int number, const Model& bones, const Model& weapon,
                                           const std::vector<Model>& parts, bool combine)
    : Instance(Copy(bones)), index(number) {
  // animationController stays unset here, and PlayStand and PlayAttack would use it. Update gets
  // by without it because it tests animationState first, which stays 0.
  ChangeEquipment(parts, combine);
  ChangeWeapon(weapon);
}

void UCharacterController::ChangeEquipment(int slot, const std::string& name, bool combine) {
  std::string* const slots[] = {&equipment_head, &equipment_chest, &equipment_hand, &equipment_feet};
  // Any other slot changes no name, but the four parts are still merged again.
  if (slot >= 0 && slot < std::ssize(slots)) *slots[slot] = name;
  WearNamedParts(combine);
}

void UCharacterController::WearNamedParts(bool combine) {
  ChangeEquipment({Resource(equipment_head), Resource(equipment_chest), Resource(equipment_hand),
                   Resource(equipment_feet)},
                  combine);
}

// Merging only reads the parts, so their templates can be used directly.
void UCharacterController::ChangeEquipment(const std::vector<Model>& parts, bool combine) {
  std::vector<engine::SkinnedMeshRenderer*> meshes;
  for (const Model& part : parts) {
    if (part) meshes.push_back(part->Root()->GetInChildren<engine::SkinnedMeshRenderer>(true));
  }
  UCombineSkinnedMgr::CombineObject(&*Instance, meshes, combine);
}

void UCharacterController::ChangeWeapon(const std::string& name) { ChangeWeapon(Resource(name)); }

void UCharacterController::ChangeWeapon(const Model& weapon) {
  // Returns before the old weapon is destroyed, so a null template leaves the current one in the
  // hand.
  if (!weapon) return;
  Destroy(WeaponInstance);
  WeaponInstance = Copy(weapon, Instance->FindInChildren("weapon_hand_r"));
  WeaponInstance->SetLocalPlacement(kZero, kNoRotation, kOne);
}

void UCharacterController::PlayStand() {
  animationController->Play("breath");
  animationState = 0;
}

void UCharacterController::PlayAttack() {
  animationController->Play("attack1");  // leads on to attack2, 3 and 4
  animationState = 1;
}

void UCharacterController::Update() {
  if (!Instance) return;
  // A frame can step past the end of the clip, say from 0.98 to 1.01, so this tests for at least
  // 1.
  if (animationState == 1 && animationController->IsInState("attack4") &&
      animationController->StateTime() >= 1)
    PlayAttack();
  // The turn scales with the frame time: a frame of 0.02 s turns by 1.8 degrees, and a full circle
  // takes 4 s.
  if (rotate)
    Instance->SetRotation(Euler(0, kDegreesPerSecond * Time::FrameSeconds(), 0) * Instance->Rotation());
}

void UCharacterMgr::Update() {
  for (auto& [number, character] : characterDic) character.Update();
}

App& App::Game() { return *app; }

}  // namespace Vela::Skin
