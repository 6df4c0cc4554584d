/*
 * Plays the end of a won day, from the applause to the car's departure. Begin books the level and
 * the whole reward, then starts three routines side by side: the surprise window, the scattering
 * of diamonds and the clapping. After that the triggers drive it: CollectFragment puts diamonds on
 * a carrier, Deliver unloads them at the car, and the last delivery sends the player to the
 * boarding area, where CarLeaveRoom ends the step. The routines wait for each other through flags
 * and through the existence of the two areas. tempDiamondCount is what the counter shows, not what
 * the save holds.
 */
#include "level/work/place_furniture/diamond_stage.h"

#include "characters/staff_ai_base.h"
#include "engine/animation/animator.h"
#include "engine/assets/template.h"
#include "engine/cameras/virtual_camera.h"
#include "framework/tessel/res.h"
#include "framework/vela/tools.h"
#include "level/companions/com_ai.h"
#include "level/game_manager.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/plot/forecourt.h"
#include "level/plot/level_config_data.h"
#include "level/plot/src_level_node.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "level/props/prop_buff_manager.h"
#include "level/props/src_diamond_spawner.h"
#include "level/props/tool_cart_prop.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/player_properties_writer.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_player_control.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/temp_game_data.h"
#include "level/views/view_game_ui.h"
#include "level/work/crash_tile_fragment.h"
#include "level/work/place_furniture/step_transport_furniture.h"
#include "sdk/sdk_wrap.h"
#include "state/addressable_manager.h"
#include "state/feed_back_manager.h"
#include "state/game_config.h"
#include "state/instance_manager.h"
#include "state/role_data.h"
#include "state/save/game_data.h"
#include "state/tables/new_config.h"
#include "views/currency_tools.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

constexpr char kDiamond[] = "Assets/Game/ArtAsset/通用资源/钻石.prefab";
constexpr char kCar[] = "Assets/Game/ArtAsset/室外道具/室外道具_工具车.prefab";
constexpr char kDeliveryArea[] = "Assets/Game/ArtAsset/触发区域/钻石触发区域.prefab";
constexpr char kNextLevelArea[] = "Assets/Game/ArtAsset/触发区域/下一关触发区域.prefab";

// On this level the car arrives in a scene of its own, once the last diamond is picked up. On
// others it is sent for as soon as the diamonds lie there.
constexpr int kDayOfCarArrival = 3;
constexpr float kWiderBy = 10, kCameraHeight = 8.5f;
constexpr float kCountSeconds = 0.2f;
constexpr float kLookSeconds = 0.2f;  // time to look at the diamonds before they can be picked up
constexpr float kFullBarSeconds = 2;
// The horizontal distance at which a helper has arrived at a diamond or at the delivery area.
constexpr float kArmsLength = 0.7f;

constexpr float kCarBeforeDoor = 8;
// The car stops at least this far inside the street's edge, or the player couldn't get to the boarding area.
constexpr float kCarInsideStreetEdge = 2.8f;
constexpr Vec3 kCarComesFrom{-10, 0, 0}, kCarParksAt{4, 0, 0}, kWayOn{4, 0, -2};  // relative to `stop_`
constexpr Vec3 kCarsLane{20, 0, 3.4f};
constexpr float kDriveSeconds = 1, kBoardSeconds = 0.5f, kLeaveSeconds = 1;

PlayManager& Level() { return *PlayManager::instance; }
View_GameUI& Hud() { return *Level().gameUI; }
Src_PlayerControl& Player() { return *Level().player; }

// Null if no step is running or the current one has no DiamondStage.
DiamondStage* RunningStage() {
  const BaseStepClass* step = Level().currentStepClass;
  return step ? step->Get<DiamondStage>() : nullptr;
}

Routine Load(AddressableManager::Keys addresses) {
  AddressableManager::Instance()->AddHouseDependentRes(addresses);
  // Shared with the callback, which could otherwise write to a flag that has gone with this
  // routine.
  const auto isLoaded = std::make_shared<bool>();
  Res::loadAddressableRes(addresses, [isLoaded] { *isLoaded = true; });
  co_await Until([isLoaded] { return *isLoaded; });
}

