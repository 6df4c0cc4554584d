/*
 * Works out the player's speeds, capacity and strength from the role's numbers and the running
 * boost, and hands them to the objects that use them. Nothing here watches for changes, so the
 * matching update has to be called again after a skin, a boost or a base number changes.
 */
#include "level/roles/player_properties_writer.h"

#include "level/play_manager.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/role_tools_logic.h"
#include "level/roles/src_player_control.h"
#include "level/skills/skill_buff_manager.h"
#include "level/work/base_step_class.h"
#include "state/role_data.h"
#include "state/save/game_data.h"
#include "state/tables/new_config.h"

namespace {

constexpr float kBoostedBagScale = 1.5f;

Src_PlayerControl& Player() { return *PlayManager::instance->player; }

// Without a skill manager, there is no boost.
bool IsBoosted() {
  SkillBuffManager* skills = SkillBuffManager::Instance();
  return skills && skills->IsUsing(ESkillBuffType::属性提升);
}

}  // namespace

void PlayerPropertiesWriter::UpdatePlayerSpeed() {
  const SkinData::RolePropertyAfterSkin& numbers = RoleData::BaseAndSkinData;
  // The boost is added to the multiplier, not multiplied by it: 1.2 with a boost of 0.5 gives 1.7,
  // so a base speed of 5 becomes 8.5. Despite its name, mul_workSpd scales walking and carrying
  // too.
  const float factor =
      numbers.mul_workSpd + (IsBoosted() ? NewConfig::data_SkillBuffConfig().skill_3_speed_value : 0);
  const float walking = factor * numbers.baseMoveSpd;
  const float carrying = factor * numbers.baseNonWorkMoveSpd;
  const float working = factor * numbers.baseWorkSpd;
  const float animateRatio = NewConfig::data_commonConfig().baseAnimateRatio;

  Src_PlayerControl& player = Player();
  IKAnimatorController& driver = *player.playerMoveAndAnimatorController;
  // The animation speed follows the moving speed, so the steps keep matching the ground covered.
  // Of the three sets, only the one for the player's present state applies at once.
  driver.InitBaseSpeed(walking, RoleData::baseTurnSpeed(), walking * animateRatio);
  driver.InitHandedSpeed(carrying, RoleData::nonWorkTurnSpeed(), carrying * animateRatio);
  driver.InitWorkSpeed(working, RoleData::workTurnSpeed(), working * animateRatio);
  Log(FormatText("当前速度 {0}， 动画速度 {1}", player.moveSpeed, player.aniSpeed));
}

void PlayerPropertiesWriter::UpdatePlayerCapacity() {
  const SkinData::RolePropertyAfterSkin& numbers = RoleData::BaseAndSkinData;
  const bool boosted = IsBoosted();
  const float factor =
      numbers.mul_capacity + (boosted ? NewConfig::data_SkillBuffConfig().skill_3_capacity_value : 0);

  Src_PlayerControl& player = Player();
  // The bag grows only if the boost is on and the whole factor exceeds 1.
  player.roleToolsLogic->ScaleBag(boosted && factor > 1 ? kBoostedBagScale : 1);
  player.capacity = factor * numbers.baseCapacity;
  // The step is told after the new capacity is in place. Between steps there is none to tell.
  if (BaseStepClass* step = PlayManager::instance->currentStepClass) step->UpgradeCapacity();
  player.strength = GameData::CurrentStrength();
}

void PlayerPropertiesWriter::UpdatePlayerAppearance() {
  Player().roleToolsField->ChangeRoleMaterial();
  Player().roleToolsField->PlayFX();
}
