/*
 * Runs the scene at home: houses are built, one of them is current, and the player, friend and pet
 * are set up in it. A house change runs through IEConvertScene, which waits until BuildHouse has
 * made an entry in _staffSceneDic and then lets Arrive make that house current. Houses left behind
 * stay in the map, hidden, so a return reuses them. OnFrame watches the player's position to keep
 * the buy tips fresh, and the rooms ask the flags kept here whether tips may show. The skin choice
 * in EquipmentManager decides which of the two bodies counts as the main character, and SwapBodies
 * brings the bodies in line with it after a change.
 */
#include "staff/house/staff_manager.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "characters/change_room.h"
#include "characters/staff_move_controller.h"
#include "characters/staff_role_generator.h"
#include "engine/assets/describe.h"
#include "engine/graphics/camera.h"
#include "engine/navigation/nav_surface.h"
#include "framework/tessel/res.h"
#include "framework/tessel/ui.h"
#include "framework/vela/behaviour_extensions.h"
#include "staff/activities/side_activities.h"
#include "staff/activities/staff_activity_manager.h"
#include "staff/house/staff_behaviours.h"
#include "staff/house/staff_scene.h"
#include "staff/house/staff_triggers.h"
#include "staff/house/staff_virtual_camera_manager.h"
#include "staff/people/staff_friend_ctr.h"
#include "staff/people/staff_pet_ctr.h"
#include "staff/people/staff_role_logic.h"
#include "staff/shop/staff_gift_manager.h"
#include "staff/stories/staff_story_manager.h"
#include "staff/stories/story_gifts.h"
#include "staff/tasks/staff_task_go_to_guide.h"
#include "staff/tasks/staff_task_manager.h"
#include "staff/views/staff_ui_top_progress_bar.h"
#include "staff/views/staff_view_main_ui.h"
#include "staff/wardrobe/staff_change_skin_stage.h"
#include "state/addressable_manager.h"
#include "state/feed_back_manager.h"
#include "state/game_config.h"
#include "state/save/equipment_manager.h"
#include "state/save/game_data.h"
#include "state/save/staff_save_data.h"
#include "state/save/version.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"

using MetaHandler::ChangeRoom;
using MetaHandler::SceneAnimal;
using MetaHandler::WaterPlant;

namespace {

using Cameras = StaffVirtualCameraManager;
using engine::SamePosition;

constexpr char kMainView[] = "Assets/GameStaff/Prefab/UI/StaffView_MetaUI.prefab";
constexpr char kFriendTemplate[] = "Assets/GameStaff/Prefab/Staff_女友.prefab";
constexpr char kPetTemplate[] = "Assets/GameStaff/Prefab/Staff_宠物.prefab";
constexpr int kMasterId = 0;
constexpr int kFriendId = 1;
constexpr float kFadeSeconds = 1;
constexpr float kSettleSeconds = 1;
constexpr float kTipDelay = 0.1f;
constexpr float kCutSeconds = 0.01f;

// kZero doubles as "no position given", so a position at the origin itself also counts as unset.
bool IsUnset(Vec3 position) { return SamePosition(position, kZero); }

// Null if the role's template isn't among the house's files.
template <class Role>
Role* CreateRole(const char* address, SceneObject* parent) {
  return Res::CheckRes(address) ? Res::createObj(address, parent)->Get<Role>() : nullptr;
}

bool WearsOwnSkins(int roleId) { return EquipmentManager::Instance()->GetUsingSkinRoleID(roleId) == roleId; }

void Place(Ref<StaffRoleBase> role, Vec3 position, Quat rotation) {
  role->moveCtr()->ForceSettingPosition(position, /*autoApply=*/false)->ForceSettingRotate(rotation);
}

}  // namespace

void StaffManager::Describe(Type<StaffManager>& type) {
  type.Fields<&StaffManager::TempLayer, &StaffManager::main_camera, &StaffManager::UI_3D_Camera,
              &StaffManager::roleLogic, &StaffManager::changeSkinStage>();
}
DESCRIBED(StaffManager);

