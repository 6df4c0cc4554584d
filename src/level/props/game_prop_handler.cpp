/*
 * Puts one skill box into a level and reads the settings for such boxes. CreateSkillBuffBox loads
 * the prefab and then starts PlaceBox, which tests one random spot per frame until one is free of
 * obstacles. Only then does it create the box and give the player the component that reacts to it.
 * If no spot turns up, the level has neither.
 */
#include "level/props/game_prop_handler.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "engine/physics/physics.h"
#include "framework/tessel/res.h"
#include "level/layer_manager.h"
#include "level/main_game_scene.h"
#include "level/play_manager.h"
#include "level/plot/house_generactor.h"
#include "level/plot/level_config.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/src_player_control.h"
#include "level/skills/skill_box.h"
#include "state/save/game_data.h"

namespace {

constexpr char kBoxPath[] = "Assets/Arts/Prefabs/后花园割草/Prop_Box.prefab";
// With one try per frame, the search gives up after about 17 seconds at 60 frames a second.
constexpr int kTries = 999;
constexpr float kTestHeight = 0.5f;
constexpr Vec3 kBesideTheOwner{1.5f, 0, 0};

// Recognises the ground by parts of its object names. Ground with another name would count as an
// obstacle and could make each spot look occupied.
bool IsGround(const std::string& name) {
  return name.find("地面") != name.npos || name.find("NavMesh-Plane-gamescene") != name.npos;
}

// Tries one random spot in the middle half of the plot.
bool TryRandomSpot(Vec3 boxSize, std::vector<Collider*>& found) {
  // Reach to either side of the origin: a ground 40 wide gives x from -10 to 10.
  const Vec3 reach = MainGameScene::instance->houseGeneractor->levelConfig->groundSize / 4.0f;
  const Vec3 spot{Random::Range(-reach.x, reach.x), kTestHeight, Random::Range(-reach.z, reach.z)};
  engine::Physics::OverlapBox(spot, boxSize / 2.0f, kNoRotation, found);
  std::erase_if(found, [](const Collider* collider) { return IsGround(collider->Object()->name); });
  for (const Collider* collider : found) Log("collider.name:", collider->Object()->name);
  return found.empty();
}

Vec3 TodaysPlace() {
  // Days count from 1. With three places, day 3 takes places[2], while day 4 gives index 3 and
  // falls through to the owner's side.
  const std::vector<Vec3>& places = OpenParams_SkillBuff::Cached()->list_levelSkillItemBoxPos;
  const int index = GameData::CurrLevel() - 1;
  if (index >= 0 && index < std::ssize(places)) return places[index];
  return PlayManager::instance->gardenLogic->houseMasterBornPos + kBesideTheOwner;
}

}  // namespace

std::shared_ptr<OpenParams_SkillBuff> OpenParams_SkillBuff::Cached() {
  return Res::Need<OpenParams_SkillBuff>("Assets/Game/OpenParams/OpenParams_SkillBuff.asset");
}

void OpenParams_SkillBuff::Describe(Type<OpenParams_SkillBuff>& type) {
  type.Fields<&OpenParams_SkillBuff::firstAppearLevel, &OpenParams_SkillBuff::firstAppearPercent,
              &OpenParams_SkillBuff::SecondAppearPercent, &OpenParams_SkillBuff::list_levelSkillItemBoxPos>();
}
DESCRIBED(OpenParams_SkillBuff);

std::shared_ptr<OpenParams_GameProp> OpenParams_GameProp::Cached() {
  return Res::getRes<OpenParams_GameProp>("Assets/Game/OpenParams/OpenParams_GameProp.asset");
}

void OpenParams_GameProp::Describe(Type<OpenParams_GameProp>& type) {
  type.Fields<&OpenParams_GameProp::roleTriggerSkillBoxRadius_move,
              &OpenParams_GameProp::roleTriggerSkillBoxRadius_work>();
}
DESCRIBED(OpenParams_GameProp);

void GamePropHandler::Describe(Type<GamePropHandler>& type) { type.LaunchIn("GameScene"); }
DESCRIBED(GamePropHandler);

void GamePropHandler::CreateSkillBuffBox() {
  Res::loadAddressableRes(kBoxPath, [self = Ref(this)] {
    // The handler may be gone by the time the prefab has loaded.
    if (self) self->StartRoutine(self->PlaceBox());
  });
}

// The search only decides whether the plot gets a box at all. The box then appears at TodaysPlace().
Routine GamePropHandler::PlaceBox() {
  const std::shared_ptr<Template> model = Res::Need<Template>(kBoxPath);
  // Measured on the prefab, since no box exists yet.
  const Vec3 size = model->Root()->NeedInChildren<engine::MeshRenderer>()->WorldBounds().Size();
  std::vector<Collider*> found;  // reused, because on a full plot the search takes many seconds
  for (int tries = 0; tries < kTries; ++tries) {
    // Waiting before each try spreads the overlap tests over the frames instead of stalling one.
    co_await NextFrame();
    if (!TryRandomSpot(size, found)) continue;
    const Ref<SceneObject> box = Res::createObj(kBoxPath, LayerManager::Instance()->SceneLayer);
    box->SetPosition(TodaysPlace());
    box->Add<PropCom_SkillItemBox>();
    PlayManager::instance->player->Object()->Add<PropCom_PlayerTriggerSkillBox>();
    co_return;
  }
  Log("没有可放置箱子的空位");
}
