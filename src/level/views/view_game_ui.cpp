/*
 * Runs the display during a level, with its counters, progress bars, tips, upgrade window and
 * finish button, and then leads from the result back home. OnWake sets the starting state, after
 * which the level's code calls the methods that show, hide or fill a part. Reveal works on top of
 * that: it fades groups of parts by stage and leaves their active flags alone. The counters belong
 * to a panel shared with the result view, so gold updates stop once the level is over. The exits
 * meet in CloseGame, where isClosing_ lets the first call through.
 */
#include "level/views/view_game_ui.h"

#include "characters/staff_ai_base.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/interface/layout.h"
#include "engine/interface/text.h"
#include "engine/routines/tween.h"
#include "framework/tessel/engine_tools.h"
#include "framework/tessel/format.h"
#include "framework/tessel/launch_coms.h"
#include "framework/tessel/ui.h"
#include "framework/vela/tools.h"
#include "level/challenges/game_task_handler.h"
#include "level/game_manager.h"
#include "level/main_game_scene.h"
#include "level/play_manager.h"
#include "level/props/side_button_item.h"
#include "level/roles/src_player_control.h"
#include "level/views/view_completed_ui.h"
#include "level/work/base_step_class.h"
#include "level/work/grass/garden_views.h"
#include "sdk/adverts/ferrow_admanager.h"
#include "state/feed_back_manager.h"
#include "state/save/game_data.h"
#include "state/step_facts.h"
#include "state/tables/new_config.h"
#include "views/currency_tools.h"
#include "views/view_gold_and_diamond_ui.h"
#include "views/view_transitions.h"

using engine::Animator;
using engine::Text;

namespace {

constexpr char kResultPath[] = "Assets/Game/UI/View_CompletedUI.prefab";
constexpr std::string_view kFull = "已满", kEmpty = "空";
constexpr float kFirstCountSeconds = 0.2f;
constexpr int kFirstDayWithBoostOffer = 4;
constexpr float kBoostOfferAfterSeconds = 3;
constexpr float kAutoTestResultSeconds = 2;
constexpr float kFadeSeconds = 1.5f;
constexpr float kRevealSeconds = 0.2f;

bool IsBuild(EBuildType type) { return GameConfig::instance->buildType == type; }

// For parts that may be missing: a null object is skipped.
void ShowIfPresent(SceneObject* object, bool shown) {
  if (object) object->SetActive(shown);
}

void ToggleAutomaticWalk() {
  StaffAIBase* planner = PlayManager::instance->player->Get<StaffAIBase>();
  if (!planner) return;
  if (planner->OpenAI()) {
    // Both branches move the planner while its AI is on: StopMove comes before switching it off,
    // and StartMove after switching it on.
    planner->StopMove();
    planner->SetOpenAI(false);
  } else {
    planner->SetOpenAI(true);
    planner->StartMove();
  }
}

bool HasChallenge() {
  const Ref<GameTaskHandler> tasks = LaunchComs::GetCom<GameTaskHandler>();
  return tasks && tasks->gameTaskLaunchCom;
}

// Shows the offer a while after the player's first step.
Routine OfferBoost(Ref<SceneObject> offer) {
  co_await Until([] {
    const Ref<PlayManager> level = PlayManager::instance;  // the player may leave before the first step
    return level && level->player && level->player->beginWork;
  });
  co_await Seconds(kBoostOfferAfterSeconds);
  // The work may have ended during the wait. In that case, the offer stays hidden.
  offer->SetActive(!PlayManager::instance->IsWorkOver());
}

}  // namespace