SceneObject* CreateHiddenArea(std::string_view file, std::string_view name, Vec3 place) {
  SceneObject* area = forecourt::CreateArea(file, name);
  // Hidden before it is moved, so that nobody sets it off until a later step shows it.
  area->SetActive(false);
  area->SetPosition(place);
  return area;
}

}  // namespace

// Begin credits the new diamonds before anybody has picked them up, so they are held back here:
// with 150 in the save, 30 of them new, 120 can be spent.
int DiamondStage::SpendableDiamonds() {
  const DiamondStage* stage = RunningStage();
  return GameData::CurrDiamond() - (stage ? stage->newSpawnDiamondCount : 0);
}

// Lowers the save and the shown count together, so that they stay apart by the same amount. The
// price isn't checked here, so the caller has to compare it with SpendableDiamonds.
void DiamondStage::SpendDiamonds(int price) {
  CurrencyTools::EarnAtWork(ECurrencyType::Diamond, -price);
  DiamondStage* stage = RunningStage();
  if (stage) stage->tempDiamondCount -= price;
  Hud().UpdateDiamond(stage ? stage->tempDiamondCount : GameData::CurrDiamond(), kCountSeconds);
}

// The day is won

void DiamondStage::Begin(Step_TransportFurniture* finished) {
  step = finished;
  newSpawnDiamondCount = LevelConfigData::DiamondTotalCount();
  // Has to be read before LevelIncrease below, which moves the save on to the next level.
  isShowCarMoveAnim = GameData::CurrLevel() == kDayOfCarArrival;
  knowsHow_ = GameData::IsStepGuided();
  // With the door at z 20 and the street's edge at 5, the car stops at 12. With the door at 10 it
  // would stop at 2, so the edge decides and gives 7.8.
  stop_ = {step->doorPosition.x, 0,
           std::max(step->doorPosition.z - kCarBeforeDoor, forecourt::StreetEdge() + kCarInsideStreetEdge)};

  PropBuffManager* props = PropBuffManager::Instance();
  props->StopAllPropsTimer();
  props->cart->UsingRole(false);
  props->tempDiamond = 0;  // or the HUD would count the last diamond bag twice
  PlayerPropertiesWriter::UpdatePlayerSpeed();
  Hud().HideRoleHeadInfo();
  Hud().ShowDiamondBar();
  step->TransportFurnitureComplete();

  // Taken before the reward is credited: with 120 diamonds and 30 new ones, the save goes to 150
  // at once, while the counter starts at 120 and rises with the deliveries.
  tempDiamondCount = GameData::CurrDiamond();
  CurrencyTools::EarnAtWork(ECurrencyType::Diamond, newSpawnDiamondCount);
  View_GoldAndDiamondUI* counters = View_GoldAndDiamondUI::Instance();
  counters->ShowCurrency(counters->diamondRoot, true);
  SdkWrap::OnLevelFinish();
  GameData::LevelIncrease(1);
  WriteTempGameData::TempGameData().isDayCounted = true;

  StartRoutine(ShowSurpriseWindow());
  StartRoutine(SpawnDiamond());
  StartRoutine(PlayHandClapAnim());
}

Routine DiamondStage::ShowSurpriseWindow() {
  co_await Seconds(NewConfig::CommonValue("bonus_show_delay"));
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().喷彩带);
  Hud().ShowSurpriseWindow();
  // SpawnDiamond sets this flag once the diamonds are registered, so the window stays up for as
  // long as the scattering takes.
  co_await Until([this] { return areScattered_; });
  Hud().HideSurpriseWindow();
}

