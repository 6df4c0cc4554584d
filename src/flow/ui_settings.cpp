/*
 * Runs the settings panel: its on/off switches, its buttons and the hidden control for the frame
 * rate display. A table ties each switch to its setting and to the methods that show and change
 * it, and both the wiring and the refresh go through that table. A tap changes the saved value,
 * copies the result to the setting in memory, redraws the switch and, for music and sound, applies
 * it at once. What the panel offers depends on whether a level is running, which is known from the
 * existence of the play manager.
 */
#include "flow/ui_settings.h"

#include "engine/assets/describe.h"
#include "engine/interface/text.h"
#include "flow/fps_text.h"
#include "framework/const_strings.h"
#include "framework/tessel/audio.h"
#include "framework/tessel/launch_coms.h"
#include "framework/vela/tools.h"
#include "level/play_manager.h"
#include "level/skills/skill_buff_manager.h"
#include "level/views/view_game_ui.h"
#include "level/work/base_step_class.h"
#include "sdk/sdk_wrap.h"
#include "sdk/web/feedback.h"
#include "state/feed_back_manager.h"
#include "state/save/game_data.h"
#include "state/save/staff_save_data.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

constexpr int kTapsForFrameRate = 10;

// One row per switch. `init` wires both buttons to `change`, and ShowSwitches passes the current
// setting to `show`. A switch without a row would neither react to taps nor be refreshed when the
// panel opens.
constexpr struct {
  SwitchBtn UI_Settings::* button;
  PerRun<bool>* setting;
  void (UI_Settings::*show)(bool on);
  void (UI_Settings::*change)();
} kSwitches[] = {
    {&UI_Settings::Music, &GameData::isMusicOn, &UI_Settings::showMusic, &UI_Settings::musicOnOff},
    {&UI_Settings::Sound, &GameData::isSoundOn, &UI_Settings::showSound, &UI_Settings::soundOnOff},
    {&UI_Settings::Virbrate, &GameData::isVibrateOn, &UI_Settings::showvirbrate, &UI_Settings::virbrateOnOff},
    {&UI_Settings::FriendAI, &GameData::isFriendAIOn, &UI_Settings::showFriendAI,
     &UI_Settings::friendAIOnOff},
    {&UI_Settings::PetAI, &GameData::isPetAIOn, &UI_Settings::showPetAI, &UI_Settings::petAIOnOff},
    {&UI_Settings::GuideArrow, &GameData::isGuideArrowOn, &UI_Settings::ShowGuideArrow,
     &UI_Settings::GuideArrowOnOff},
};

bool InLevel() { return PlayManager::instance != nullptr; }

// A locked switch hides both of its buttons, so it can't be tapped, and shows the lock in their
// place. Otherwise exactly one button is visible.
void Show(const SwitchBtn& button, bool on, SceneObject* lock = nullptr, bool isLocked = false) {
  button.switch_On->SetActive(on && !isLocked);
  button.switch_Off->SetActive(!on && !isLocked);
  if (lock) lock->SetActive(isLocked);
}

void ShowHelp(const SwitchBtn& button, bool on, SceneObject* lock, SceneObject* countsLater,
              std::string_view feature) {
  // Asked anew on each call, so a feature unlocked in the meantime shows its switch the next time
  // the panel opens.
  const bool isLocked = !StaffSaveData::IsFunctionUnlock(feature);
  Show(button, on, lock, isLocked);
  countsLater->SetActive(!isLocked);
}

bool Toggle(bool& setting, std::string_view key) {
  FeedBackManager::Instance()->ClickBtn();
  // The saved value leads: the setting takes what the switch of the saved value returns and isn't
  // flipped by itself, so the two agree afterwards.
  setting = GameData::SwitchSavedValue(key);
  return setting;
}

const FeedBackManager::Clip& MusicOfThisPlace() {
  const 游戏音效表& sounds = NewConfig::data_GamePlayAudios();
  // Outside a level the choice ends here. The flag for the special level matters only inside one.
  if (!InLevel()) return sounds.背景音乐_主界面;
  return SpecLevelHandle::s_canEnter ? sounds.背景音乐_恐龙关卡 : sounds.背景音乐_工作中;
}

void RefreshSkillSound() {
  if (SkillBuffManager* skills = SkillBuffManager::Instance()) skills->SetMuteRecycle();
}

}  // namespace

void SwitchBtn::Describe(Type<SwitchBtn>& type) {
  type.Fields<&SwitchBtn::switch_On, &SwitchBtn::switch_Off>();
}
DESCRIBED(SwitchBtn);

void UI_Settings::Describe(Type<UI_Settings>& type) {
  type.Fields<&UI_Settings::Music, &UI_Settings::Sound, &UI_Settings::Virbrate, &UI_Settings::FriendAI,
              &UI_Settings::PetAI, &UI_Settings::GuideArrow, &UI_Settings::FriendAILock,
              &UI_Settings::PetAILock, &UI_Settings::GuideArrowLock, &UI_Settings::friendCountsLater,
              &UI_Settings::petCountsLater, &UI_Settings::btn_close, &UI_Settings::app_version,
              &UI_Settings::btn_privacy1, &UI_Settings::btn_exit, &UI_Settings::btn_privacy2,
              &UI_Settings::btn_feedback, &UI_Settings::label_clickForFps>();
  type.Calls<&UI_Settings::settingOff>();
}
DESCRIBED(UI_Settings);