void View_GameUI::Describe(Type<View_GameUI>& type) {
  using Hud = View_GameUI;
  type.Fields<&Hud::MainBar, &Hud::textPaintProgress, &Hud::barPaintProgress, &Hud::barPowderProgress,
              &Hud::DiamondBar, &Hud::DiamondBarTextProgress, &Hud::DiamondBarProgress,
              &Hud::DiamondBarParticle, &Hud::FallBucketBar, &Hud::barFallBucketProgress,
              &Hud::Tran_roleHeadCount, &Hud::emptyTip, &Hud::stockedTip, &Hud::Tran_operateTips,
              &Hud::btnSetting, &Hud::Panel_MainGame, &Hud::Panel_SkillBuffUI, &Hud::Panel_Setting,
              &Hud::Upgrades, &Hud::UpgradesTips, &Hud::OperateTips, &Hud::OperateTipsWord,
              &Hud::SurpriseWindow, &Hud::PropTimeShow, &Hud::SideButtonItems, &Hud::FeelRoot,
              &Hud::BatteryRootObj, &Hud::YellowBattery, &Hud::RedBattery, &Hud::btn_quickFinish,
              &Hud::txt_specLevelCountDown, &Hud::specLevelTs, &Hud::specLevelBar,
              &Hud::txt_specLevelProgress, &Hud::SkillBuffPopup>();
}
DESCRIBED(View_GameUI);

void View_GameUI::OnWake() {
  // Comes first, because the counters updated further down are taken from the shared panel here.
  UseCommonPanel();
  ShowSettingBtn();
  HideFallBucketBar();
  ShowBatteryUI(false);
  // Also turns on MainBar, as the two kinds of bar replace each other.
  ShowSpecLevel(false);
  SetMainBarProgress(0);
  HideRoleHeadInfo();
  HideFallOperateTips();
  HideSideButtonItems();
  Panel_SkillBuffUI->SetActive(false);
  Tools::AddButtonEvent(btnSetting, [this] {
    FeedBackManager::Instance()->ClickBtn();
    Panel_Setting->SetActive(true);
  });

  UpdateGold(GameData::CurrGold(), kFirstCountSeconds);
  UpdateDiamond(GameData::CurrDiamond(), kFirstCountSeconds);
  HideUpgradeTip();
  SetUpTestButton();
  // Runs after the steps above have shown the parts, so that recordings have neither the gold
  // counter nor the settings button.
  if (IsBuild(EBuildType::Video)) {
    goldLabel->Parent()->SetActive(false);
    HideSettingBtn();
  }

  EngineTools::AddSimpleBtnClickEvent(btn_quickFinish, [this] { ClickQuickFinish(); });
  btn_quickFinish->SetActive(false);
  // From level 4 on, waits for the first step and then offers a boost, provided that the popup
  // exists.
  if (SkillBuffPopup && GameData::CurrLevel() >= kFirstDayWithBoostOffer)
    StartRoutine(OfferBoost(SkillBuffPopup));
}

void View_GameUI::SetUpTestButton() {
  SceneObject* button = Object()->FindInChildren("测试AI");
  ShowIfPresent(button, IsBuild(EBuildType::AutoTest));
  if (IsBuild(EBuildType::AutoTest)) Tools::AddButtonEvent(button, ToggleAutomaticWalk);
}

void View_GameUI::ShowSettingBtn() {
  // The test sits here and not with the callers, so no call of this method can bring the button
  // into a recording.
  if (!IsBuild(EBuildType::Video)) btnSetting->SetActive(true);
}

// Stages are ordered, and a part is visible from its own stage onwards. Overlay::Bars brings in
// the settings button and the progress bars but keeps the skills, battery and bucket at alpha 0,
// and Overlay::Work adds those. Since only alpha and touches change, other methods can go on
// switching the parts on and off in the meantime.
void View_GameUI::Reveal(Overlay upTo) {
  // Repeating the current stage does nothing, so callers needn't keep track of it.
  if (upTo == revealed_) return;
  revealed_ = upTo;
  const auto reveal = [&](SceneObject* part, Overlay from) {
    if (!part) return;
    auto* group = part->GetOrAdd<engine::CanvasGroup>();
    // An invisible part would otherwise still catch taps.
    group->SetCatchesTouches(upTo >= from);
    // A fade that is still running would overwrite the alpha set next.
    engine::KillTweens(group);
    // Parts vanish at once but fade in over 0.2 seconds. The fade starts from the current alpha,
    // so a part that is already visible doesn't flicker.
    if (upTo < from) return group->SetAlpha(0);
    engine::Tween::Float(
        group, [group] { return group->Alpha(); }, [group](float alpha) { group->SetAlpha(alpha); }, 1,
        kRevealSeconds);
  };
  for (SceneObject* part : {btnSetting, MainBar, specLevelTs}) reveal(part, Overlay::Bars);
  reveal(txt_specLevelCountDown->Object()->Parent(), Overlay::Bars);
  for (SceneObject* part : {Panel_SkillBuffUI, BatteryRootObj, FallBucketBar}) reveal(part, Overlay::Work);
  if (const auto* charge = UI::getView<View_Common_Greenhold>().Get())
    reveal(charge->Object(), Overlay::Work);
  // ShowOperateGuideTips may have held a tip back until this stage. hasOperateTip_ says whether
  // one is still wanted.
  if (upTo >= Overlay::Work) ShowIfPresent(OperateTips, hasOperateTip_);
}

