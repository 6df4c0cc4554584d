/*
 * Lets the player water while he stands on soil. The first Init that finds the rooms sets up the
 * soil's triggers and listens to the collider events of an object below the player. Those events
 * mark the soil's parent in _dic_ts, and CheckCanWater derives from all marks whether the can, the
 * drops and OpenData::canWater are on. CheckSound reads canWater in each frame, together with the
 * stick, to decide whether the sound plays.
 */
#include "staff/activities/water_plant_behaviour.h"

#include "characters/staff_touch_joystick.h"
#include "engine/assets/describe.h"
#include "engine/particles/particle_emitter.h"
#include "engine/physics/collider.h"
#include "framework/const_strings.h"
#include "framework/debouncer.h"
#include "framework/tessel/src_on_obj_collider_event.h"
#include "staff/activities/side_activities.h"
#include "staff/house/staff_furniture_node.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_room.h"
#include "staff/house/staff_scene.h"
#include "staff/people/staff_role_logic.h"
#include "state/instance_manager.h"
#include "state/looping_sound.h"
#include "state/tables/new_config.h"

namespace {

using OpenData = MetaHandler::WaterPlant::OpenData;

constexpr std::string_view kSoilWord = "菜园_土";
// Emission per unit of distance: a walk of 2 units gives 64 drops, and standing still gives none.
constexpr float kDropsPerUnit = 32;

bool IsNamed(const SceneObject* object, std::string_view word) {
  return object->name.find(word) != std::string::npos;
}

}  // namespace

void WaterPlantBehaviour::Describe(Type<WaterPlantBehaviour>& type) {
  type.LaunchIn(ConstSceneName::Staff_MainScene);
}
DESCRIBED(WaterPlantBehaviour);

void WaterPlantBehaviour::Init() {
  if (!isFirst) {
    // With no marks left, CheckCanWater hides the can and stops the drops until the player enters
    // soil again.
    _dic_ts.clear();
    return CheckCanWater();
  }
  const Ref<StaffManager> hub = StaffManager::Instance();
  const SceneObject* rooms = hub->curStaffScene->Object()->FindInChildren("house4_rooms_small");
  // Leaves isFirst true, so the next call tries the setup again.
  if (!rooms) return;

  // From here on the setup must not run twice, or the handlers would be added again and a second
  // CheckSound would start.
  isFirst = false;
  const SceneObject* player = hub->roleLogic->Object();
  _waterBowl = player->NeedInChildren("人物操作工具_水壶");
  _psObj = player->NeedInChildren("浇水粒子");
  _ps_waterEffect = _psObj->Need<engine::ParticleEmitter>();
  CreateSoilTriggers(rooms->NeedChild("house4_菜园"), "菜园_菜园", "NotAutoBox");
  CreateSoilTriggers(rooms->NeedChild("house4_果园"), "果园_树", kSoilWord);

  auto* relay = player->NeedChild("人物房间检测触发器")->Add<SrcOnObj_ColliderEvent>();
  relay->triggerEnterHandlers += {this, &WaterPlantBehaviour::OnSoilEntered};
  relay->triggerExitHandlers += {this, &WaterPlantBehaviour::OnSoilLeft};
  StartRoutine(CheckSound());
}

// Gives the soil a trigger. Soil that already has a box keeps it, because that box also covers the ground
// beside the plants, where the player can stand.
void WaterPlantBehaviour::CreateSoilTriggers(SceneObject* room, std::string_view groupWord,
                                             std::string_view soilWord) {
  for (const Ref<StaffFurnitureNode> group : room->Need<StaffRoom>()->StaffFurnitureNodes()) {
    if (!IsNamed(group->Object(), groupWord)) continue;
    for (const Ref<SceneObject> variant : group->StaffFurniture()) {
      // Tests for a part of the name, so "lv01" would be skipped as well as "lv0".
      if (IsNamed(variant, "lv0")) continue;
      // Holds a Ref and tests it, because a variant may be disabled after this component is gone.
      variant->Add<ScrWaterCheckObj>()->SetDisableAction([self = Ref(this)](SceneObject* hidden) {
        if (self) self->RemovePlantBlock(hidden);
      });
      // MarkSoil accepts only objects named with kSoilWord and stores the mark under their parent.
      // The soil must therefore carry that word, whichever word finds it here, and lie directly
      // below the variant, or RemovePlantBlock would clear a different key.
      if (SceneObject* soil = variant->FindContaining(soilWord)) {
        soil->GetOrAdd<engine::BoxCollider>()->SetTrigger(true);
      } else {
        Error(variant->Path(), ": nothing below it is named with \"", soilWord, "\"");
      }
    }
  }
}

// Changes only the mark. The can and the drops follow at the next CheckCanWater.
void WaterPlantBehaviour::RemovePlantBlock(SceneObject* variant) { _dic_ts[variant] = false; }

void WaterPlantBehaviour::MarkSoil(const Collider* other, bool standsOnIt) {
  if (!other || !IsNamed(other->Object(), kSoilWord)) return;
  _dic_ts[other->Object()->Parent()] = standsOnIt;
  CheckCanWater();
}

void WaterPlantBehaviour::CheckCanWater() {
  // One mark for each variant lets neighbouring beds overlap. If the player enters B before he
  // leaves A, the marks go from A and B true to only B true, and watering continues. A single flag
  // would be cleared on leaving A.
  const bool canWater = std::ranges::any_of(_dic_ts, [](const auto& mark) { return mark.second; });
  OpenData::canWater = canWater;
  _waterBowl->SetActive(canWater);
  // Only ever switched on here. A rate of 0 stops new drops, while hiding the object would also
  // cut off those in the air.
  if (canWater) _psObj->SetActive(true);
  _ps_waterEffect->rateOverDistance = canWater ? kDropsPerUnit : 0;
}

Routine WaterPlantBehaviour::CheckSound() {
  co_await LoadedIntoCache(LoopingSound::kTemplate);
  _loopingAudioPlayer = InstanceManager::CreateObj(LoopingSound::kTemplate, Object())->Need<LoopingSound>();
  _loopingAudioPlayer->InitClip(NewConfig::data_GamePlayAudios().meta_浇水声);
  // Lives outside the loop, so it keeps its state from frame to frame.
  Debouncer pours;
  while (true) {
    const bool isSteered = StaffTouchJoystick::CurrentRatio() > 0;
    _loopingAudioPlayer->Play(pours.UpdateFromStick(isSteered, *OpenData::canWater));
    co_await NextFrame();
  }
}

ScrWaterCheckObj* ScrWaterCheckObj::SetDisableAction(std::function<void(SceneObject*)> action) {
  action_ = std::move(action);
  return this;
}

void ScrWaterCheckObj::OnDisable() {
  // Calling an empty std::function would throw, and action_ is empty until SetDisableAction has
  // run.
  if (action_) action_(Object());
}