Routine DiamondStage::PlayHandClapAnim() {
  step->isSuccess = true;  // stops the work while everybody claps
  GameManager::SetPlayerCanTouch(false);
  Player().ArrowHide();
  Player().AIController->SetOpenAI(true);
  Player().StopAI();
  for (const Ref<Src_PlayerControl> role : Player().listPlayerAndEmployee) {
    role->playerMoveAndAnimatorController->EndWork();
    // Clapping plays at normal speed, whatever speed the work had. The base speed is set again
    // afterwards.
    role->ani->SetSpeed(1);
    role->playerMoveAndAnimatorController->PlayAni("hand_clap");
  }
  co_await Seconds(NewConfig::CommonValue("hand_clap_over_time"));

  // The flag was only borrowed for the pause; the step ends later, with Success in CarLeaveRoom.
  step->isSuccess = false;
  for (const Ref<Src_PlayerControl> role : Player().listPlayerAndEmployee) {
    role->SetAniSpeed(RoleData::baseAnimSpeed());
    role->playerMoveAndAnimatorController->Rest();
  }
  // In an automatic test the planner goes on steering the player; otherwise control returns to
  // touch.
  const bool playsItself = GameConfig::instance->buildType == EBuildType::AutoTest;
  Player().AIController->SetOpenAI(playsItself);
  if (playsItself) Player().AIController->StartMove();
  GameManager::SetPlayerCanTouch(true);
}

void DiamondStage::OpenEmployeeAI(bool isOpen) {
  for (const Ref<Src_PlayerControl> role : Player().listEmployee) {
    if (isOpen) {
      role->AIController->StartMove();
    } else {
      role->AIController->StopMove();
    }
  }
}

// Diamonds

Routine DiamondStage::WidenCamera() {
  const Ref<engine::VirtualCamera> camera = Level().cameraNode->VC_Player;
  const float seconds = NewConfig::CommonValue("diamond_show_delay");
  const float view = camera->fieldOfView, height = camera->offset.y;
  const auto slope = [&] { return glm::degrees(std::atan2(camera->offset.y, Length(Flat(camera->offset)))); };
  // The part of the camera's tilt that doesn't come from its offset. With a tilt of 50 degrees and
  // an offset 6 up and 6 back, the slope is 45 and 5 remain; at a height of 8.5 the slope is about
  // 54.8, and the tilt becomes 59.8.
  const Vec3 aim = camera->Object()->EulerAngles() - kRight * slope();
  for (float t = 0; t <= seconds;) {
    // Advanced before it is used, so the last pass has t beyond the end and Clamp01 gives exactly
    // the final values.
    t += Time::FrameSeconds();
    camera->fieldOfView = view + kWiderBy * Clamp01(t / seconds);
    camera->offset.y = Lerp(height, kCameraHeight, Clamp01(t / seconds));
    camera->Object()->SetEulerAngles(aim + kRight * slope());  // keeps the player in the same spot on screen
    co_await NextFrame();
  }
}

Routine DiamondStage::SpawnDiamond() {
  OpenEmployeeAI(false);
  co_await WidenCamera();
  co_await Load({kDiamond});

  const float seconds = NewConfig::CommonValue("diamond_total_show_time");
  const Ref<SceneObject> parent = SceneObject::Create("钻石父物体", LayerManager::Instance()->StepTempLayer);
  for (const LevelHouseData& house : *LevelConfigData::levelDataArray) {
    const Src_LevelNode& room = *Level().levelLogic.at(house.houseId);
    // One spawner for each house, in the order of levelDataArray. The loop below uses the same
    // index for the step's judges, so their list has to follow that order too.
    Src_DiamondSpawner& spawner = *spawners_.emplace_back(parent->Add<Src_DiamondSpawner>());
    spawner.Init(room.halfRoomWidth, room.halfRoomLength, Res::Need<Template>(kDiamond), parent,
                 room.roomCenterPos);
    spawner.StartRoutine(spawner.SpawnDiamonds(house.houseConfig->diamondTotalCount, seconds));
  }
  co_await Seconds(seconds);
  // Counts the diamonds as children of `parent`. DiamondTotalCount must not exceed the sum of the
  // houses' counts, or this never ends.
  while (parent->ChildCount() < newSpawnDiamondCount) {
    Warn("钻石没有全部生成，等待中......");
    co_await NextFrame();
  }

  step->aiTargetHouseId = 0;
  for (size_t room = 0; room < spawners_.size(); ++room) {
    for (SceneObject* diamond : spawners_[room]->diamonds) {
      // CollectFragment refuses a diamond that isn't in this list, so none can be collected before
      // the scattering is complete.
      diamonds.push_back(diamond);
      step->stepJudgeInteractionUseObjList.at(room)->AddObj(diamond);
    }
  }
  areScattered_ = true;
  co_await Seconds(kLookSeconds);
  Player().roleToolsField->RecycleTrashChecker->SetActive(true);
  // On the day of the car's arrival, CollectFragment sends for the car after the last diamond.
  // Without diamonds that moment would never come, so it happens here.
  if (!isShowCarMoveAnim || newSpawnDiamondCount == 0) StartRoutine(SpawnToolCar());
  // SpawnToolCar creates both areas. The helpers need the delivery area's position, so they stay
  // put until then.
  co_await Until([this] { return nextHouseTrigger && diamonRecycleTrigger; });
  OpenEmployeeAI(true);
  for (const Ref<Src_PlayerControl> helper : Player().listEmployee) {
    if (helper->Get<Com_AI>()) StartRoutine(BringOne(helper));  // skips helpers hired today
  }
}

