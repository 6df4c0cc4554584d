/*
 * Runs one level's work from its setup to the cheer at its end. Init links the level node, the
 * player and the HUD, reads the tuning values and prepares each role. After that,
 * UpdateProgressBar pulls the current progress, offers the finish button, moves the HUD bar and
 * copies the figures into the shared TempGameData, while SelfUpdate drives the arrow and the AI
 * from the last stored progress. The work ends through either QuickFinish or Success; both meet in
 * GameSuccess, and isSuccess lets only one of them reach it.
 */
#include "level/work/base_step_class.h"

#include "characters/staff_ai_base.h"
#include "engine/animation/animator.h"
#include "engine/assets/template.h"
#include "engine/graphics/material.h"
#include "engine/routines/tween.h"
#include "framework/tessel/audio.h"
#include "framework/tessel/event_system.h"
#include "framework/tessel/launch_coms.h"
#include "framework/tessel/ui.h"
#include "framework/vela/event_util.h"
#include "framework/vela/tools.h"
#include "level/challenges/game_task_com_house_master_trigger.h"
#include "level/challenges/game_task_handler.h"
#include "level/challenges/game_task_views.h"
#include "level/dinosaur_park/dinosaur.h"
#include "level/dinosaur_park/spec_level_behaviour.h"
#include "level/dinosaur_park/spec_level_views.h"
#include "level/game_manager.h"
#include "level/hiring/employee_manager.h"
#include "level/layer_manager.h"
#include "level/level_goods.h"
#include "level/main_game_scene.h"
#include "level/open_params_common.h"
#include "level/play_manager.h"
#include "level/plot/src_garden_logic.h"
#include "level/plot/src_level_node.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "level/props/game_prop_handler.h"
#include "level/props/prop_buff_manager.h"
#include "level/props/tool_cart_prop.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/carrier.h"
#include "level/roles/friends_manager.h"
#include "level/roles/garbage_bag_manager.h"
#include "level/roles/ground_tool.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/player_properties_writer.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_player_control.h"
#include "level/stage/finale.h"
#include "level/stage/greeting.h"
#include "level/stage/work_wave.h"
#include "level/temp_game_data.h"
#include "level/views/view_game_ui.h"
#include "state/feed_back_manager.h"
#include "state/role_data.h"
#include "state/save/game_data.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"

namespace {

constexpr float kTouchBlockSeconds = 0.65f;  // from the tap on the finish button to the cheer
// The tween of the main bar never runs for less than this, so a pullGarbageTime of 0.3 still gives
// a tween of one second.
constexpr float kShortestBarSeconds = 1;
// The id under which MoveMainBar and QuickFinish stop the running tween.
constexpr char kBarTween[] = "MainBarProgress";
constexpr float kShoutSeconds = 1.3f;  // how long the cheering lasts; the rest of the sound is a tune
// Names both the animation that Cheer plays and the one whose length GameSuccess measures, so the
// result waits for the right clip.
constexpr char kCheer[] = "success";

// Rounds down. 80 percent in a table counts as 79, because 80 * 0.01f is slightly less than 0.8.
int Percent(float share) { return FloorToInt(share * 100); }

// Dereferences both pointers without a check, so PlayManager and its gameUI must exist before a
// step calls this.
View_GameUI& Hud() { return *PlayManager::instance->gameUI; }

// Ends the work animation before starting the cheer and sets the animator's speed to 1, so that
// the cheer plays at its normal pace whatever speed the work used. Then it empties the hand and
// back parents and makes the role let go of the ground tools that are still among its children.
void Cheer(Src_PlayerControl& role) {
  IKAnimatorController& driver = *role.playerMoveAndAnimatorController;
  driver.EndWork();
  role.ani->SetSpeed(1);
  driver.PlayAni(kCheer);

  const RoleToolsData& tools = *role.roleToolsField;
  Tools::ClearChildren(tools.handParentTrans);
  Tools::ClearChildren(tools.backParentTrans);
  for (GroundTool* tool : role.Object()->GetAllInChildren<GroundTool>()) tool->LetGo(role);
}

}  // namespace

