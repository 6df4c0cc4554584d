/*
 * Controls the interface over the world map: its buttons, counters, panels and loading box. OnWake
 * puts all of them into their starting state, and a moment later InitBtn offers the buttons that
 * the player has reached. Clicks are answered here or passed to WorldSceneManager, which handles
 * rooms and changes of city. GlobalData::IsMapEnd switches the behaviour: normally a marker stands
 * at the current house and the map button looks at the car, but at a city's end there is no marker
 * and the button leads to the next map.
 */
#include "world_map/view_world_ui.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "engine/particles/effect_player.h"
#include "engine/routines/tween.h"
#include "framework/const_strings.h"
#include "framework/tessel/audio.h"
#include "framework/tessel/format.h"
#include "framework/tessel/res.h"
#include "framework/tessel/ui.h"
#include "framework/vela/tools.h"
#include "state/addressable_manager.h"
#include "state/feed_back_manager.h"
#include "state/game_config.h"
#include "state/global_data.h"
#include "state/save/game_data.h"
#include "state/save/mini_game_task.h"
#include "state/tables/new_config.h"
#include "views/view_gold_and_diamond_ui.h"
#include "world_map/view_tools_ui.h"
#include "world_map/world_map_node.h"
#include "world_map/world_room.h"
#include "world_map/world_scene_manager.h"
#include "world_map/world_view_parts.h"

namespace {

constexpr char kToolsPath[] = "Assets/Game/UI/View_ToolsUI.prefab";
constexpr float kSecondsUntilButtons = 0.2f;
constexpr float kAutoTestSeconds = 1;
constexpr float kHopScale = 1.25f, kHopSeconds = 0.15f;

bool IsAutoTest() { return GameConfig::instance->buildType == EBuildType::AutoTest; }
// With a value of 5 for the key, this is true from level 5 on.
bool HasReached(std::string_view dayKey) { return NewConfig::CommonValue(dayKey) <= GameData::CurrLevel(); }

bool HasASkinToChoose() {
  const TableRows<广告皮肤表_Entity>& skins = NewConfig::data_Skin_AD().Skin_AD;
  // The costs add up as in the skin window: with 0 and 40 for rows 1 and 2, 40 points are needed.
  return GlobalData::OpenSkin() && skins.At(1).cost + skins.At(2).cost <= GameData::CurrSkinUnlockPoint();
}

// The effect plays only when the button first appears.
void Offer(SceneObject* button, bool isOpen, EBtnType type, const Ref<SceneObject>& effect) {
  button->SetActive(isOpen);
  if (!isOpen) return;
  // The saved game remembers that the button was offered, so the effect does not return each time
  // the map is shown.
  const bool isNew = !GameData::IsBtnUnlockByType(type);
  effect->SetActive(isNew);
  if (!isNew) return;
  GameData::SetBtnUnlockByType(type);
  effect->Need<engine::EffectPlayer>()->Play();
}

// Makes the marker hop, so that the map button does something even if the camera is already at the car.
void Hop(SceneObject* marker) {
  // Ends a hop that is still running, or two animations would set the scale against each other.
  engine::KillTweens(marker);
  // Up to 1.25 in 0.15 seconds, then back in the same time. ShowRoomUI can clear the markers in
  // between, so the marker is checked before the way back.
  engine::Tween::Scale(marker, kOne * kHopScale, kHopSeconds).OnComplete([marker = Ref(marker)] {
    if (marker) engine::Tween::Scale(marker, kOne, kHopSeconds);
  });
}

}  // namespace

void View_WorldUI::Describe(Type<View_WorldUI>& type) {
  using View = View_WorldUI;
  type.Fields<&View::room_ui, &View::tempLayer, &View::unlock_ui, &View::Panel_SkinShow, &View::Panel_OffLine,
              &View::Panel_Setting, &View::play_button, &View::step_layer, &View::map_button,
              &View::tools_button, &View::btnMiniGameUI, &View::btnSkin, &View::btnSetting, &View::day,
              &View::cityBar, &View::loadingNode, &View::loadingBar, &View::skinRedDot, &View::toolsRedDot,
              &View::tools_button_effect, &View::map_button_effect, &View::skin_button_effect>();
  type.Calls<&View::EnterRoom, &View::ClickMapBtn, &View::HideUnlockUI, &View::EnterTransition,
             &View::ClickSettingBtn, &View::ClickSkinBtn, &View::OnShowToolsUI>();
}
DESCRIBED(View_WorldUI);