void DiamondStage::CollectFragment(CrashTileFragment* fragment, Src_BaseRoleControl* role) {
  // A role without an entry has made its last delivery and collects nothing more.
  BackCarrierManager* carrier = step->BackCarrierManagerDic.Get(role);
  if (!carrier || carrier->IsFull() || carrier->IsPull) return;
  // A helper carries one diamond at a time; the player's limit is the carrier's.
  if (!role->IsLevelPlayer() && carrier->CollectedCrashTilesCount() > 0) return;
  SceneObject* diamond = fragment->Object();
  // Nothing is erased if the diamond is already taken or not registered yet, so each one counts
  // only once.
  if (!std::erase(diamonds, diamond)) return;

  carrier->AddToBackCarrier(diamond, /*upDistance=*/0, /*finalScale=*/1);
  diamond->NeedChild(1)->SetActive(false);  // its glow on the floor
  // Counts what is picked up, not what is delivered: with 12 of 30 still lying there, 18 of 30
  // give 0.6.
  diamondCollectProgress =
      ShareOf(newSpawnDiamondCount - static_cast<int>(diamonds.size()), newSpawnDiamondCount);
  Hud().UpdateDiamondProgress(diamondCollectProgress);
  // The diamond's room isn't known here, so it is removed from the judge of each room.
  for (const auto& judge : step->stepJudgeInteractionUseObjList) judge->RemoveObj(diamond);
  if (role->IsLevelPlayer() && !role->IsPlannerOn()) {
    guideInterval = 0;
    targetGuideObj = nullptr;
    knowsHow_ = true;
  }

  if (!diamonds.empty()) return;
  if (isShowCarMoveAnim) StartRoutine(SpawnToolCar());
  Delay(this, kFullBarSeconds, [] { Hud().HideDiamondBar(); });
}

// The car

Routine DiamondStage::SpawnToolCar() {
  co_await Load({kCar, kDeliveryArea, kNextLevelArea});
  toolCar = InstanceManager::CreateObj(kCar, LayerManager::Instance()->StepTempLayer);
  toolCar->SetActive(false);
  toolCar->SetPosition(stop_ + kCarComesFrom);
  toolCar->SetEulerAngles({0, 90, 0});
  carAni = toolCar->NeedInChildren<engine::Animator>(true);
  // The carriers were set up before there was a car, so they are given it now as the place for
  // their loads.
  for (const auto& [role, carrier] : step->BackCarrierManagerDic) carrier->Init(role, toolCar);
  diamonRecycleTrigger = CreateHiddenArea("钻石触发区域", kDeliveryTrigger, stop_);
  forecourt::MakeRoom(stop_, kCarsLane);

  co_await Seconds(NewConfig::CommonValue("bonus_car_show_delay"));
  // Its creation is what SpawnDiamond waits for. It stays hidden until ShowNextLevelTrigger.
  nextHouseTrigger = CreateHiddenArea("下一关触发区域", kNextLevelTrigger, stop_ + kWayOn);
  co_await CameraLookAtNewTarget();
}

