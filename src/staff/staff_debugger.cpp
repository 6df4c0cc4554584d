/*
 * Draws the testers' panel and runs its commands, which change the save and in many cases bring
 * the running house up to date. The GUI is immediate: OnDebugGui draws the panel anew at each
 * call, and a button's draw call also returns whether it was pressed, so a command sits right
 * behind its button. The Draw methods share one grid, measured in fractions of the screen, so a
 * new control needs a free cell. Text typed into the fields lives in the component's members and
 * is parsed only when a command needs it.
 */
#include "staff/staff_debugger.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "bridges/msg_staff_to_greenhold.h"
#include "engine/assets/describe.h"
#include "engine/assets/numbers.h"
#include "engine/debug/debug_gui.h"
#include "engine/host/screen.h"
#include "engine/scene/scenes.h"
#include "engine/storage/saves.h"
#include "framework/const_strings.h"
#include "sdk/sdk_wrap.h"
#include "staff/activities/staff_activity_manager.h"
#include "staff/house/staff_furniture_node.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_room.h"
#include "staff/house/staff_scene.h"
#include "staff/people/staff_pet_ctr.h"
#include "staff/people/staff_pet_random_action.h"
#include "staff/people/staff_role_logic.h"
#include "staff/shop/staff_gift_manager.h"
#include "staff/stories/staff_story_manager.h"
#include "staff/views/staff_ui_special_order_button.h"
#include "staff/views/staff_view_main_ui.h"
#include "staff/wardrobe/staff_activity_skin_exchange.h"
#include "state/ad_manager.h"
#include "state/game_config.h"
#include "state/save/game_data.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_const.h"
#include "state/save/staff_save_data.h"
#include "state/save/staff_task_data.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"
#include "views/ui_loading_canvas.h"

