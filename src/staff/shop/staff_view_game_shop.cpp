/*
 * Runs the shop window: its cards, the countdown to new offers, the message about a changed
 * attribute and a story's guide to a free offer. Init sets up the cards and has to come before
 * Show. RefreshWindow reloads the cards from the saved offers and restarts Heartbeat, which picks
 * new offers once the last refresh is too long ago. ShowStoryGuide scrolls down and shows a free
 * copy of slot 1; a tap on that ends in EndStoryGuide.
 */
#include "staff/shop/staff_view_game_shop.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/interface/scroll_view.h"
#include "engine/interface/text.h"
#include "engine/storage/saves.h"
#include "framework/tessel/format.h"
#include "framework/vela/tools.h"
#include "staff/shop/staff_slot_game_shop.h"
#include "staff/stories/staff_view_guide.h"
#include "staff/views/staff_hud_panels.h"
#include "state/feed_back_manager.h"
#include "state/save/saved_time.h"
#include "state/save/staff_save_data.h"
#include "state/save/staff_task_data.h"
#include "state/tables/new_config.h"

namespace {

using StaffConst::Key_Staff_GameShop_LastRefresh_Time;

constexpr float kHeartbeatSeconds = 0.5f;
constexpr double kSecondsPerDay = 24 * 60 * 60;

constexpr float kScrollDelay = 0.1f;
constexpr float kScrollMargin = 30;
constexpr float kLongestScroll = 1400, kLongestScrollSeconds = 0.8f;

// Negative if new offers are overdue.
double SecondsUntilRefresh() {
  const int64_t waited = SavedTime::SecondsSince(StaffSaveData::File(), Key_Staff_GameShop_LastRefresh_Time);
  return NewConfig::data_shopConfig().refreshPropTime - static_cast<double>(waited);
}

}  // namespace

void StaffView_GameShop::Describe(Type<StaffView_GameShop>& type) {
  using Shop = StaffView_GameShop;
  type.Fields<&Shop::StoreScrollRect, &Shop::viewport_Content, &Shop::timeLimitGiftTs, &Shop::timeStamp_Text,
              &Shop::_closeMaskObj, &Shop::closeButton, &Shop::itemsRoot, &Shop::attributeChangeNode,
              &Shop::storyGuideObj, &Shop::storyAntiMask>();
}
DESCRIBED(StaffView_GameShop);

void StaffView_GameShop::Init() {
  for (SceneObject* control : {_closeMaskObj, closeButton}) {
    Tools::AddButtonEvent(control, [] {
      FeedBackManager::Instance()->ClickBtn();
      StaffView_MainUI::Instance()->HideGameShop();
    });
  }
  for (SceneObject* card : itemsRoot->Children()) {
    _shopSlotViews.push_back(card->GetOrAdd<StaffSlot_GameShop>());
    _shopSlotViews.back()->Init(card->Index() + 1);
  }
  // A new save counts as last refreshed at time 0, so its offers are overdue at once.
  // InitRedDotByHeart below reads this value.
  StaffSaveData::File().SetIfMissing(Key_Staff_GameShop_LastRefresh_Time, "0");

  firstSlotView = storyGuideObj->Add<StaffSlot_GameShop>();
  firstSlotView->Init(1);
  firstSlotView->isStoryView = true;
  storyGuideObj->SetActive(false);

  InitRedDotByHeart();
  attributeChangeNode->SetActive(false);
}

void StaffView_GameShop::InitRedDotByHeart() {
  if (!StaffSaveData::IsFunctionUnlock(EFunction::商城系统)) return;
  // Sets just the red dot; Heartbeat picks the offers themselves once the shop opens.
  if (SecondsUntilRefresh() < 0 || StaffTaskData::GameShopSlotDic().empty()) SetFresh(true);
}

void StaffView_GameShop::SetFresh(bool fresh) {
  StaffSaveData::SaveShopFreshRedDot(fresh);
  StaffView_MainUI::UI_LeftUpPanel->RefreshShopRedDot();
}

void StaffView_GameShop::Show() {
  Object()->SetActive(true);
  RefreshWindow();
}

void StaffView_GameShop::Hide() {
  Object()->SetActive(false);
  attributeChangeNode->SetActive(false);
  StoreScrollRect->StopMovement();
  viewport_Content->SetAnchoredPosition({});
}

