/*
 * Finds the things that belong to the work and takes them out of view, for a while or for good.
 * WorkProps and HeldTools only collect; Dismiss shrinks a thing and then deactivates it, while
 * HiddenProps remembers what it hid and can bring it back. Hide switches off single components and
 * leaves the object active, so WorkProps goes on finding it, but HideTools deactivates whole
 * objects. Props and tools are kept in separate lists because the greeting brings the tools back
 * later.
 */
#include "level/stage/work_props.h"

#include "engine/graphics/ground.h"
#include "engine/graphics/renderer.h"
#include "engine/particles/particle_emitter.h"
#include "engine/physics/collider.h"
#include "engine/routines/tween.h"
#include "engine/scene/active_list.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/plot/garden_names.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/ground_tool.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_base_role_control.h"
#include "level/skills/skill_box.h"
#include "level/work/place_furniture/furniture_hint.h"

using engine::Ease;
using engine::Tween;

namespace {

constexpr std::string_view kToolPrefix = "人物操作工具_";
constexpr float kShrinkSeconds = 0.25f, kShrunk = 0.02f;
constexpr float kPopSeconds = 0.25f, kPopFrom = 0.3f;

// Adds `node` to `things`. A node at the origin only groups others, so its children are added instead.
void AddThings(SceneObject* node, std::vector<SceneObject*>& things) {
  if (!node->IsActive()) return;
  if (node->Position() != kZero) return things.push_back(node);
  for (SceneObject* child : node->Children()) AddThings(child, things);
}

void AddTools(const SceneObject* node, std::vector<SceneObject*>& tools) {
  for (SceneObject* child : node->Children()) {
    if (!child->IsActiveSelf()) continue;
    // A tool's own children aren't searched, since they vanish and return together with it.
    if (child->name.starts_with(kToolPrefix)) {
      tools.push_back(child);
    } else {
      AddTools(child, tools);
    }
  }
}

// `scale` is the final size. The thing jumps to 30% of it, then grows a little beyond it and
// settles.
void PopUp(SceneObject* thing, Vec3 scale) {
  thing->SetLocalScale(scale * kPopFrom);
  Tween::Scale(thing, scale, kPopSeconds).SetEase(Ease::OutBack);
}

}  // namespace

std::vector<SceneObject*> WorkProps() {
  std::vector<SceneObject*> things;
  const SceneObject* points = PlayManager::instance->gardenLogic->currPosConfigTs;
  for (const char* group : {garden::kTriggerAreas, garden::kSpecialCans}) {
    // Without `points`, both groups are skipped and the search goes on with the layers.
    SceneObject* areas = points ? points->FindChild(group) : nullptr;
    for (int i = 0; areas && i < areas->ChildCount(); ++i) AddThings(areas->NeedChild(i), things);
  }
  for (SceneObject* thing : LayerManager::Instance()->StepTempLayer->Children()) AddThings(thing, things);
  for (SceneObject* thing : LayerManager::Instance()->SceneLayer->Children()) {
    if (thing->Get<PropCom_SkillItemBox>()) things.push_back(thing);
  }
  const SceneObject* flowers = LayerManager::Instance()->SceneLayer->FindChild(garden::kFlowerBeds);
  if (SceneObject* sign = flowers ? flowers->FindContaining(garden::kFlowerSign) : nullptr)
    things.push_back(sign);
  for (const GroundTool* tool : LayerManager::Instance()->RopeLayer->GetAllInChildren<GroundTool>())
    things.push_back(tool->Object());
  for (const engine::GroundMark* mark : engine::ActiveList<engine::GroundMark>::All()) {
    // A mark below a listed thing is already hidden with that thing. Listed by itself as well, it
    // would also get a pop-up of its own inside the growing parent.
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

void Dismiss(SceneObject* thing, float delay) {
  if (!thing->IsActive()) return;
  // Shrinks to 2% of the present size and only then deactivates the thing, which keeps that tiny
  // scale. Until the delay is over, it stands there unchanged.
  Tween::Scale(thing, thing->LocalScale() * kShrunk, kShrinkSeconds)
      .SetDelay(delay)
      .SetEase(Ease::InBack)
      .OnComplete([thing] { thing->SetActive(false); });
}

void HiddenProps::Hide(SceneObject* thing) {
  const auto isThis = [&](const Hidden& hidden) { return hidden.thing.Get() == thing; };
  // The greeting calls this in every frame with the same things. A second entry would have no
  // parts, as they are disabled by then, but would make the thing pop up twice.
  if (!thing->IsActive() || std::ranges::any_of(hidden_, isThis)) return;
  Hidden hidden{.thing = thing, .scale = thing->LocalScale()};
  for (engine::Renderer* part : thing->GetAllInChildren<engine::Renderer>()) hidden.parts.push_back(part);
  for (engine::GroundMark* part : thing->GetAllInChildren<engine::GroundMark>()) hidden.parts.push_back(part);
  for (engine::ParticleEmitter* part : thing->GetAllInChildren<engine::ParticleEmitter>())
    hidden.parts.push_back(part);
  for (Collider* part : thing->GetAllInChildren<Collider>()) hidden.parts.push_back(part);
  // Parts that were disabled beforehand are dropped from the list, or BringBack would switch on
  // something that wasn't visible before.
  std::erase_if(hidden.parts, [](const Ref<Component>& part) { return !part->IsEnabled(); });
  for (Component* part : hidden.parts) part->SetEnabled(false);
  hidden_.push_back(std::move(hidden));
}

void HiddenProps::HideTools(const Src_BaseRoleControl& role) {
  std::vector<SceneObject*> tools = HeldTools(role);
  SceneObject* reach = role.roleToolsField->RecycleTrashChecker;  // the vacuum cleaner's pick-up trigger
  if (reach && reach->IsActiveSelf()) tools.push_back(reach);
  for (SceneObject* tool : tools) {
    // HeldTools passes over inactive objects, so a second call for the same role doesn't list a
    // tool again.
    tool->SetActive(false);
    tools_.emplace_back(tool);
  }
}

void HiddenProps::BringBack() {
  // The list is emptied first, so another call does nothing, and Hide can take the same things
  // anew. Parts or things that are gone by now are skipped.
  for (const Hidden& hidden : std::exchange(hidden_, {})) {
    for (Component* part : hidden.parts) {
      if (part) part->SetEnabled(true);
    }
    if (hidden.thing) PopUp(hidden.thing, hidden.scale);
  }
}

void HiddenProps::BringBackTools() {
  for (const Ref<SceneObject>& tool : std::exchange(tools_, {})) {
    if (!tool) continue;
    tool->SetActive(true);
    // Hiding didn't touch the tool's scale, so its present one is the size to grow to.
    PopUp(tool, tool->LocalScale());
  }
}