namespace {

using engine::DebugGui;
using engine::Screen;

// Fractions of the screen.
struct Column {
  float x, width;
};
// The left label and the left field start at the same x, so a row can hold only one of them.
constexpr Column kLeftSide{0, 0.26f}, kLeftLabel{0.26f, 0.26f}, kLeftField{0.26f, 0.1f};
constexpr Column kMiddleLabel{0.52f, 0.12f}, kMiddleField{0.64f, 0.1f}, kRightSide{0.74f, 0.26f};
// Row 5 starts at 0.2 of the screen's height and is 0.03 high, which leaves a gap of 0.01 before
// row 6.
constexpr float kRowStep = 0.04f, kRowHeight = 0.03f;
// A screen 2000 high gets size 29: 2000 * 20 / 1334 is 29.98, and OnDebugGui rounds down.
constexpr float kFontShare = 20.f / 1334;

constexpr int kSupplySkill = 101;
constexpr int kItemsAfterStories[] = {1001, 2002};
constexpr int kDayAfterStories = 4;
constexpr int kAllExperience = 10000;
constexpr int kPastAllRooms = 100;
constexpr int kTaskCounts = 10;
constexpr int kOverdueSeconds = 3;

engine::GuiRect Cell(Column column, float row) {
  const Vec2 screen = Screen::Size();
  return {column.x * screen.x, row * kRowStep * screen.y, column.width * screen.x, kRowHeight * screen.y};
}

bool DrawButton(Column column, int row, std::string_view caption) {
  return DebugGui::Button(Cell(column, static_cast<float>(row)), caption);
}

// The caption shows the state before the press; the new state appears with the next draw.
bool SwitchPressed(int row, std::string_view caption, bool isOn) {
  return DrawButton(kLeftSide, row, Concat(caption, isOn ? "开" : "关"));
}

void Switch(int row, std::string_view caption, bool& isOn) {
  if (SwitchPressed(row, caption, isOn)) isOn = !isOn;
}

void DrawInterstitialNotice() {
  const Vec2 screen = Screen::Size();
  if (DebugGui::Button({0.25f * screen.x, 100, 0.5f * screen.x, 0.08f * screen.y},
                       "Interstitial Ads was triggered. \n Click this button to Close")) {
    SdkWrap::IsInterstitialAdsTrigged = false;
  }
}

// Commands

void GiveAll(ItemTypeEnum type, int count) {
  for (const int id : ItemDataSystem::GetTypeItems(type)) ItemDataSystem::AddStackableItem(id, count);
}

void GiveGold(uint64_t amount) {
  Msg_GreenholdToStaff::GoldIncrease(amount);
  StaffManager::Instance()->RefreshBuyTip();
}

void GiveCoins(uint64_t amount) {
  StaffSaveData::CoinsIncrease(amount);
  Msg_GreenholdToStaff::RefreshCoin(amount, /*isAdd=*/true);
}

// The save and the scene's lock room id are changed first, and only then are the rooms, their
// furniture and the experience refreshed to match.
void UnlockAllFurniture() {
  const Ref<StaffManager> hub = StaffManager::Instance();
  StaffSaveData::UnlockAllFurniture();
  StaffSaveData::AddExp(kAllExperience);
  hub->curStaffScene->curLockRoomId = kPastAllRooms;
  for (const Ref<StaffRoom> room : hub->curStaffScene->rooms) {
    room->RefreshUnlockIndex();
    for (const Ref<StaffFurnitureNode> group : room->StaffFurnitureNodes()) group->Refresh();
    room->RefreshScenery();
  }
  hub->curStaffScene->RefreshExp(hub->roleLogic->Object()->Position(), /*isInit=*/false);
}

// Besides skipping, it leaves the save as it should be after the stories: two features unlocked,
// one each of items 1001 and 2002 added, and the chapter set to 4.
void SkipStory() {
  StaffStoryManager::Instance()->SkipStory();
  for (const char* feature : {EFunction::女友系统, EFunction::宠物系统})
    StaffSaveData::SaveFunctionUnlock(feature);
  for (const int item : kItemsAfterStories) ItemDataSystem::AddStackableItem(item, 1);
  engine::Saves::Player().Set(ConstStrings::chapter, kDayAfterStories);
}

void PlayStoryOf(std::string_view taskId) {
  // Text that is no int16_t gives no id, and an id without a table row gives no task; both end
  // quietly. A task without a story reports an error instead.
  const std::optional<int16_t> id = engine::ParseNumber<int16_t>(taskId);
  const 任务表_Entity* task = id ? NewConfig::data_taskAchieve().task.Get(*id) : nullptr;
  if (!task) return;
  if (task->story_name.empty()) return Error("该任务没有剧情");
  StaffSaveData::SaveFunctionUnlock(task->system_unlock);
  StaffStoryManager::Instance()->CreateStory(task->story_name, task->house);
}

void RefreshSkinExchange() {
  // The first press only unlocks the feature; a further press refreshes the activity.
  if (!StaffSaveData::IsFunctionUnlock(EFunction::皮肤兑换系统))
    return StaffSaveData::SaveFunctionUnlock(EFunction::皮肤兑换系统);
  StaffActivityManager::Instance()->activitySkinExchange->RefreshActivity();
}

void UnlockPet() {
  StaffSaveData::UnlockRolePets(StaffSaveData::kFirstPet);
  // Overwrites the list saved under this key with just the first pet, whatever it held before.
  engine::Saves::Player().Set(ConstStrings::petList, std::vector{StaffSaveData::kFirstPet});
  // Resets the views that outlive the scene. Otherwise the screen would stay black if Play has been tapped.
  UI::destroyView<StaffView_MainUI>();
  Msg_GreenholdToStaff::ShowTranslateBlackUI(false);
  UI_LoadingCanvas::Instance()->Hide();
  engine::LoadScene(ConstSceneName::Staff_MainScene);
}

void SpendAllAndRefreshShop() {
  Msg_GreenholdToStaff::GoldConsume(Msg_GreenholdToStaff::CurrGold());
  Msg_StaffToGreenhold::CoinsConsume(Msg_StaffToGreenhold::CurrCoins());
  if (const uint64_t coupons = GameData::CurrAdCoupon(); coupons > 0) GameData::AdCouponConsume(coupons);
  const auto period = static_cast<int64_t>(NewConfig::data_shopConfig().refreshPropTime);
  // Backdates the last refresh by the whole period plus 3 seconds, so the next one is already
  // overdue. With a period of 3600 and a time of 10000, the text "6397" is stored.
  StaffSaveData::File().Set(StaffConst::Key_Staff_GameShop_LastRefresh_Time,
                            std::to_string(Time::UtcSeconds() - period - kOverdueSeconds));
}

}  // namespace