Routine DiamondStage::CameraLookAtNewTarget() {
  const Ref<Src_VirtualCameraNode> cameras = Level().cameraNode;
  toolCar->SetActive(true);
  if (isShowCarMoveAnim) {
    // The camera watches the delivery area, which stands still, and the car drives into view.
    cameras->VC_DiamondCar->follow = cameras->VC_DiamondCar->lookAt = diamonRecycleTrigger;
    cameras->ShowDiamondCarVcam(/*needTransition=*/true);
  }
  Tools::PlayTriggerAni(carAni, "car_move");
  for (float t = 0; t <= kDriveSeconds;) {
    t += Time::FrameSeconds();
    // The car comes from 10 left of the stop and parks 4 right of it; halfway through the drive it
    // is at -3.
    toolCar->SetPosition(stop_ + glm::mix(kCarComesFrom, kCarParksAt, Clamp01(t / kDriveSeconds)));
    co_await NextFrame();
  }
  // Shown only now, so that the player can't deliver to a car that is still driving.
  diamonRecycleTrigger->SetActive(true);
  Tools::PlayTriggerAni(carAni, "car_idle");
  if (!isShowCarMoveAnim) co_return;
  co_await Seconds(NewConfig::CommonValue("bonus_recycle_lookat_time"));
  cameras->ShowPlayerVcam(/*needTransition=*/true);
}

void DiamondStage::SelfOnTriggerEnter(const SceneObject* entered, Src_BaseRoleControl* role) {
  if (entered == diamonRecycleTrigger.Get()) Deliver(role);
  if (entered == nextHouseTrigger.Get()) StartRoutine(CarLeaveRoom(role));
}

// The companions' work ended with the last box. Each one brings one random diamond, and then follows the
// player again.
Routine DiamondStage::BringOne(Ref<Src_PlayerControl> helper) {
  const Ref<Com_AI> mind = helper->Need<Com_AI>();
  // The companion's own mind must not give orders while this routine steers the planner.
  mind->SetEnabled(false);
  DestroyNow(helper->Get<AICom_GameEndBehaviour>());

  const Ref<StaffAIBase> planner = helper->AIController;
  planner->StartMove();
  // Has to be called in each frame, as it renews the order to walk and measures the distance.
  // Height is ignored.
  const auto walkTo = [&](Vec3 place) {  // returns true on arrival
    planner->GoToTargetPosition(place);
    return Length(Flat(place - helper->Object()->Position())) < kArmsLength;
  };
  const Ref<BackCarrierManager> hands = step->BackCarrierManagerDic.Get(helper);
  Ref<SceneObject> goal;
  while (hands->CollectedCrashTilesCount() == 0 && !diamonds.empty()) {
    // Chooses anew if there is no goal yet, if somebody else has taken it, or if the way is
    // blocked.
    if (!std::ranges::count(diamonds, goal) || planner->IsCanNotMove())
      goal = diamonds[Random::Range(0, static_cast<int>(diamonds.size()))];
    if (walkTo(goal->Position())) CollectFragment(goal->Need<CrashTileFragment>(), helper);
    co_await NextFrame();
  }
  // Deliver is called by distance and not by the trigger, so this works even while the area is
  // hidden. It removes the helper's entry, which ends the loop.
  while (hands->CollectedCrashTilesCount() > 0 && step->BackCarrierManagerDic.Contains(helper)) {
    if (walkTo(diamonRecycleTrigger->Position())) Deliver(helper);
    co_await NextFrame();
  }
  mind->SetEnabled(true);
}

