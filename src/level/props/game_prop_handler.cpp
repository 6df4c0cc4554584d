#include "level/props/game_prop_handler.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "framework/tessel/res.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/src_player_control.h"
#include "level/skills/skill_box.h"
#include "state/save/game_data.h"

namespace {

constexpr char kBoxPath[] = "Assets/Arts/Prefabs/后花园割草/Prop_Box.prefab";
constexpr Vec3 kBesideTheOwner{1.5f, 0, 0};

Vec3 TodaysPlace() {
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
    if (self) self->StartRoutine(self->PlaceBox());
  });
}

Routine GamePropHandler::PlaceBox() {
  co_await NextFrame();
  const Ref<SceneObject> box = Res::createObj(kBoxPath, LayerManager::Instance()->SceneLayer);
  box->SetPosition(TodaysPlace());
  box->Add<PropCom_SkillItemBox>();
  PlayManager::instance->player->Object()->Add<PropCom_PlayerTriggerSkillBox>();
}