DESCRIBED(StaffDebugger);

void StaffDebugger::OnStart() {
  SetEnabled(GameConfig::instance && GameConfig::instance->buildType == EBuildType::Test);
}

void StaffDebugger::OnDebugGui() {
  const Ref<StaffManager> hub = StaffManager::Instance();
  // The commands below use the manager and its scene without further checks, so nothing is drawn
  // until both exist.
  if (!hub || !hub->curStaffScene) return;
  DebugGui::SetFontSize(FloorToInt(Screen::Size().y * kFontShare));
  // Drawn before the OpenGM check, so the notice can be closed while the panel is shut.
  if (*SdkWrap::IsInterstitialAdsTrigged) DrawInterstitialNotice();
  if (DrawButton(kRightSide, 4, OpenGM ? "关闭GM界面" : "打开GM界面")) OpenGM = !OpenGM;
  if (!OpenGM) return;
  DrawItems();
  DrawHouse();
  DrawStories();
  DrawSpecialOrder();
  DrawSwitches();
}

void StaffDebugger::DrawItems() {
  // A button whose result is ignored serves as a label, here and in the other label cells.
  DrawButton(kMiddleLabel, 5, "礼包ID:");
  DebugGui::TextField(Cell(kMiddleField, 5), giftId);
  DrawButton(kMiddleLabel, 6, "礼包数量");
  DebugGui::TextField(Cell(kMiddleField, 6), giftCount);
  if (DrawButton(kRightSide, 5, "获得礼包")) GiveGift();
  if (DrawButton(kRightSide, 6, "获得所有皮肤装备")) GiveAll(ItemTypeEnum::皮肤, 1);
  if (DrawButton(kRightSide, 8, "增加一百万金币")) GiveGold(100000);
  if (DrawButton(kRightSide, 9, "增加1000金币")) GiveGold(1000);
  if (DrawButton(kRightSide, 10,
                 FormatText("获得5个技能道具{0}", ItemDataSystem::GetStackCount(kSupplySkill))))
    GiveAll(ItemTypeEnum::消耗品, 5);
  if (DrawButton(kRightSide, 18, "增加999代币")) GiveCoins(999);
  if (DrawButton(kLeftSide, 13, "增加2广告券")) GameData::AdCouponIncrease(2);
}

void StaffDebugger::GiveGift() const {
  // Both fields must parse as int16_t or nothing happens; a number that is no item's id reports an
  // error.
  const auto id = engine::ParseNumber<int16_t>(giftId), count = engine::ParseNumber<int16_t>(giftCount);
  if (!id || !count) return;
  if (!NewConfig::data_Items().Items.Get(*id)) return Error("物品ID输入错误");
  ItemDataSystem::AddStackableItem(*id, *count);
  StaffGiftManager::Instance()->CreateNewGift(*id, *count, 0);
}

