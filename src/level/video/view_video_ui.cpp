/*
 * Buys the video build's next stage when its button or the space key is pressed, then shows the
 * price of the one after it.
 */
#include "level/video/view_video_ui.h"

#include "engine/assets/describe.h"
#include "engine/input/input.h"
#include "engine/interface/text.h"
#include "framework/vela/tools.h"
#include "level/gold_manager.h"
#include "level/play_manager.h"
#include "level/roles/player_properties_writer.h"
#include "level/video/test_video_manager.h"
#include "state/save/game_data.h"

void View_VideoUI::Describe(Type<View_VideoUI>& type) {
  type.Fields<&View_VideoUI::levelUpBtn, &View_VideoUI::levelUpText, &View_VideoUI::upgradePrice>();
}
DESCRIBED(View_VideoUI);

void View_VideoUI::Init() {
  Tools::AddButtonEvent(levelUpBtn, [this] { UpgradeRole(); });
  ShowPrice();
}

void View_VideoUI::OnFrame() {
  if (engine::Input::KeyPressed("space")) UpgradeRole();
}

void View_VideoUI::UpgradeRole() {
  // Stage 0 is already on show, so the count starts at 1. A limit of 5 allows stages 1 to 4.
  if (upgradeCount >= upgradeLimit) return;
  GoldManager::instance->Consume(upgradeCount * upgradePrice);
  GameData::UpgradeSpeed(1);
  PlayManager::instance->InitRoleData();
  PlayerPropertiesWriter::UpdatePlayerSpeed();
  // Uses the count before it rises, as it still names the stage just paid for.
  TestVideoManager::Instance()->ShowUpgrade(upgradeCount, false);
  ++upgradeCount;
  ShowPrice();
}

void View_VideoUI::ShowPrice() { levelUpText->SetText(Concat("Level ", upgradeCount * upgradePrice)); }