// Counters

void View_GameUI::UseCommonPanel() {
  const View_GoldAndDiamondUI* bar = View_GoldAndDiamondUI::Instance();
  gold = bar->gold;
  diamond = bar->diamond;
  goldLabel = gold->Object();
  diamondLabel = diamond->Object();
}

// Sets both counters without an animation. The stored numbers are also where the next animated
// count starts.
void View_GameUI::Init() {
  currentGoldCount = GameData::CurrGold();
  currentDiamondCount = GameData::CurrDiamond();
  gold->SetText(Format::numToKMB(currentGoldCount));
  diamond->SetText(Format::numToKMB(currentDiamondCount));
}

void View_GameUI::UpdateGold(uint64_t count, float time, bool isTodaysPay) {
  if (!goldLabel->IsActiveSelf() || IsOver()) return;  // the result view is using the counter now
  // Two counts at once would write different numbers to the same label in turn.
  routine_gold.Stop();
  routine_gold = StartRoutine(TextNumberUpdate(gold, count, time));
  View_GoldAndDiamondUI::Instance()->todaysPay->SetActive(isTodaysPay);
}

void View_GameUI::UpdateDiamond(int count, float time) {
  if (!diamondLabel->IsActiveSelf()) return;
  routine_diamond.Stop();
  // A negative count would turn into a huge number when converted to uint64_t, so it's cut off at
  // 0.
  routine_diamond = StartRoutine(TextNumberUpdate(diamond, std::max(count, 0), time));
}

// Counts the label from the number last shown to `count`. From 100 to 200 in 1 second, with frames
// of 0.25 s, it shows 125, 150, 175 and 200. A time of 0 still gets one pass, which shows the
// target directly.
Routine View_GameUI::TextNumberUpdate(Ref<Text> label, uint64_t count, float time) {
  const bool isGold = label == gold;
  const float start = isGold ? static_cast<float>(currentGoldCount) : static_cast<float>(currentDiamondCount);
  for (float t = 0; t <= time;) {
    t += Time::FrameSeconds();
    const float share = t < time ? t / time : 1;
    // The last number is taken from `count` itself, because a float holds only about seven digits:
    // 123456789 would come back as 123456792.
    const uint64_t shown =
        share < 1 ? CurrencyTools::ToCount(Lerp(start, static_cast<float>(count), share)) : count;
    label->SetText(Format::numToKMB(shown));
    // Remembers the number shown, because the next count starts from it. With companions, that often happens
    // before this count ends.
    if (isGold) {
      SetCurrentGoldCount(shown);
    } else {
      SetCurrentDiamondCount(static_cast<int>(shown));
    }
    co_await NextFrame();
  }
}

// The hidden counter also stops following updates, since UpdateGold and UpdateDiamond return early
// if their label is inactive.
void View_GameUI::ShowGoldUI() {
  goldLabel->SetActive(true);
  diamondLabel->SetActive(false);
}

void View_GameUI::ShowDiamondUI() {
  goldLabel->SetActive(false);
  diamondLabel->SetActive(true);
}

// Bars

void View_GameUI::SetMainBarProgress(float progress) {
  // After a tap on the finish button the bar keeps its last value, whatever progress is still
  // reported. ShowQuickFinishBtn lifts this again.
  if (_hasClickedQuickFinish) return;
  mainBarProgress = progress;
  UpdateMainBar();
  UpdateTextPaintProgress();
}