void StaffManager::OnWake() {
  SingletonBehaviour::OnWake();
  // Static data outlives this object, so what an earlier scene left in it has to be reset before
  // the rooms use it.
  StaffNotCanOperate::InitStaticData();
  StaffRoomTrigger::InitStaticData();
}

void StaffManager::OnDestroy() {
  ChangeRoom::OpenData::canNav = true;  // an unfinished house change would leave it false
  SingletonBehaviour::OnDestroy();
}

void StaffManager::Init() {
  StaffSaveData::InitFurniture();
  Cameras::Init(main_camera);
  Add<StaffHeartManager>();
  Add<StaffGiftManager>();
  Add<StaffTaskManager>();
  Add<StaffTaskGoToGuide>();
  Add<StaffActivityManager>();
  // The signs drawn by the UI camera line up with the house only while both cameras have the same
  // field of view.
  if (UI_3D_Camera) UI_3D_Camera->fieldOfView = main_camera->fieldOfView;
  // The main view must exist before ConvertScene below, because Arrive already calls
  // StaffView_MainUI::Instance().
  UI::addView(kMainView, UI::Layer::bottom);
  StoryGifts::GiveWhatIsOwed();

  _staffSceneDic.clear();
  houseId = StaffSaveData::CurrentHouseId();
  ConvertScene(houseId);
  FeedBackManager::Instance()->Loop_BGM(NewConfig::data_GamePlayAudios().背景音乐_主界面);
}

void StaffManager::OnFrame() {
  if (!curStaffScene) return;
  const Vec3 position = roleLogic->Object()->Position();
  const bool moved = !SamePosition(position, lastPos);
  // Windows that belong to a running story don't count as open popups here.
  const bool popupOpen = StaffNotCanOperate::PopCount() != 0 && !StaffStoryManager::IsPlaying();
  if (*ABTestSetting::IsHotelMode && (popupOpen || moved)) curStaffScene->TryEndCost();
  if (moved) {
    lastPos = position;  // also during a house change, or the player would seem to move after it
    tipsAreStale_ = true;
  }
  // Nothing announces the end of a hold, as the weak pointer just expires. It is noticed by
  // comparison with the last frame: held then and expired now means one refresh.
  const bool tipsComeBack = areTipsHeld_ && tipHold_.expired();
  if (tipsComeBack) {
    RefreshBuyTip();
  } else if (isConvertEnd && tipsAreStale_) {
    // Movement during a house change leaves the flag set, so the tips catch up in the first frame
    // after isConvertEnd turns true.
    tipsAreStale_ = false;
    RefreshBuyTip();
  }
  areTipsHeld_ = !tipHold_.expired();
  Cameras::RecodePosition();
}

// Houses

void StaffManager::ConvertScene(int targetHouseId, std::function<void()> action) {
  // houseId alone isn't enough for this test. Init sets it before any house is shown, so without
  // the check of curStaffScene the first house would be taken for the current one and not be
  // built.
  if (curStaffScene && targetHouseId == houseId) return;
  StartRoutine(IEConvertScene(targetHouseId, std::move(action)));
}

// Goes through the unlocked houses in a circle: with houses 1, 2 and 4, house 2 leads to 4, and 4
// leads back to 1. With a single house the target is the current one, and the other overload
// returns at once. Nothing happens if the current house isn't in the list.
void StaffManager::ConvertScene() {
  const std::vector<int>& houses = StaffSaveData::UnlockHouseList();
  const auto shown = std::ranges::find(houses, houseId);
  if (shown != houses.end()) ConvertScene(shown + 1 == houses.end() ? houses.front() : shown[1]);
}