// Also sends the player to the car once no diamonds are left in the rooms and the player carries none.
void DiamondStage::Deliver(Src_BaseRoleControl* role) {
  BackCarrierManager* carrier = step->BackCarrierManagerDic.Get(role);
  if (!carrier) return;
  // Read before the carrier is unloaded, as the counter below needs the size of the load.
  const int load = carrier->CollectedCrashTilesCount();
  const float pullTime = carrier->PullToTrushCan(nullptr);
  if (pullTime > 0) {  // 0 while the previous load is still flying
    tempDiamondCount += load;
    Hud().UpdateDiamond(tempDiamondCount + PropBuffManager::Instance()->tempDiamond, kCountSeconds);
  }
  // A helper is done after one delivery. The player stays entered as long as diamonds lie in the
  // rooms.
  if (!role->IsLevelPlayer() || diamonds.empty()) step->BackCarrierManagerDic.Remove(role);
  // If a helper brings its diamond while the player still carries some, the player's own delivery
  // has to finish the stage. A missing entry means that the player has already delivered.
  const BackCarrierManager* players = step->BackCarrierManagerDic.Get(&Player());
  if (!diamonds.empty() || (players && players->CollectedCrashTilesCount() > 0)) return;
  // A helper may still arrive after the stage is completed, and must not start the departure
  // twice.
  if (std::exchange(recycleDiamondCompleted, true)) return;
  StartRoutine(ShowNextLevelTrigger(pullTime));
}

Routine DiamondStage::ShowNextLevelTrigger(float pullTime) {
  GameManager::SetPlayerCanTouch(false);
  co_await NextFrame();
  nextHouseTrigger->SetActive(true);
  // The delivery area stays until the last load has landed.
  co_await Seconds(pullTime);
  diamonRecycleTrigger->SetActive(false);
  const Ref<StaffAIBase> planner = Player().AIController;
  planner->SetOpenAI(true);
  planner->StartMove();
  // The player is walked to the car without touch, and the order is renewed until CarLeaveRoom
  // sets the flag.
  while (!isCarLeaveHouse) {
    planner->GoToTargetPosition(nextHouseTrigger->Position());
    co_await NextFrame();
  }
}

Routine DiamondStage::CarLeaveRoom(Ref<Src_BaseRoleControl> role) {
  if (!role->IsLevelPlayer()) {
    role->Object()->SetActive(false);  // the companion has boarded
    co_return;
  }
  // Lets only the player's first entry start the departure, and ends the walking loop in
  // ShowNextLevelTrigger.
  if (std::exchange(isCarLeaveHouse, true)) co_return;
  nextHouseTrigger->SetActive(false);
  co_await Seconds(kBoardSeconds);
  Tools::PlayTriggerAni(carAni, "car_go");
  co_await Seconds(kLeaveSeconds);
  toolCar->SetActive(false);
  step->Success();
}

// The arrow

void DiamondStage::ArrowUpdate() {
  if (Player().IsPlannerOn()) return Player().ArrowHide();
  for (const auto& judge : step->stepJudgeInteractionUseObjList) {
    if (!judge->IsHaveUnInteractedObj()) continue;
    // Whoever has picked up a diamond alone gets no arrow until the end is near: with 40 diamonds
    // and an autoGuideProgress of 0.75, from the 30th on.
    if (diamondCollectProgress < step->autoGuideProgress && knowsHow_) return Player().ArrowHide();
    guideInterval += Time::FrameSeconds();
    if (targetGuideObj && !judge->IsInteracted(targetGuideObj))
      return Player().ArrowUse(targetGuideObj, nullptr, /*showTargetArrow=*/false);
    // A beginner gets a target at once, others after a wait. The arrow appears with the next call,
    // which finds the target set.
    if (guideInterval >= step->guideIntervalTime || !knowsHow_) {
      targetGuideObj = judge->GetNearestObj(Player().Object()->Position());
      guideInterval = 0;
      return;
    }
  }
  // The delivery area exists only once the car has been sent for, so the arrow stays hidden
  // between the last diamond and that moment.
  const bool mustDeliver = diamonRecycleTrigger && diamonds.empty() && !recycleDiamondCompleted;
  if (!mustDeliver) return Player().ArrowHide();
  // Inside a room the arrow first leads to a point just outside the door, and from there to the
  // car's stop.
  const Vec3 outOfTheDoor = step->doorPosition - step->doorForward;
  Player().ArrowUse(step->IsRoleInRoom(&Player()) ? outOfTheDoor : stop_, /*showTargetArrow=*/false);
}