void View_GameUI::UpdateMainBar() {
  for (const Ref<engine::Image> bar : {barPaintProgress, barPowderProgress}) {
    // A hidden bar isn't filled. That's why ShowMainBar chooses the colour first and calls this
    // afterwards.
    if (bar->Object()->IsActiveSelf()) bar->SetFill(mainBarProgress);
  }
  specLevelBar->SetFill(mainBarProgress);
}

void View_GameUI::UpdateTextPaintProgress() {
  // Rounds down, so that 100% appears only when the work is really done: 0.999 gives 99%.
  const std::string percent = Concat(FloorToInt(100 * mainBarProgress), "%");
  textPaintProgress->SetText(percent);
  txt_specLevelProgress->SetText(percent);
}

void View_GameUI::ShowMainBar() {
  if (IsBuild(EBuildType::Video)) return;
  MainBar->SetActive(true);
  SetMainBarColor(EBarColor::普通色);
  UpdateMainBar();
}

void View_GameUI::SetMainBarColor(EBarColor color) {
  // Any other colour leaves both bars as they are. The two that pass show exactly one bar and hide
  // the other.
  if (color != EBarColor::普通色 && color != EBarColor::彩色) return;
  barPaintProgress->Object()->SetActive(color == EBarColor::普通色);
  barPowderProgress->Object()->SetActive(color == EBarColor::彩色);
}

void View_GameUI::SetFallBucketProgress(float progress) {
  fallBucketProgress = progress;
  barFallBucketProgress->SetFill(progress);
}

void View_GameUI::ShowFallBucketBar() {
  FallBucketBar->SetActive(true);
  // Fills from the stored progress, so the bar comes back with the value last passed to
  // SetFallBucketProgress.
  barFallBucketProgress->SetFill(fallBucketProgress);
}

void View_GameUI::ShowDiamondBar() {
  DiamondBar->SetActive(true);
  // Resets the bar to 0 on each showing, so progress from an earlier one doesn't remain.
  UpdateDiamondProgress(0);
  HideMainBar();
}

void View_GameUI::UpdateDiamondProgress(float fill) {
  DiamondBarProgress->SetFill(fill);
  // Rounds to the nearest percent, unlike the main bar: 0.996 reads 100%, although the particles
  // wait for a fill of 1.
  DiamondBarTextProgress->SetText(Concat(ToInt(std::round(100 * fill)), "%"));
  if (fill >= 1) DiamondBarParticle->SetActive(true);
}

// Hides the particles too, or they would already be on at the next showing. MainBar stays hidden
// until ShowMainBar is called.
void View_GameUI::HideDiamondBar() {
  DiamondBar->SetActive(false);
  DiamondBarParticle->SetActive(false);
}

// The special bar with its countdown and the ordinary bar exclude each other, so switching one off
// switches the other on.
void View_GameUI::ShowSpecLevel(bool on) {
  txt_specLevelCountDown->Object()->Parent()->SetActive(on);
  MainBar->SetActive(!on);
  specLevelTs->SetActive(on);
}

// Tips and windows

void View_GameUI::UpdateRoleHeadInfo(std::string_view text) {
  Tran_roleHeadCount->NeedInChildren<Text>(true)->SetText(text);
  // Compares the whole text, so callers have to pass exactly this word to get the tip for empty
  // hands.
  emptyTip->SetActive(text == kEmpty);
}