// Beginning

void BaseStepClass::OnWake() {
  // Both listeners are registered with this step as their owner, which is how dispose removes them
  // with a single call.
  EventUtil::AddListener("AI_Open_Close", {this, &BaseStepClass::NotifyAIChange}, this);
  EventUtil::AddListener("Player_Add_Employee", {this, &BaseStepClass::NotifyAddEmployee}, this);
  gardenLogic = PlayManager::instance->gardenLogic;
}

void BaseStepClass::ShowDone(SceneObject* container) { container->SetActive(true); }

// The order matters: the node and the player are stored first because later calls read them, and
// the capacity is updated before InitRole runs for the roles. A null node is accepted and leaves
// the door's position and direction as they were.
void BaseStepClass::Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) {
  Add<DinosaurHandle>();
  levelNode = node;
  player = thePlayer;
  ReadTuning();
  if (node) {
    node->doorObj->SetActive(false);
    node->isInRoomTrans->SetActive(true);
    doorPosition = node->doorObj->Position();
    doorForward = node->doorObj->Forward();
  }
  Hud().ShowMainBar();
  Hud().SetMainBarProgress(0);

  gardenLogic = PlayManager::instance->gardenLogic;
  InitYewcroftTools();
  PlayerPropertiesWriter::UpdatePlayerCapacity();
  for (const Ref<Src_PlayerControl> role : player->listPlayerAndEmployee) InitRole(role);

  MeetHouseMaster();
  const int boxes = WriteTempGameData::TempGameData().GetSkillBoxCount();
  for (int i = 0; i < boxes; ++i) LaunchComs::GetCom<GamePropHandler>()->CreateSkillBuffBox();
  guideStateDic = {{EGuideState::FirstWork, false}, {EGuideState::FirstRecovery, false}};
}

void BaseStepClass::ReadTuning() {
  _op_common = OpenParams_Common::Cached();
  const float percent = _op_common->appearQuickFinishBtnPercent;
  // The table holds percents and the field holds a share: 50 becomes 0.5. Anything above 100
  // becomes 1, since the button could otherwise never be reached.
  quickFinishPopProgress = percent > 100 ? 1 : percent * 0.01f;
  // In a special level this replaces the common value set just above.
  if (SpecLevelHandle::s_canEnter) {
    const 活动关卡表_Entity& order = SpecLevelHandle::activityLevelConfigData();
    quickFinishPopProgress = order.gift_3_progress * 0.01f + 0.01f;  // 1 % more than the last gift needs
  }
  const int goods = LevelGoods();
  if (goods == 0) Error("The level has no goods: its level_drop is 0.");
  basePlayerTotalRatio = ShareOf(RoleData::BaseAndSkinData->capacity, goods);
  autoGuideProgress = StepData(MainGameScene::instance->stepType).data().guide;
  guideIntervalTime = NewConfig::CommonValue("guide_interval");
}

// Creates the house owner, who greets the player and then starts the challenge and the work. Without an
// owner, this function starts both.
void BaseStepClass::MeetHouseMaster() {
  const Ref<GameTaskHandler> tasks = LaunchComs::GetCom<GameTaskHandler>();
  engine::Guarded(Object(), [&] { tasks->Launch(); });  // an error in the challenge must not stop the day
  SpecLevelBehaviour::CheckRoomMasterDialogueContent();
  // With an owner, the trigger on the copy takes over from here, so the function must return
  // before the start below.
  if (gardenLogic->houseMasterTemplate) {
    houseMaster_ = Copy(gardenLogic->houseMasterTemplate, LayerManager::Instance()->RopeLayer,
                        gardenLogic->houseMasterBornPos)
                       ->Add<GameTaskCom_HouseMasterTrigger>();
    return;
  }
  // Nobody greets the player here, so the meeting is marked as done before the challenge and the
  // special level start. The delay of 0 puts this off instead of running it in the middle of Init.
  Delay(0, [this, tasks] {
    player->metRoomMaster = true;
    tasks->LaucnTask();
    SpecLevelBehaviour::CheckSpecLevelStart();
  });
}

