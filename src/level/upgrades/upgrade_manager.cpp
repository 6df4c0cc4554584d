/*
 * Puts a trigger area beside the garden's door and opens or closes a window as the player walks in
 * and out. InitHouseTools builds the area and keeps it and its sign in addToolsTriggerObj and
 * tips, which the trigger callbacks and IsVisible read later. Outside the video build the
 * callbacks go through gameUI, so Init has to run before them there.
 */
#include "level/upgrades/upgrade_manager.h"

#include "engine/graphics/camera.h"
#include "engine/host/screen.h"
#include "engine/physics/collider.h"
#include "framework/tessel/ui.h"
#include "level/play_manager.h"
#include "level/plot/forecourt.h"
#include "level/plot/garden_names.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/src_base_role_control.h"
#include "level/upgrades/view_upgrade_ui.h"
#include "level/video/test_video_manager.h"
#include "level/views/view_game_ui.h"
#include "state/game_config.h"
#include "state/save/game_data.h"

namespace {

constexpr char kTrigger[] = "UpgradeTrigger";
constexpr Vec3 kBesideTheDoor{2, 0.01f, -0.5f};  // from the door to the area's nearest corner

bool IsVideoBuild() { return GameConfig::instance->buildType == EBuildType::Video; }

}  // namespace

void UpgradeManager::Init() {
  isInited = true;
  gameUI = UI::getView<View_GameUI>();
  upgradeUI = gameUI->Upgrades->Need<View_UpgradeUI>();
  upgradeUI->UpdateMinPrice();
}

void UpgradeManager::InitHouseTools() {
  // A second call changes nothing, so the area is set up once and keeps its place.
  if (addToolsTriggerObj) return;
  // A reference, so an area created below is also stored in gardenLogic.
  Ref<SceneObject>& ofGarden = PlayManager::instance->gardenLogic->currUpgradeAreaTs;
  if (!ofGarden) ofGarden = forecourt::CreateArea("升级触发区域", garden::kAreaTrigger)->Parent();
  ofGarden->SetActive(true);
  addToolsTriggerObj = ofGarden->NeedChild(garden::kAreaTrigger);
  addToolsTriggerObj->name = kTrigger;

  SceneObject* sign = addToolsTriggerObj->NeedChild("Canvas/升级");
  sign->SetActive(true);
  tips = sign->NeedChild("提示");
  const Vec3 size = forecourt::SizeOf(addToolsTriggerObj);
  // The position is the area's centre, hence half its size. An area of 4 by 2 is centred 2 + 2 = 4
  // along x and -0.5 - 1 = -1.5 along z from the door.
  addToolsTriggerObj->SetPosition(forecourt::Door() + kBesideTheDoor + Vec3(size.x, 0, -size.z) / 2.f);
  forecourt::MakeRoom(addToolsTriggerObj->Position(), size);
}

bool UpgradeManager::IsVisible() const {
  const engine::Camera* camera = engine::Camera::Main();
  if (!tips || !camera) return true;
  const Vec3 seen = camera->WorldToScreen(tips->Position());
  const Vec2 screen = engine::Screen::Size();
  // A point behind the camera can also project into the screen's rectangle, so its depth has to
  // lie between the clip planes too.
  return seen.x > 0 && seen.x < screen.x && seen.y > 0 && seen.y < screen.y && seen.z >= camera->nearClip &&
         seen.z <= camera->farClip;
}

bool UpgradeManager::IsPlayerAtArea(const Collider* other, const Src_BaseRoleControl* role) const {
  return other->Object() == addToolsTriggerObj.Get() && role->IsLevelPlayer();
}

void UpgradeManager::SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) {
  if (!IsPlayerAtArea(other, role)) return;
  if (IsVideoBuild()) return TestVideoManager::Instance()->ShowUI();
  gameUI->ShowUpgrades();
  GameData::SetUpgradeGuide();
}

void UpgradeManager::SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) {
  if (!IsPlayerAtArea(other, role)) return;
  if (IsVideoBuild()) {
    TestVideoManager::Instance()->HideUI();
  } else {
    gameUI->HideUpgrades();
  }
}