void View_WorldUI::OnWake() {
  // Comes first because UpdateGold and UpdateDiamond write to the texts that it fetches.
  UseCommonPanel();
  ShowSettingBtn();
  ShowPlayButton(false);
  ShowSkinShowUI(false);
  ShowOffLineUI(false);
  UpdateGold(GameData::CurrGold());
  UpdateDiamond(GameData::CurrDiamond());
  HideUnlockUI();
  // These stay hidden until InitBtn has decided about each of them.
  for (const Ref<SceneObject>& part :
       {map_button, tools_button, Ref(btnSkin->Object()), skinRedDot, toolsRedDot})
    part->SetActive(false);
  day->SetText(FormatText("第 {0} 天", GameData::CurrLevel()));
  Audio::SetMute(GameData::isSoundOn);  // false mutes
  StartRoutine(InitBtn());
}

Routine View_WorldUI::InitBtn() {
  co_await Seconds(kSecondsUntilButtons);
  // After a city's last level only the map button leads on, so it appears even before "map_unlock".
  Offer(map_button, HasReached("map_unlock") || GlobalData::IsMapEnd, EBtnType::Map, map_button_effect);
  ShowUnlockBtnAni(GlobalData::IsMapEnd);
  Offer(tools_button, GlobalData::OpenRoleTools() && HasReached("tools_unlock"), EBtnType::Tools,
        tools_button_effect);
  Offer(btnSkin->Object(), HasASkinToChoose(), EBtnType::Skin, skin_button_effect);
  // The dot needs both: a skin within reach, and a saved flag that the first visit to the skin
  // window clears.
  skinRedDot->SetActive(HasASkinToChoose() && GameData::needSkinRedDot());
  ShowToolsRedDot();
  ShowGuide(tools_button->Position());
}

Routine View_WorldUI::_Delay(float time, std::function<void()> callback) {
  co_await Seconds(time);
  callback();
}

// The counters

void View_WorldUI::UseCommonPanel() {
  gold = View_GoldAndDiamondUI::Instance()->gold;
  diamond = View_GoldAndDiamondUI::Instance()->diamond;
}

void View_WorldUI::CommonPanelShow(bool show) {
  View_GoldAndDiamondUI::Instance()->Object()->SetActive(show);
}
void View_WorldUI::UpdateGold(uint64_t count) { gold->SetText(Format::numToKMB(count)); }
void View_WorldUI::UpdateDiamond(int count) { diamond->SetText(Format::numToKMB(count)); }

// Going to work, and moving on to the next city

void View_WorldUI::ShowRoomUI() {
  // Removes the marker of the last call, also at a city's end, where no new one follows.
  Tools::ClearChildren(tempLayer);
  cityBar->Init();
  ShowUnlockBtnAni(GlobalData::IsMapEnd);
  const Ref<WorldRoom> house = WorldSceneManager::Instance()->mapNode->House(GlobalData::current_house);
  if (GlobalData::IsMapEnd || !house) return;
  // room_ui is only the template, and ClearChildren removes the copy next time.
  const Ref<SceneObject> marker = Copy(room_ui, tempLayer);
  marker->SetActive(true);
  marker->Need<World_RoomUI>()->RoomUISetup(NewConfig::data_Level().Level.At(GlobalData::current_level).step,
                                            house->Object(),
                                            GlobalData::IsFirstPlayStep(GameData::CurrLevel()));
}

void View_WorldUI::ShowPlayButton(bool show) {
  play_button->SetActive(show);
  step_layer->SetActive(show);
  // Besides the play button's state, this needs the mini game to be open and a task to exist.
  btnMiniGameUI->SetActive(show && GlobalData::OpenMiniGame() && MiniGameTask::Exists());
  // In an automatic test nobody presses the button, so the room is entered after one second.
  if (show && IsAutoTest()) StartRoutine(_Delay(kAutoTestSeconds, [this] { EnterRoom(); }));
}

void View_WorldUI::EnterRoom() {
  FeedBackManager::Instance()->StopLoop_BGM();
  FeedBackManager::Instance()->ClickBtn();
  WorldSceneManager::Instance()->EnterRoom();
}