Routine StaffManager::IEConvertScene(int targetHouseId, std::function<void()> action) {
  isConvertEnd = false;
  // Each change remembers its own number. If change 2 starts while change 1 is still waiting,
  // change 1 later finds 2 in switches_ and leaves the rest to change 2.
  const int thisSwitch = ++switches_;
  ChangeRoom::OpenData::canNav = false;
  // The first house has nothing to fade out from. Its path has no wait before Arrive, since
  // CreateHouse then builds at once, and Init relies on this to have the family in place when it
  // returns.
  const bool needTranslation = curStaffScene;
  HudHold hud;
  if (needTranslation) {
    Msg_GreenholdToStaff::ShowTranslateBlackUI(true);
    hud = StaffView_MainUI::Instance()->HideAllUI();
    StaffView_MainUI::Instance()->HideAllPopUI();
    co_await Seconds(kFadeSeconds);
    curStaffScene->Hide();
    StaffView_MainUI::UI_TopProgressBar->Stop();
    StaffGiftManager::Instance()->RemoveAllGiftBox();
  }
  // The house may be built some frames later, from the load callback. The wait below looks for the
  // map entry and not for a scene in it, so a missing template, which leaves a null entry, ends
  // the wait too.
  CreateHouse(targetHouseId);
  while (!_staffSceneDic.contains(targetHouseId)) co_await NextFrame();

  // If the new house's template is missing, the player returns to the old house, not to a black screen.
  const bool stands = _staffSceneDic[targetHouseId];
  if (!stands && !needTranslation) co_return;
  // The saved position applies to the first house only. After a change, kZero sends the player to
  // the house's own spot, also when he falls back to the old house.
  Arrive(stands ? targetHouseId : houseId, needTranslation ? kZero : StaffSaveData::CurrentPos());
  HudHold untilAction;
  if (action) untilAction = StaffView_MainUI::Instance()->HideMainUI();  // no window opens before `action`
  if (needTranslation) {
    hud.Release();
    Msg_GreenholdToStaff::ShowTranslateBlackUI(false);
  }
  if (action && stands) action();
  untilAction.Release();
  Version::ResetUpdateVersion();

  co_await Seconds(kSettleSeconds);
  if (thisSwitch != switches_) co_return;
  StaffGiftManager::Instance()->Init();
  isConvertEnd = true;
}

// Only builds the house and leaves it hidden; showing it is up to Arrive.
void StaffManager::CreateHouse(int id) {
  if (!curStaffScene) return BuildHouse(id);  // the first house's template is already loaded
  // Loading can outlast this object, so the callback holds a Ref and checks it before use.
  Res::loadAddressableRes(AddressableManager::GetStaffHouseRes(id), [self = Ref(this), id] {
    if (self) self->BuildHouse(id);
  });
}

void StaffManager::BuildHouse(int id) {
  // The entry is made before the template is tried, and it stays null if that fails. A second call
  // for the same id finds the entry and returns, so a house is built once and a failed one isn't
  // tried again.
  const auto [entry, isNew] = _staffSceneDic.try_emplace(id);
  SceneObject* house = isNew ? Res::createObj(AddressableManager::GetStaffHouseRes(id)) : nullptr;
  if (!house) return;
  SceneObject* object = SceneObject::Create(FormatText("房子场景-----{0}", id), TempLayer);
  entry->second = object->Add<StaffScene>()->Init(id, house);
  navSurface = object->GetInChildren<engine::NavSurface>();
  if (navSurface) navSurface->Build();
  object->SetActive(false);  // or its rooms would notice the player before he has arrived
}