// Ignores the event's arguments and asks the player's controller for the current state. The
// controller may be null.
void BaseStepClass::NotifyAIChange(const EventArgs& event) {
  if (player->AIController && player->AIController->OpenAI()) player->ArrowHide();
}

// The sender may pass the employee as a raw pointer or as a Ref. The pointer form of any_cast
// yields null on a type mismatch, so at most one of the two casts succeeds, and an argument of
// another type is ignored.
void BaseStepClass::NotifyAddEmployee(const EventArgs& event) {
  if (event.args.empty()) return;
  if (const auto* hired = std::any_cast<Src_PlayerControl*>(&event.args[0])) InitRole(*hired);
  if (const auto* hired = std::any_cast<Ref<Src_PlayerControl>>(&event.args[0])) InitRole(*hired);
}

// At work

void BaseStepClass::SelfUpdate() {
  // Uses the progress stored by the last UpdateProgressBar call and does not compute it anew. The
  // AI is updated even at 100 percent.
  if (IsMainBarProgress100()) {
    player->ArrowHide();
  } else {
    ArrowUpdate();
  }
  AIUpdate();
}

// Because Percent rounds down, 0.999 gives 99 and does not count as done.
bool BaseStepClass::IsMainBarProgress100() const { return Percent(progress) >= 100; }

void BaseStepClass::UpdateProgressBar() {
  // Once the work is over, the progress, the bar and the shared figures keep their last values.
  if (PlayManager::instance->IsWorkOver()) return;
  progress = GetProgress();
  // Both sides are rounded the same way, so the button appears in whole percents: with a threshold
  // of 0.5, a progress of 0.499 gives 49 and is too early. This must come before MoveMainBar,
  // because OfferFinish compares with the bar's previous target.
  if (Percent(progress) >= Percent(quickFinishPopProgress)) OfferFinish();
  MoveMainBar();
  PropBuffManager::Instance()->CreateProp(progress * 100);

  TempGameData& shared = WriteTempGameData::TempGameData();
  // The shared value runs from 0 to 100, while progress runs from 0 to 1.
  shared.StepCompletePercent = progress * 100;
  // A missing container counts as an empty one, but the flag stays false until the first part has
  // reached kHalf, however empty the container is.
  shared.hasNoDropItem =
      (!dropItemContainerTs || dropItemContainerTs->ChildCount() == 0) && progressPart1 >= kHalf;
}

void BaseStepClass::OfferFinish() {
  const bool allDone = IsMainBarProgress100();
  if (allDone) {
    // barTarget_ still holds the previous target here. On the first update at 100 it is lower, say
    // 98, so the line is logged; MoveMainBar then raises it and later updates stay silent.
    if (Percent(barTarget_) < 100) Log("Show100PercentGuideHint");  // only once, not in every frame
    Hud().Show100PercentGuideHint();
  } else {
    Hud().ShowQuickFinishBtn();
  }
  // An automatic run finishes the level as soon as the button appears, or at 100 % if isAuto100Percent is
  // set.
  if (GameTest::isAutoRunDay && (allDone || !GameTest::isAuto100Percent)) StartRoutine(QuickFinish());
}

// Starts a new tween only if the progress has changed. Most steps call this in every frame, and a tween that
// kept restarting would never reach its target.
void BaseStepClass::MoveMainBar() {
  // An exact comparison is enough, since barTarget_ is a plain copy of the last progress.
  if (barTarget_ == progress) return;
  barTarget_ = progress;
  View_GameUI* hud = &Hud();
  engine::KillTweens(kBarTween);
  engine::Tween::Float(
      hud, [hud] { return hud->MainBarProgress(); }, [hud](float value) { hud->SetMainBarProgress(value); },
      progress, std::max(pullGarbageTime, kShortestBarSeconds))
      .SetId(kBarTween);
  // At kHalf and at the end the bar jumps to its value at once instead of gliding there. A
  // progress above 1, such as 1.02, is shown as 1.
  if (progress >= 1 || progress == kHalf) hud->SetMainBarProgress(std::min(progress, 1.f));
}

