#include "level/stage/work_props.h"

#include "engine/graphics/ground.h"
#include "engine/graphics/live_list.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/plot/garden_names.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/src_base_role_control.h"
#include "level/skills/skill_box.h"
#include "level/work/place_furniture/furniture_hint.h"

namespace {

constexpr std::string_view kToolPrefix = "人物操作工具_";

// A node at the origin only holds others together.
void AddThings(SceneObject* node, std::vector<SceneObject*>& things) {
  if (!node->IsActive()) return;
  if (node->Position() != kZero) return things.push_back(node);
  for (SceneObject* child : node->Children()) AddThings(child, things);
}

void AddTools(const SceneObject* node, std::vector<SceneObject*>& tools) {
  for (SceneObject* child : node->Children()) {
    if (!child->IsActiveSelf()) continue;
    if (child->name.starts_with(kToolPrefix)) {
      tools.push_back(child);
    } else {
      AddTools(child, tools);
    }
  }
}

}  // namespace

std::vector<SceneObject*> WorkProps() {
  std::vector<SceneObject*> things;
  const SceneObject* points = PlayManager::instance->gardenLogic->currPosConfigTs;
  for (const char* group : {garden::kTriggerAreas, garden::kSpecialCans}) {
    SceneObject* areas = points ? points->FindChild(group) : nullptr;
    for (int i = 0; areas && i < areas->ChildCount(); ++i) AddThings(areas->NeedChild(i), things);
  }
  for (SceneObject* thing : LayerManager::Instance()->StepTempLayer->Children()) AddThings(thing, things);
  for (SceneObject* thing : LayerManager::Instance()->SceneLayer->Children()) {
    if (thing->Get<PropCom_SkillItemBox>()) things.push_back(thing);
  }
  for (const engine::GroundMark* mark : engine::LiveList<engine::GroundMark>::All()) {
    const auto holdsMark = [&](const SceneObject* thing) { return mark->Object()->IsWithin(thing); };
    if (!mark->GetInParents<FurnitureHint>() && std::ranges::none_of(things, holdsMark))
      things.push_back(mark->Object());
  }
  return things;
}

std::vector<SceneObject*> HeldTools(const Src_BaseRoleControl& role) {
  std::vector<SceneObject*> tools;
  AddTools(role.Object(), tools);
  return tools;
}
