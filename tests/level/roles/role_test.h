/*
 * Puts a player into a small level and gives tests the means to steer and observe him. Begin loads
 * the default resources, builds the ground, the stick and the managers, and fills the references
 * below, so it has to run before the other helpers are used. Held keys then move the player while
 * frames run, and ListeningStep, installed as the current step, writes what the roles report into
 * heard. AddFriend gives companions the same speeds as the player through Prepare.
 */
#pragma once

#include "engine/assets/template.h"
#include "engine/audio/mixer.h"
#include "engine/cameras/camera_blender.h"
#include "framework/framework_test.h"
#include "level/game_manager.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/role_tools_logic.h"
#include "level/roles/src_player_control.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/work/base_step_class.h"
#include "level/work/crash_tile_fragment.h"
#include "state/scene_common.h"
#include "support/physics_props.h"

// Does no work, and records what the roles report to it.
struct ListeningStep : BaseStepClass {
  void SelfUpdate() override {}
  void UpgradeTools() override { heard.push_back("tools"); }
  void SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl*) override { Note("enter ", other->Object()); }
  void SelfOnTriggerExit(Collider* other, Src_BaseRoleControl*) override { Note("exit ", other->Object()); }
  void CollectFragment(CrashTileFragment* piece, Src_BaseRoleControl*) override {
    // A fragment that isn't ready leaves no trace here: it is neither noted nor hidden.
    if (piece->isReadyRecycling) Take("fragment ", piece->Object());
  }
  void CollectSceneObject(SceneObject* object, Src_BaseRoleControl*) override { Take("object ", object); }
  void CleanTile(SceneObject* tile, Src_BaseRoleControl*) override { Take("tile ", tile); }

  void Note(std::string_view what, const SceneObject* object) { heard.push_back(Concat(what, object->name)); }
  // Notes the object and also hides it, as if it had been collected; triggers only go through Note
  // and stay as they are.
  void Take(std::string_view what, SceneObject* object) {
    Note(what, object);
    object->SetActive(false);
  }

  std::vector<std::string> heard;
};

// The shipped player on bare ground, moved by the real controller and the real stick.
class RoleTest : public FrameworkTest {
 protected:
  static constexpr Vec3 kSpawn{1, 0, 2};
  static constexpr float kWalk = 3.6f, kWork = 2.4f, kTurn = 720;

  void Begin(EnumGameStepType kind = EnumGameStepType::割草_草坪) {
    SceneCommon::Init();
    bool loaded = false;
    Res::loadAddressableRes("default", [&loaded] { loaded = true; });
    // Loading ends in a callback, so frames have to run until the flag is set. The flag is
    // captured by reference and must outlive the wait.
    ASSERT_TRUE(RunUntil([&loaded] { return loaded; }, kMaxLoadSeconds));
    mainCamera->Add<engine::CameraBlender>();
    props::Lawn()->Build();
    Spawn(
        R"({"canvas": "screen", "view": true, "nodes": [{"name": "stick", "like": "Assets/Game/UI/Joystick.prefab"}]})");

    SceneObject* root = SceneObject::Create("level");
    root->Add<LayerManager>()->StepTempLayer = root;
    PlayManager& level = *root->Add<PlayManager>();
    level.currentStepType = kind;
    level.gardenLogic = root->Add<Src_GardenLogic>();
    // He is born one unit above the ground; the time run at the end of Begin lets him settle
    // before a test measures anything.
    level.gardenLogic->playerBornPos = kSpawn + kUp;
    level.playerObj = Make("Assets/Game/Role/人物_1.prefab");
    level.player = player = level.playerObj->GetInChildren<Src_PlayerControl>();
    level.cameraNode = rig = level.playerObj->GetInChildren<Src_VirtualCameraNode>();
    // The roles get their speeds before the camera is set up and the game starts.
    Prepare(player);
    rig->Init(0);
    level.currentStepClass = step = root->Add<ListeningStep>();
    step->isDestroy = true;  // so that OnDestroy doesn't call dispose()
    tools = player->roleToolsField;
    driver = player->playerMoveAndAnimatorController;
    GameManager::SetGameStart(true);
    RunFor(0.2f);
  }

  static SceneObject* Make(std::string_view address) { return Copy(engine::LoadNow<Template>(address)); }

  static void Prepare(Src_PlayerControl* role) {
    role->Init();
    // The third value is the clip's speed, a third of the movement speed: 1.2 for walking and 0.8
    // for work.
    role->playerMoveAndAnimatorController->InitBaseSpeed(kWalk, kTurn, kWalk / 3);
    role->playerMoveAndAnimatorController->InitWorkSpeed(kWork, kTurn, kWork / 3);
  }

  // Outside the formation the companion stays where its template puts it; otherwise it takes the
  // next free place behind the player.
  Src_PlayerControl* AddFriend(bool inFormation = true) {
    auto* companion = Make("Assets/Game/Role/人物朋友_1.prefab")->Get<Src_PlayerControl>();
    Prepare(companion);
    player->AddEmployee(companion, 1, inFormation, ERelationship::Friend);
    return companion;
  }

  // Height is dropped, so distances measured with this cover the ground only.
  Vec3 Place() const { return Flat(player->Object()->Position()); }

  // Holds the key and returns how far the player walks.
  float Walk(std::string_view key, float seconds) {
    const Vec3 from = Place();
    HoldKey(key);
    RunFor(seconds);
    ReleaseKey(key);
    // Two more frames let the release take effect, and what he still moves in them is part of the
    // result.
    Frames(2);
    return Distance(from, Place());
  }

  // Counts voices, not names: the same sound playing twice gives 2.
  static int Sounding(std::string_view name) {
    return std::ranges::count(engine::Mixer::Audible(), name, &engine::AudibleSound::name);
  }

  Ref<Src_PlayerControl> player;
  Ref<RoleToolsData> tools;
  Ref<IKAnimatorController> driver;
  Ref<Src_VirtualCameraNode> rig;
  Ref<ListeningStep> step;
};
