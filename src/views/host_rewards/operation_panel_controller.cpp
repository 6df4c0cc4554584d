/*
 * Drives the panels that reward the player for opening the game in a certain way. RefreshUI picks
 * the data for the panel's type, and ShowGift turns it into visible and usable buttons. The
 * handlers for taking a gift grant it, record that it was taken and hide the red dot of the
 * button. Gold gifts leave the panel open and refresh it, while the desktop gift closes it. The
 * flags for how the game was entered belong to MiniGameTool, so they outlast the panel.
 */
#include "views/host_rewards/operation_panel_controller.h"

#include "engine/assets/describe.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/interface/text.h"
#include "engine/storage/saves.h"
#include "framework/tessel/format.h"
#include "sdk/analytics.h"
#include "sdk/mini_game_tool.h"
#include "sdk/orb.h"
#include "sdk/texts.h"
#include "state/feed_back_manager.h"
#include "state/save/game_data.h"
#include "state/save/item_data_system.h"
#include "state/tables/new_config.h"
#include "views/gold_effect_new.h"
#include "views/host_rewards/mini_game_button_controller.h"
#include "views/view_gold_and_diamond_ui.h"
#include "views/view_tool_tip_ui.h"

namespace {

using engine::Saves;

constexpr int kGiftGold = 500;
constexpr int kGiftSkill = 103;
constexpr float kFlySeconds = 2;
// Up to this version, hosts can't tell how the game was opened.
constexpr std::string_view kLastHostWithoutFavourites = "2.29.1";

}  // namespace

void OperationPanelController::RefreshUI() {
  const Ref<MiniGameTool> tool = MiniGameTool::Instance();
  if (operationType == OperationType::SideBar) {
    Analytics::LogEvent("侧边栏", "点击侧边栏按钮");
    ShowGift(Saves::Preferences().Has(kSideBarGiftKey), tool->isEnterFromSidebar, Orb::IsFromSidebar());
  } else if (operationType == OperationType::Collect) {
    Analytics::LogEvent("收藏", "点击收藏按钮");
    ShowGift(Saves::Preferences().Has(kCollectGiftKey), tool->isEnterFromCollect, Orb::IsFromFavorite());
  } else {
    Analytics::LogEvent("加桌", "点击加桌按钮");
    ShowGift(tool->HasTodayGotGift, tool->isEnterFromDesktop, Orb::IsFromDesktop());
  }
}

// Two of the panels show either "GotoBtn" or "GetBtn". The other two show both, and lock "GetBtn" at first.
// Also sets `hasEntered` if the player opened the game in the way that earns this gift.
void OperationPanelController::ShowGift(bool isTaken, bool& hasEntered, bool entersNow) {
  const bool showsBoth = operationType == OperationType::ToDeskWX || operationType == OperationType::Collect;
  if (showsBoth) {
    fadedBar_ = View_GoldAndDiamondUI::Instance();
    // The coins stay invisible until OnDisable brings them back.
    fadedBar_->coinsRoot->SetAlpha(0);
  }
  hasEntered |= !isTaken && entersNow;
  SceneObject* take = bg->NeedInChildren("GetBtn");
  bg->NeedInChildren("Text")->SetActive(isTaken);
  bg->NeedInChildren("GotoBtn")->SetActive(!isTaken && (showsBoth || !hasEntered));
  take->SetActive(!isTaken && (showsBoth || hasEntered));
  if (!showsBoth) return;
  // The first child of "GetBtn" is visible just while the button is locked.
  take->NeedChild(0)->SetActive(!hasEntered);
  take->Need<engine::Button>()->SetInteractable(hasEntered);
}

void OperationPanelController::OnDisable() {
  // fadedBar_ is set only by panels that faded the coins, so the others leave the bar alone. The
  // exchange clears it, so the coins are restored once per fade.
  if (const Ref<View_GoldAndDiamondUI> bar = std::exchange(fadedBar_, nullptr)) bar->ShowCurrency_Coin();
}

void OperationPanelController::SideBarGet() {
  Analytics::LogEvent("侧边栏", "领取侧边栏奖励");
  TakeGoldGift(kSideBarGiftKey);
}

void OperationPanelController::CollectGet() {
  Analytics::LogEvent("收藏", "领取收藏奖励");
  TakeGoldGift(kCollectGiftKey);
}

void OperationPanelController::TakeGoldGift(std::string_view key) {
  StartRoutine(GetMoney(kGiftGold));
  // Must be stored before RefreshUI, which looks for this key to decide whether the gift is taken.
  // Only its presence counts, not the value.
  Saves::Preferences().Set(key, 1);
  controller->HideDot();
  RefreshUI();
}

void OperationPanelController::CollectGo() {
  // On these hosts, pressing the button is itself accepted as entering from the favourites. The
  // limit is included: 2.29.1 sets the flag, 2.30.0 doesn't.
  if (Orb::CompareVersion(Orb::BaseLibraryVersion(), kLastHostWithoutFavourites) <= 0)
    MiniGameTool::Instance()->isEnterFromCollect = true;
  Hide();
}

void OperationPanelController::AddToDeskGet() {
  Analytics::LogEvent("加桌", "领取加桌奖励");
  GetSkillItem(kGiftSkill, 1);
  Saves::Preferences().Set("HasTodayGotGift", Cloudmere::DayText(Cloudmere::Today()));
  // Comes after today's date has been stored under "HasTodayGotGift".
  MiniGameTool::Instance()->CheckDate();
  controller->HideDot();
  Hide();
}

void OperationPanelController::GetSkillItem(int type, int count) {
  ItemDataSystem::AddStackableItem(type, count);
  View_ToolTipUI::Open("领取奖励成功！");
}

Routine OperationPanelController::GetMoney(int value) {
  // The save is changed before the animation, because TextNumberUpdate subtracts the gift from the
  // new balance.
  GameData::GoldIncrease(value);
  co_await TextNumberUpdate(bg->NeedInChildren("GetBtn"), value);
  Log("获得500钞票");
}

Routine OperationPanelController::TextNumberUpdate(Ref<SceneObject> startPoint, int endNum) {
  // Sets the text back so that it has something to count up from: with 1200 in the save after a
  // gift of 500, it shows 700 first.
  View_GoldAndDiamondUI::Instance()->gold->SetText(Format::numToKMB(GameData::CurrGold() - endNum));
  // The icons start at the button that was pressed. SetStartPos has to follow in the same frame,
  // before the effect's routine reads the position.
  GoldEffectNew::Create(ECurrencyType::Gold, endNum)->SetStartPos(startPoint->Position());
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().钞票增加);
  // Holds up the caller while the icons fly; GetMoney writes its log line only after this.
  co_await Seconds(kFlySeconds);
}

void OperationPanelController::Describe(Type<OperationPanelController>& type) {
  type.Fields<&OperationPanelController::operationType, &OperationPanelController::controller>();
  type.Calls<&OperationPanelController::Hide, &OperationPanelController::SideBarGet,
             &OperationPanelController::SideBarGOTest, &OperationPanelController::CollectGo,
             &OperationPanelController::CollectGet, &OperationPanelController::AddToDesk,
             &OperationPanelController::AddToDeskGet>();
}
DESCRIBED(OperationPanelController);