void View_GameUI::ShowRoleHeadInfo(SceneObject* over) {
  // Set even if the tip is already on show, so it can move to another role. Without a target it
  // stays over the player. The sounds and the extra tip below belong to a fresh appearance only.
  Tran_roleHeadCount->Need<engine::WorldPin>()->target =
      over ? over : PlayManager::instance->player->Object();
  if (isShownRoleHeadInfo()) return;
  // Reads back what UpdateRoleHeadInfo wrote, so that call has to come first. The text decides
  // which sound and tip go with it.
  const std::string& text = Tran_roleHeadCount->NeedInChildren<Text>(true)->GetText();
  const 游戏音效表& sounds = NewConfig::data_GamePlayAudios();
  const bool bringsGoods = StepFacts::Of(PlayManager::instance->currentStepType).bringsGoods;
  stockedTip->SetActive(text == kFull && bringsGoods);
  if (text == kEmpty) FeedBackManager::Instance()->OneShot_PlaySound(sounds.空提示);
  if (text == kFull) {
    FeedBackManager::Instance()->OneShot_PlaySound(sounds.满提示);
    // A player who fetches goods should have full hands, so the tip only shows for a moment.
    if (bringsGoods) {
      // The tip stays for as long as its clip lasts, and then hides itself.
      const float seconds =
          Tools::GetAnimatorLength(Tran_roleHeadCount->GetInChildren<Animator>(true), "tips_full");
      StartRoutine(_Delay(seconds, [this] { HideRoleHeadInfo(); }));
    }
  }
  Tran_roleHeadCount->SetActive(true);
}

void View_GameUI::ShowOperateGuideTips(std::string_view text) {
  hasOperateTip_ = true;
  // In a challenge, the tip waits until Reveal reaches the work stage. Without one it shows at
  // once.
  ShowIfPresent(OperateTips, revealed_ >= Overlay::Work || !HasChallenge());
  if (!OperateTipsWord) return;
  // An empty text stands for the current step's own description, looked up in the step table by
  // the enum's name.
  if (text.empty())
    text = NewConfig::data_Step().Step.At(EnumName(MainGameScene::instance->stepType)).guide_desc;
  OperateTipsWord->SetText(text);
}

void View_GameUI::HideOperateGuideTips() {
  // Without clearing this, a later Reveal would bring the tip back.
  hasOperateTip_ = false;
  ShowIfPresent(OperateTips, false);
}

void View_GameUI::ShowUpgrades() {
  // Without a window, touch has to stay on, because nothing would appear that the player could
  // close to get it back.
  if (!Upgrades) return;
  Upgrades->SetActive(true);
  GameManager::SetPlayerCanTouch(false);
}

void View_GameUI::HideUpgrades() {
  if (!Upgrades) return;
  // The window and the touch lock change together. The panel's own CloseWindow does the same two
  // things.
  Upgrades->SetActive(false);
  GameManager::SetPlayerCanTouch(true);
}

void View_GameUI::ShowUpgradeTip() { ShowIfPresent(UpgradesTips, true); }
void View_GameUI::HideUpgradeTip() { ShowIfPresent(UpgradesTips, false); }
void View_GameUI::ShowSurpriseWindow() { ShowIfPresent(SurpriseWindow, true); }
void View_GameUI::HideSurpriseWindow() { ShowIfPresent(SurpriseWindow, false); }

// Takes the callback by value, because the routine outlives the call that started it and a
// reference to a temporary would dangle.
Routine View_GameUI::_Delay(float time, std::function<void()> callback) {
  co_await Seconds(time);
  callback();
}

// Props

void View_GameUI::HideSideButtonItems() {
  // Hides the timers under PropTimeShow. The buttons in SideButtonItems stay as they are.
  for (SceneObject* timer : PropTimeShow->Children()) timer->SetActive(false);
}

// Asks the buttons in order and returns the first index that isn't -1, or -1 if no button knows
// the prop. ShowSideItem uses the result as a position in SideButtonItems, so a button must report
// its own place there.
int View_GameUI::GetSideIndex(int propID) const {
  for (const Ref<SideButtonItem>& button : SideButtonItems) {
    if (const int index = button->GetIndex(propID); index != -1) return index;
  }
  return -1;
}

void View_GameUI::ShowSideItem(int propID, bool active) {
  if (const int index = GetSideIndex(propID); index != -1)
    SideButtonItems.at(index)->Object()->SetActive(active);
}

// The end of the level

void View_GameUI::ShowQuickFinishBtn() {
  // Clears the mark of an earlier tap, which lets the progress bar move again.
  _hasClickedQuickFinish = false;
  ShowFinishButton(false);
}