void View_WorldUI::ClickMapBtn() {
  FeedBackManager::Instance()->ClickBtn();
  const Ref<WorldSceneManager> hub = WorldSceneManager::Instance();
  // Returns here, since at a city's end the button is not for looking at the car.
  if (GlobalData::IsMapEnd) return hub->ShowNextMapUI();
  hub->mapNode->LookAtCar();
  for (SceneObject* marker : tempLayer->Children()) Hop(marker);
}

void View_WorldUI::ShowUnlockUI() {
  unlock_ui->SetActive(true);
  unlock_ui->Need<World_CityUI>()->UpdateCityIcon(GlobalData::previous_city, GlobalData::current_city);
  if (IsAutoTest()) StartRoutine(_Delay(kAutoTestSeconds, [this] { EnterTransition(); }));
}

void View_WorldUI::HideUnlockUI() {
  // A call while the panel is hidden, as may come from OnWake, must not give the feedback of a
  // click.
  if (!unlock_ui->IsActiveSelf()) return;
  FeedBackManager::Instance()->ClickBtn();
  unlock_ui->SetActive(false);
}

void View_WorldUI::ShowUnlockBtnAni(bool play) {
  Tools::PlayTriggerAni(map_button->Get<engine::Animator>(), play ? "play" : "stop");
}

void View_WorldUI::EnterTransition() { WorldSceneManager::Instance()->EnterTransition(); }

// Windows

void View_WorldUI::ShowSettingBtn() { btnSetting->Object()->SetActive(true); }
void View_WorldUI::HideSettingBtn() { btnSetting->Object()->SetActive(false); }

void View_WorldUI::ClickSettingBtn() {
  FeedBackManager::Instance()->ClickBtn();
  Panel_Setting->SetActive(true);
}

void View_WorldUI::ClickSkinBtn() {
  FeedBackManager::Instance()->ClickBtn();
  ShowSkinShowUI(true);
  if (!GameData::needSkinRedDot()) return;
  skinRedDot->SetActive(false);
  // InitBtn reads this flag, so the dot stays off when the map is next built.
  GameData::ModifySavedValue(ConstStrings::needSkinRedDot, false);
}

void View_WorldUI::OnShowToolsUI() {
  // The flag stays set until OnCloseToolsWindow clears it, so more clicks, even while the window
  // is loading, do not create a second one.
  if (std::exchange(isShowToolsUI, true)) return;
  if (toolsUI) {
    // The window is kept after closing and only shown again. When it is new, its own OnStart shows
    // the list, so the other branch makes no such call.
    toolsUI->OnShowToolsWindow();
  } else {
    Res::loadAddressableRes(AddressableManager::WorldRoleToolsLabel, [self = Ref(this)] {
      // This object may be gone by the time the resources are loaded.
      if (self) self->toolsUI = UI::NeedView<View_ToolsUI>(kToolsPath, UI::Layer::bottom);
    });
  }
  FeedBackManager::Instance()->ClickBtn();
}

void View_WorldUI::ShowToolsRedDot() {
  const 工具表_Entity* next = View_ToolsUI::FirstLockedTool();
  // Only switches the flag on. With a price of 50 and 60 diamonds the dot appears, and it stays if
  // the diamonds are then spent on something else, until a tool is unlocked.
  if (next && GameData::DiamondEnough(next->cost) && !GameData::needToolsRedDot())
    GameData::ModifySavedValue(ConstStrings::needToolsRedDot, true);
  toolsRedDot->SetActive(GameData::needToolsRedDot());
}

// The loading box

void View_WorldUI::ShowLoadingGameUI(float progress, bool isStart) {
  loadingNode->SetActive(true);
  // Moves the box to the last place among its siblings: with 6 children, that is index 5.
  loadingNode->SetIndex(loadingNode->Parent()->ChildCount() - 1);
  // A fill still running from an earlier transition would overwrite the 0 set next.
  engine::KillTweens(loadingBar);
  loadingBar->SetFill(0);
}

void View_WorldUI::ShowTransitionUI(float time) {
  // Must come before the new animation starts, because it stops every animation on the bar.
  ShowLoadingGameUI(0, true);
  engine::Tween::Float(
      loadingBar, [] { return 0.f; }, [bar = loadingBar](float fill) { bar->SetFill(fill); }, 1, time)
      .SetEase(engine::Ease::Linear);
}