void UI_Settings::OnEnable() {
  app_version->SetText("Version: 1.0.0");
  // Taps from an earlier opening don't count towards the ten.
  _clickTimes = 0;
  ShowSwitches();  // a companion or a pet may have joined since the panel was last open
  // Kept so that OnDisable uncovers the same bar that was covered here. It checks the reference
  // first, as the bar may be gone by then.
  coveredBar_ = View_GoldAndDiamondUI::Instance();
  coveredBar_->SetCovered(true);
}

void UI_Settings::OnDisable() {
  if (coveredBar_) coveredBar_->SetCovered(false);
}

void UI_Settings::init() {
  // Exactly one of the two parents is visible. This is decided here and not again in OnEnable.
  btn_privacy1->Parent()->SetActive(!InLevel());
  btn_privacy2->Parent()->SetActive(InLevel());

  const auto wire = [this](SceneObject* button, void (UI_Settings::*action)()) {
    // `action` is captured by value because the parameters of `wire` are gone by the time of the
    // tap.
    Tools::AddButtonEvent(button, [this, action] { (this->*action)(); });
  };
  for (const auto& [button, setting, show, change] : kSwitches) {
    // Both buttons get the same action. Only the one for the current state is visible, so a tap on
    // either means a change to the other state.
    wire((this->*button).switch_On, change);
    wire((this->*button).switch_Off, change);
  }
  wire(btn_privacy1, &UI_Settings::OpenPrivacy);
  wire(btn_privacy2, &UI_Settings::OpenPrivacy);
  wire(btn_close, &UI_Settings::settingOff);
  wire(btn_exit, &UI_Settings::backToHomePage);
  Tools::AddButtonEvent(label_clickForFps, [this] { ShowFps(); }, Tools::Transition::None);
  // The feedback component is looked up at the tap, not during the wiring.
  Tools::AddButtonEvent(btn_feedback, [this] { btn_feedback->Need<FeedbackButton>()->Click(); });
}

// The switches

void UI_Settings::ShowSwitches() {
  for (const auto& [button, setting, show, change] : kSwitches) (this->*show)(*setting);
}

void UI_Settings::showMusic(bool on) { Show(Music, on); }
void UI_Settings::showSound(bool on) { Show(Sound, on); }
void UI_Settings::showvirbrate(bool on) { Show(Virbrate, on); }
void UI_Settings::showFriendAI(bool on) {
  ShowHelp(FriendAI, on, FriendAILock, friendCountsLater, EFunction::女友系统);
}
void UI_Settings::showPetAI(bool on) { ShowHelp(PetAI, on, PetAILock, petCountsLater, EFunction::宠物系统); }
// Passes the lock without a locked state, so this switch is never locked and its lock object is
// hidden on each refresh.
void UI_Settings::ShowGuideArrow(bool on) { Show(GuideArrow, on, GuideArrowLock); }

void UI_Settings::musicOnOff() {
  // Toggle returns the new state, so the switch is redrawn and the check below already sees the
  // new setting.
  showMusic(Toggle(GameData::isMusicOn, ConstStrings::isMusicOn));
  if (GameData::isMusicOn) {
    // The track is chosen at the moment of the tap, so music turned on in a level starts with that
    // level's track, not the one of the main screen.
    FeedBackManager::Instance()->Loop_BGM(MusicOfThisPlace());
  } else {
    FeedBackManager::Instance()->StopLoop_BGM();
  }
}

void UI_Settings::soundOnOff() {
  showSound(Toggle(GameData::isSoundOn, ConstStrings::isSoundOn));
  Audio::SetMute(GameData::isSoundOn);  // false mutes
  // Comes after the toggle, so the skills are refreshed with the new setting in place. Nothing
  // happens if there is no skill manager.
  RefreshSkillSound();
}

void UI_Settings::virbrateOnOff() { showvirbrate(Toggle(GameData::isVibrateOn, ConstStrings::isVibrateOn)); }

// These two settings apply when the next day's work begins.
void UI_Settings::friendAIOnOff() {
  showFriendAI(Toggle(GameData::isFriendAIOn, ConstStrings::isFriendAIOn));
}
void UI_Settings::petAIOnOff() { showPetAI(Toggle(GameData::isPetAIOn, ConstStrings::isPetAIOn)); }

void UI_Settings::GuideArrowOnOff() {
  ShowGuideArrow(Toggle(GameData::isGuideArrowOn, ConstStrings::isGuideArrowOn));
}

// The buttons

void UI_Settings::OpenPrivacy() {
  FeedBackManager::Instance()->ClickBtn();
  SdkWrap::OpenPrivacy();
}

void UI_Settings::settingOff() {
  FeedBackManager::Instance()->ClickBtn();
  // The bar isn't uncovered here but in OnDisable, which also covers other ways of hiding the
  // panel.
  Object()->SetActive(false);
}

void UI_Settings::backToHomePage() {
  // Also guards the uses of the play manager below, which is null outside a level.
  if (!InLevel()) return;
  FeedBackManager::Instance()->StopLoop_BGM();
  FeedBackManager::Instance()->ClickBtn();
  // There may be no current step. If there is one, it is ended as a success before the level
  // closes.
  if (BaseStepClass* step = PlayManager::instance->currentStepClass) step->SetSuccess();
  RefreshSkillSound();
  Object()->SetActive(false);  // or it would stay visible while the screen goes dark
  PlayManager::instance->gameUI->CloseGame();
}

void UI_Settings::ShowFps() {
  // Every tenth tap in one opening of the panel toggles the display: if it was off, tap 10 turns
  // it on and tap 20 turns it off again. The taps between do nothing.
  if (++_clickTimes % kTapsForFrameRate != 0) return;
  if (FpsText* display = LaunchComs::GetCom<FpsText>()) display->SetEnabled(!display->IsEnabled());
}