void View_GameUI::Show100PercentGuideHint() {
  ShowFinishButton(true);
  ShowIfPresent(SkillBuffPopup, false);  // a boost is of no use once all the work is done
}

// One button serves two cases. While work remains it offers to finish early, and once all is done
// it shows its other label with a pointing finger.
void View_GameUI::ShowFinishButton(bool allDone) {
  btn_quickFinish->NeedChild("FinishNow")->SetActive(!allDone);
  // The space at the end belongs to the child's name, and the lookup needs it.
  btn_quickFinish->NeedChild("Finish ")->SetActive(allDone);
  btn_quickFinish->NeedChild("Guide_finger")->SetActive(allDone);
  btn_quickFinish->SetActive(true);

  // The step calls this with every bit of progress. The button would stutter if its clip restarted each time.
  Animator* animator = btn_quickFinish->Need<Animator>();
  const char* state = allDone ? "buttonFinish" : "finishIdle";
  if (!animator->IsInState(state)) animator->Play(state);
}

void View_GameUI::ClickQuickFinish() {
  UI::destroyView<View_Wall_Greenhold>();
  // Hidden before the finish starts, so a second tap can't start QuickFinish again.
  for (const Ref<SceneObject> part : {btn_quickFinish, SkillBuffPopup}) ShowIfPresent(part, false);
  FeedBackManager::Instance()->ClickBtn();
  StartRoutine(PlayManager::instance->currentStepClass->QuickFinish());
  // From here on, SetMainBarProgress ignores new values.
  _hasClickedQuickFinish = true;
}

// Switches the parent and not the button, so the button's own state survives. Once the card has
// gone, it's visible again only if it was before.
void View_GameUI::MakeRoomForCard(bool isLarge) { btn_quickFinish->Parent()->SetActive(!isLarge); }

void View_GameUI::MakeRoomForCheer() {
  // Must come before the tips are hidden, because reaching this stage can show a waiting tip. It
  // also makes sure that the settings button, which isn't hidden below, is visible.
  Reveal(Overlay::Work);
  HideOperateGuideTips();
  for (const Ref<SceneObject> part :
       {MainBar, specLevelTs, FallBucketBar, Panel_SkillBuffUI, btn_quickFinish, SkillBuffPopup})
    ShowIfPresent(part, false);
  txt_specLevelCountDown->Object()->Parent()->SetActive(false);
}

void View_GameUI::ShowGameOverUI() {
  if (isClosing_) return;  // the player pressed the home button during the finale
  HideOperateGuideTips();
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().喷彩带);
  Panel_MainGame->SetActive(false);
  // The result view uses the same counter next. Stopping the count keeps it from writing over
  // that, and UpdateGold turns new counts away once the level is over.
  routine_gold.Stop();
  UI::NeedView<View_CompletedUI>(kResultPath, UI::Layer::game);
  // The result view may also call CloseGame when its own count ends. Whichever comes second has no
  // effect.
  if (IsBuild(EBuildType::AutoTest)) StartRoutine(_Delay(kAutoTestResultSeconds, [this] { CloseGame(); }));
}

void View_GameUI::CloseGame() {
  if (std::exchange(isClosing_, true)) return;
  StartRoutine(CloseGame2());
}

// Fades to black, then takes the level apart behind the black screen: the result, the step, the
// scene and this view. Only then does it go home.
Routine View_GameUI::CloseGame2() {
  View_Transitions::Instance()->ShowTranslateBlackUI(true);
  // The wait covers the fade, so the player doesn't see the parts disappear.
  co_await Seconds(kFadeSeconds);
  View_GoldAndDiamondUI::Instance()->Show();
  UI::destroyView<View_CompletedUI>();
  if (BaseStepClass* step = PlayManager::instance->currentStepClass) step->Clear();
  MainGameScene::instance->Clear();
  Destroy(Object());  // not DestroyNow: routines that run later in this frame still need this view

  // Still runs after the Destroy above, which doesn't take effect at once. The advert is requested
  // last, when the level has been cleared.
  MainGameScene::GoHome();
  FerrowAdmanager::Instance()->ShowAd(FerrowAdmanager::VideoType::FullScreen);
}