void StaffManager::Arrive(int targetHouseId, Vec3 playerPos) {
  if (curStaffScene) curStaffScene->Hide();  // still visible if two house changes overlapped
  // The room id and the static trigger data still describe the old house. They are reset before
  // Show, so that the new house starts without them.
  _playerInRoomId = -1;
  StaffNotCanOperate::InitStaticData();
  StaffRoomTrigger::InitStaticData();

  houseId = targetHouseId;
  // The entry can't be null here: the caller passes either a house that stands or the one shown
  // before.
  curStaffScene = _staffSceneDic[houseId];
  StaffSaveData::SaveCurrentHouseId(houseId);
  StaffSaveData::AddUnlockHouseList(houseId);
  curStaffScene->Show();
  SceneAnimal::Sender::Init();
  WaterPlant::Sender::Init();
  ChangeRoom::OpenData::canNav = true;

  if (changeSkinStage) changeSkinStage->Hide();
  // A saved position counts only if it is set and the new house doesn't shut it out; otherwise the
  // player starts at PlayerBornTrans.
  const bool startsAfresh = IsUnset(playerPos) || curStaffScene->IsShutOut(playerPos);
  roleLogic->Init(startsAfresh ? curStaffScene->PlayerBornTrans->Position() : playerPos);
  if (*SpecLevelHandle::s_lastSpecLevelNo != -1) StaffView_MainUI::Instance()->ShowSpecialOrderUI();
  StaffStoryManager::Instance()->RefreshStory();
  if (!StaffStoryManager::IsPlaying()) RefreshBuyTip();
  CreateFriends();
  CreatePets(kZero);
  StaffTaskManager::Instance()->Init();
}

int StaffManager::GetInRoomId(Vec3 position, float offset) const {
  return curStaffScene ? curStaffScene->GetInRoomId(position, offset) : -1;
}

int StaffManager::GetRoomIndexByRoomId(int roomId) const {
  return curStaffScene ? curStaffScene->GetRoomIndexByRoomId(roomId) : -1;
}

StaffRoom* StaffManager::GetRoomByRoomId(int roomId) const {
  return curStaffScene ? curStaffScene->GetRoomByRoomId(roomId) : nullptr;
}

// The family

void StaffManager::CreateFriends() {
  // The friend's body is created once, when the save lists id 1 among the friends. Later calls
  // only place it again.
  if (!friendCtr && std::ranges::count(StaffSaveData::RoleFriends(), kFriendId) > 0) {
    friendCtr = CreateRole<StaffFriendCtr>(kFriendTemplate, TempLayer);
  }
  RefreshFriendPos(/*isInit=*/true);
}

void StaffManager::RefreshFriendPos(bool isInit) {
  if (friendCtr) friendCtr->SetMovePlane(curStaffScene->rooms, curStaffScene->curLockRoomId, isInit);
}

void StaffManager::CreatePets(Vec3 position) {
  // One pet gets a body, the first in the list: with pets 3 and 5 it is 3. Once petCtr exists,
  // further calls only move it.
  if (const std::vector<int> pets = GameData::PetList(); !petCtr && !pets.empty()) {
    petCtr = CreateRole<StaffPetCtr>(kPetTemplate, TempLayer);
    if (petCtr) petCtr->Init(pets.front());
  }
  if (petCtr)
    RefreshPetPos(/*isInit=*/true, IsUnset(position) ? curStaffScene->PetBornTrans->Position() : position);
}

void StaffManager::RefreshPetPos(bool isInit, Vec3 position) {
  if (petCtr) petCtr->SetMovePlane(curStaffScene->rooms, curStaffScene->curLockRoomId, isInit, position);
}

void StaffManager::RefreshAI() {
  if (friendCtr) friendCtr->RefreshAI();
}

// The bodies can trade characters. If role 0 wears the skins of role 1, the friend's body is the
// one that looks like the main character. Without a friend, both getters return the player's body.
Ref<StaffRoleBase> StaffManager::GetMasterRole() const {
  if (friendCtr && !WearsOwnSkins(kMasterId)) return friendCtr.Get();
  return roleLogic.Get();
}

Ref<StaffRoleBase> StaffManager::GetFriendRole() const {
  if (friendCtr && WearsOwnSkins(kFriendId)) return friendCtr.Get();
  return roleLogic.Get();
}

void StaffManager::RefreshRoleSkin() {
  const int worn = EquipmentManager::Instance()->GetUsingSkinRoleID(kMasterId);
  // If the wardrobe began with role 0 and role 1 is worn now, the bodies must trade places. With
  // the same role before and after, new clothes on the same bodies are enough.
  if (friendCtr && changeSkinStage && worn != changeSkinStage->initSkinRoleID) return SwapBodies();
  DressRoles();
  RefreshBuyTipSoon();
}