void StaffDebugger::DrawHouse() {
  const Ref<StaffManager> hub = StaffManager::Instance();
  if (DrawButton(kRightSide, 11, "家具全部解锁")) UnlockAllFurniture();
  // House ids run from 1, so the step wraps round: with 3 houses, 2 % 3 + 1 is 3, and 3 % 3 + 1 is
  // back at 1.
  if (DrawButton(kRightSide, 12, "切换房子"))
    hub->ConvertScene(hub->houseId % static_cast<int>(StaffExcelConfig::data_room->size()) + 1);
  if (DrawButton(kRightSide, 13, "刷新皮肤兑换")) RefreshSkinExchange();
  if (DrawButton(kRightSide, 14, "皮肤兑换首次免费"))
    StaffSaveData::File().Set(StaffConst::Key_Staff_Activity_Skin_Free_State, true);
  if (DrawButton(kRightSide, 15, "增加任务计数10次")) StaffTaskData::GM_AddAmount(kTaskCounts);
  if (DrawButton(kRightSide, 16, "解锁宠物")) UnlockPet();
  // The button is drawn even without a pet; a press then does nothing.
  if (DrawButton(kRightSide, 17, "回窝睡觉") && hub->petCtr) hub->petCtr->npcAI()->GoToPetHouse();
  if (DrawButton(kRightSide, 19, "等3秒刷新商城")) SpendAllAndRefreshShop();
}

void StaffDebugger::DrawStories() {
  if (DrawButton(kRightSide, 7, "跳过剧情")) SkipStory();
  DebugGui::TextField(Cell(kMiddleField, 20), taskId);
  if (DrawButton(kRightSide, 20, "剧情ID")) PlayStoryOf(taskId);
}

void StaffDebugger::DrawSpecialOrder() {
  if (DrawButton(kLeftSide, 8, "解锁特殊任务")) {
    StaffSaveData::UnlockSpecialOrder();
    StaffUI_SpecialOrderButton::InitAtMailbox();
  }
  if (DrawButton(kLeftSide, 9, "特殊任务CD")) {
    StaffSaveData::File().Set(StaffConst::Key_Staff_Special_Order_Unlock, true);
    StaffSaveData::File().Set(StaffConst::Key_Staff_Special_Order_RV_Watched, 0);
    // The order time is saved before InitAtMailbox, so the mailbox's button is set up again with
    // the new state already in the save.
    SpecLevelHandle::SaveLastOrderTime();
    StaffUI_SpecialOrderButton::InitAtMailbox();
  }
  if (DrawButton(kLeftSide, 10, "特殊任务CD剩5秒")) {
    // Passes the full wait less 5 seconds, so a wait of 600 gives 595.
    SpecLevelHandle::SaveLastOrderTime(StaffUI_SpecialOrderButton::WaitSeconds() - 5);
    StaffUI_SpecialOrderButton::InitAtMailbox();
  }
}

void StaffDebugger::DrawSwitches() {
  if (DrawButton(kLeftSide, 7, "切换AB版本")) ABTestSetting::TestSwitchAB();
  DrawButton(kLeftLabel, 7, FormatText("分组:{0}", *ABTestSetting::TestGroup));
  if (DrawButton(kLeftSide, 11, "广告加载状态切换")) {
    SdkWrap::IsAdReady = !*SdkWrap::IsAdReady;
    AdManager::AdPlayCompleted();
  }

  Switch(17, "玩家自动:", *GameTest::s_isPlayAuto);
  DebugGui::TextField(Cell(kLeftField, 18), aiSpdMultiplier);
  if (SwitchPressed(18, "女友超速:", GameTest::isGirlFriendSuper)) {
    // A press counts only while the field holds a number, for switching off too, and each accepted
    // press stores the factor again.
    if (const std::optional<float> factor = engine::ParseNumber<float>(aiSpdMultiplier)) {
      GameTest::isGirlFriendSuper = !*GameTest::isGirlFriendSuper;
      GameTest::girlFriendSuperSpdMultiplier = *factor;
    }
  }
  Switch(19, "自动跑Day:", *GameTest::isAutoRunDay);
  Switch(20, "自动100才过关:", *GameTest::isAuto100Percent);
}