// The offers

void StaffView_GameShop::RefreshWindow() {
  RefreshView();
  storyAntiMask->SetActive(false);
}

void StaffView_GameShop::RefreshView() {
  // A purchase refreshes the window too, so without this stop the heartbeats would pile up.
  heartbeat_.Stop();
  heartbeat_ = StartRoutine(Heartbeat());  // its first beat picks new offers if they are due
  RefreshSlots(true);
  firstSlotView->RefreshSlotModel(true);
}

void StaffView_GameShop::RefreshSlots(bool isStorageData) {
  for (const Ref<StaffSlot_GameShop> slot : _shopSlotViews) {
    if (slot->Object()->IsActiveSelf()) slot->RefreshSlotModel(isStorageData);
  }
}

Routine StaffView_GameShop::Heartbeat() {
  while (true) {
    if (SecondsUntilRefresh() < 0) {
      // Starts a full period again; otherwise each beat would pick new offers.
      StaffSaveData::File().Set(Key_Staff_GameShop_LastRefresh_Time, std::to_string(Time::UtcSeconds()));
      RefreshSlots(false);
      SetFresh(true);
    }
    // Drops whole days from the countdown: 30 hours left are 108000 seconds, of which 21600
    // remain, so the text shows 6 hours.
    const float seconds = static_cast<float>(std::fmod(SecondsUntilRefresh(), kSecondsPerDay));
    timeStamp_Text->SetText("下次刷新 : " + Format::ConvertFloatToTimeString_HMS(seconds));
    co_await Seconds(kHeartbeatSeconds);
  }
}

void StaffView_GameShop::ShowAttributeChange(std::string_view text, float value) {
  if (value == 0) return;
  const auto write = [this](std::string_view name, std::string_view words, bool show) {
    SceneObject* label = attributeChangeNode->NeedInChildren(name);
    label->Need<engine::Text>()->SetText(words);
    label->SetActive(show);
  };
  write("attribute", text, true);
  // A value of 5 shows " +5" in green, and -5 shows " -5%" in red; the other label is hidden.
  write("Text_green", FormatText(" +{0}", value), value > 0);
  write("Text_red", FormatText(" -{0}%", std::abs(value)), value < 0);
  attributeChangeNode->SetActive(true);
  attributeChangeNode->Need<engine::Animator>()->Play("Tips_up");
}

// A story's free offer

Routine StaffView_GameShop::ShowStoryGuide() {
  // RefreshWindow lowers this mask, so it has to run before the guide starts, not during the
  // scroll.
  storyAntiMask->SetActive(true);
  co_await ScrollTo(timeLimitGiftTs);
  storyGuideObj->SetActive(true);
  StaffView_Guide::Instance()->ShowForceGuide(storyGuideObj);
  storyAntiMask->SetActive(false);
}

void StaffView_GameShop::EndStoryGuide() {
  StaffView_Guide::Instance()->ExitGuide();
  storyGuideObj->SetActive(false);
  // Slot 1 counts as bought even if its type is not for sale and the tap gave nothing.
  StaffTaskData::FreshSlotBuyState(1, true);
  StaffView_MainUI::Instance()->ShowGameShop();
}

Routine StaffView_GameShop::ScrollTo(Ref<engine::Rectangle> block) {
  co_await Seconds(kScrollDelay);
  const Vec2 origin = viewport_Content->AnchoredPosition();
  // A block 200 high at y = -900 gives -100 + 900 - 30 = 770, which takes 770 * 0.8 / 1400 = 0.44
  // seconds. Targets beyond 1400 take 0.8 seconds. For a target of 0 or less the loop doesn't run,
  // and the content stays where it is.
  const float target = -0.5f * block->Size().y - block->AnchoredPosition().y - kScrollMargin;
  Log("初始高度：", origin.y, " 目标高度：", target);
  const float duration = std::min(target, kLongestScroll) * kLongestScrollSeconds / kLongestScroll;
  for (float t = 0; t < duration;) {
    t += Time::FrameSeconds();
    // In the last step t has reached duration, so Clamp01 gives 1 and the content lands exactly on
    // the target.
    viewport_Content->SetAnchoredPosition({origin.x, Lerp(origin.y, target, Clamp01(t / duration))});
    co_await NextFrame();
  }
}