void StaffManager::DressRoles() {
  roleLogic->RefreshRoleSkin();
  if (friendCtr) friendCtr->RefreshRoleSkin();
}

void StaffManager::RefreshBuyTipSoon() {
  Delay(this, kTipDelay, [this] { RefreshBuyTip(); });
}

// Called when the player has switched to the other character. The camera first moves over to that character.
// Then the two bodies trade places and clothes in a single frame, so that nothing seems to change.
void StaffManager::SwapBodies() {
  const HudHold hud = StaffView_MainUI::Instance()->HideMainUI();
  // The skin choice has already changed, so the two getters name the bodies as they will be after
  // the trade. Each wears the other character's look until then, which keeps the picture as it
  // was.
  GetMasterRole()->generator()->RefreshRoleTempSkin(kFriendId, ESex::女);
  GetFriendRole()->generator()->RefreshRoleTempSkin(kMasterId, ESex::男);
  // The friend's position is read next and used later by the trade, so he mustn't walk away in
  // between.
  friendCtr->StandStill();

  // Both poses are copied before either body moves. The player is placed first, and reading his
  // position after that would give the friend's.
  const Vec3 playerAt = roleLogic->Object()->Position(), friendAt = friendCtr->Object()->Position();
  const Quat playerTurn = roleLogic->Object()->Rotation(), friendTurn = friendCtr->Object()->Rotation();
  // Keeps the camera's aim at its usual height: with a follow point 1.5 above the feet, a friend
  // at (4, 0, 2) is viewed at (4, 1.5, 2).
  const Vec3 lift = kUp * roleLogic->vcam_move->follow->LocalPosition().y;

  // Capturing `this` is safe, because the cameras drop their callbacks when the scene ends.
  const auto trade = [=, this] {
    Place(roleLogic, friendAt, friendTurn);
    Place(friendCtr, playerAt, playerTurn);
    // Must come with the move in the same frame: it replaces the temporary looks from above with
    // the chosen ones.
    DressRoles();
    Cameras::UnActiveStaffGuideVcam([this, hud] {
      hud.Release();
      RefreshBuyTipSoon();
    });
  };
  const auto travel = [=] {
    Cameras::ActiveStaffGuideLookAtObject(friendAt + lift, trade, /*canNotOperate=*/true);
  };
  // The camera first cuts to the point it follows on the player, so that the journey to the friend
  // starts there. The journey waits one frame for the cut.
  Cameras::ActiveStaffGuideLookAtObject(
      playerAt + lift, {.style = engine::BlendStyle::Cut, .seconds = kCutSeconds},
      [=, this] { BehaviourExtensions::DelayFrameCount(this, 1, travel); }, /*canNotOperate=*/true);
}

// Buy tips

void StaffManager::RefreshBuyTip() {
  if (curStaffScene) curStaffScene->RefreshBuyTip();
}

void StaffManager::ShowHideAllBuyTip(bool show) {
  // Compares the plain flag, not IsShowBuyTip, so a switch made during a hold is remembered and
  // takes effect when the hold ends.
  if (!curStaffScene || show == isShowBuyTip) return;
  isShowBuyTip = show;
  RefreshBuyTip();
}

std::shared_ptr<void> StaffManager::HoldBuyTips() {
  const auto hold = std::make_shared<char>();
  // Set before the refresh, because the rooms ask IsShowBuyTip, which has to be false by then.
  tipHold_ = hold;
  RefreshBuyTip();
  return hold;
}

void StaffManager::ForceShowAllBuyTip() {
  if (!curStaffScene || isShowBuyTipByPop) return;
  isShowBuyTipByPop = true;
  RefreshBuyTip();
}

void StaffManager::ForceHideAllBuyTip() {
  if (!curStaffScene || !isShowBuyTipByPop) return;
  // Cleared before the scene hides the tips, so that rooms asking IsShowBuyTipByPop meanwhile get
  // the new answer.
  isShowBuyTipByPop = false;
  curStaffScene->ForceHideAllBuyTip();
}