// Writes the field and the shared copy together; setting only one of them would let the two drift
// apart.
void BaseStepClass::SetBasePlayerCurrentCapacityRatio(float ratio) {
  _basePlayerCurrentCapacityRatio = WriteTempGameData::TempGameData().basePlayerCurrentCapacityRatio = ratio;
}

void BaseStepClass::SetStepGoodsRemainCount(int count) {
  _stepGoodsRemainCount = WriteTempGameData::TempGameData().stepGoodsRemainCount = count;
}

void BaseStepClass::RemoveFragment(SceneObject* object) { object->SetActive(false); }

RoutineHandle BaseStepClass::Delay(float seconds, std::function<void()> action) {
  return engine::Delay(this, seconds, std::move(action));
}

bool BaseStepClass::CheckUVScale(const engine::Material& material) { return material.HasKeyword("UVSCALE"); }

void BaseStepClass::OnDebugGui() {
  if (!GameConfig::IsDebugOpen()) return;
  for (const auto& judge : stepJudgeInteractionUseCellList) judge->DrawDebug();
  for (const auto& judge : stepJudgeInteractionUseObjList) judge->DrawDebug();
}

// Roles and their carriers

template <class Action>
void BaseStepClass::ForEachCarrier(Action action) {
  // Walks the three tables in turn and skips roles whose carrier is null. The action must not add
  // or remove entries, because the tables are being iterated.
  const auto visit = [&](const auto& table) {
    for (const auto& [role, carrier] : table) {
      if (carrier) action(*carrier);
    }
  };
  visit(GarbageBagManagerDic);
  visit(BackCarrierManagerDic);
  visit(HandTileListDic);
}

void BaseStepClass::UpgradeCapacity() {
  // Changes no capacity itself; it only has the carriers refresh the info above the roles' heads.
  ForEachCarrier([](Carrier& carrier) { carrier.RefreshRoleHeadInfo(); });
}

void BaseStepClass::ClearAll() {
  ForEachCarrier([](Carrier& carrier) { carrier.Clear(); });
}

// Holds the roles under TimeOut, whereas SetPauseRoleControl uses Pause, so each function sets and
// lifts only its own hold. Passing true lifts the hold.
void BaseStepClass::SetAllRoleControl(bool inControl) {
  for (const Ref<Src_PlayerControl> role : player->listPlayerAndEmployee)
    role->SetHold(ControlHolder::TimeOut, !inControl);
}

void BaseStepClass::SetPauseRoleControl(bool inControl) {
  if (!player) return;  // when the scene ends, a pausing view may close after the player was destroyed
  for (const Ref<Src_PlayerControl> role : player->listPlayerAndEmployee) {
    if (role) role->SetHold(ControlHolder::Pause, !inControl);
  }
}

// Being inside one room is enough. A level without rooms counts as one big room, which needs its
// own test because any_of returns false for an empty list.
bool BaseStepClass::IsRoleInRoom(const Src_BaseRoleControl* role) const {
  const std::vector<Ref<Src_LevelNode>>& rooms = PlayManager::instance->levelLogic;
  const Vec3 place = role->Object()->Position();
  return rooms.empty() ||
         std::ranges::any_of(rooms, [&](const auto& room) { return !room->IsObjectOutRoom(place); });
}

// The end

Routine BaseStepClass::QuickFinish() {
  // The exchange makes every call after the first return at once, so an automatic run may start
  // this routine again on each update.
  if (std::exchange(isQuickFinish, true)) co_return;
  const Ref<BaseStepClass> self = this;  // this routine can run on the HUD, which outlives the step
  PropBuffManager::Instance()->cart->EndRide();
  engine::KillTweens(kBarTween);
  GameManager::SetPlayerCanTouch(false);
  co_await Seconds(kTouchBlockSeconds);
  if (!self || isSuccess) co_return;  // the player has gone home during the wait
  // Set before the wait for the next frame, so that a call to Success during that frame returns
  // early and GameSuccess does not run twice.
  isSuccess = true;
  co_await NextFrame();
  if (self) GameSuccess();
}

// Ends the level without the touch block and the wait. If QuickFinish is still waiting, it finds
// isSuccess set and stops.
void BaseStepClass::Success() {
  if (isSuccess) return;
  PropBuffManager::Instance()->cart->EndRide();
  isSuccess = true;
  GameSuccess();
}

void BaseStepClass::GameSuccess() {
  // Empties the carriers and stops the helpers first, so that the cheer starts with the work
  // already cleared away.
  Clear();
  player->StopAI();
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().角色欢呼);
  // The cheer ends with a tune, which is faded out if the park's own music is playing or if music is off.
  if (SpecLevelHandle::s_canEnter || !GameData::isMusicOn) Delay(kShoutSeconds, Audio::FadeTune);
  for (const Ref<Src_PlayerControl> role : player->listPlayerAndEmployee) Cheer(*role);
  successAnimTime = Tools::GetAnimatorLength(player->ani, kCheer);

  // Hands the pieces still waiting to be collected to the wave.
  WorkWave& wave = WorkWave::Over(*this);
  for (SceneObject* piece : WaitCollectedItems) wave.Take(piece);
  TakePicture(FinaleMood::Cheers);

  // A special level opens its own result view right away; the usual one waits until the player's
  // cheer has played through.
  if (SpecLevelHandle::s_canEnter) {
    Log("GameSuccess 特殊关卡");
    View_SpecLevel_Finished::Open();
  } else {
    Delay(successAnimTime, [] { Hud().ShowGameOverUI(); });
  }
}

// Switches off the owner's trigger and greeting so that they can't interfere with the finale, then
// clears the arrow, the tip and the challenge's card from the picture. Without an owner, the
// finale gets a null object.
void BaseStepClass::TakePicture(FinaleMood mood) {
  if (houseMaster_) {
    houseMaster_->SetEnabled(false);
    houseMaster_->Need<Greeting>()->SetEnabled(false);
  }
  player->ArrowHide();
  Hud().HideRoleHeadInfo();
  Hud().MakeRoomForCheer();
  if (const Ref<View_GameTaskPopup> challenge = UI::getView<View_GameTaskPopup>()) challenge->CloseCard();
  // Guarded, so that the result view opens even if the finale fails.
  engine::Guarded(
      Object(), [&] { Add<Finale>()->Begin(player, houseMaster_ ? houseMaster_->Object() : nullptr, mood); });
}

void BaseStepClass::Clear() {
  ClearAll();
  GameManager::SetGameStart(false);
  VibrateManager::Instance()->StopLoopVibrate();
  PropBuffManager::Instance()->Clear();
  EmployeeManager::Instance()->Clear();
  FriendsManager::Instance()->Clear();
}

void BaseStepClass::AddEvent() { EventSystem::AddEvent(this); }
void BaseStepClass::RemoveEvent() { EventSystem::RemoveEvent(this); }

// Sets isDestroy before Destroy, so that the OnDestroy which follows does not call dispose a
// second time.
void BaseStepClass::dispose() {
  isDestroy = true;
  RemoveEvent();
  EventUtil::RemoveListener(this);
  Destroy(this);
}

// Also reached when the step is destroyed without dispose, for example with its scene. In that
// case it calls dispose itself, so the listeners are removed on either path.
void BaseStepClass::OnDestroy() {
  Log("Destroy Step");
  SpecLevelBehaviour::StepEnd();
  if (!isDestroy) dispose();
}
