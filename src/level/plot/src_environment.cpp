/*
 * Swaps the materials of renderers, walls and single objects for transMat and puts the saved ones
 * back. Src_TransparentDoor and Src_TransparentObj register their renderers in OnStart, which
 * saves each material as it is at that moment, so this must come before the first swap. Afterwards
 * the player's z position relative to the gate or child decides which of the two states is
 * requested. TranslucentObject works apart from this: it keeps its own material list and waits for
 * calls to its two setters.
 */
#include "level/plot/src_environment.h"

#include "engine/assets/describe.h"
#include "engine/graphics/renderer.h"
#include "engine/physics/collider.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"

using engine::Renderer;

namespace {

// Accepts null, because a saved wall may have been destroyed since it was added. The one material
// goes to every renderer below the object.
void Dress(const SceneObject* object, const std::shared_ptr<engine::Material>& material) {
  if (!object) return;
  for (Renderer* renderer : object->GetAllInChildren<Renderer>()) renderer->SetMaterial(material);
}

}  // namespace

void Src_Environment::Describe(Type<Src_Environment>& type) { type.Fields<&Src_Environment::transMat>(); }
DESCRIBED(Src_Environment);

// A reference to a destroyed object tests as empty, and that marks an entry for removal. A house
// stays in the map even if it loses its last wall.
void Src_Environment::Once() {
  const auto isGone = [](const auto& saved) { return !saved.what; };
  std::erase_if(renderers_, isGone);
  for (auto& [index, house] : houses_) std::erase_if(house.walls, isGone);
}

void Src_Environment::Clear() { renderers_.clear(); }

// Register a renderer while it shows its normal material: whatever it wears now is what Opaque
// will give back.
void Src_Environment::AddToTransparentList(const Renderers& meshRenderers) {
  for (Renderer* renderer : meshRenderers) renderers_.push_back({renderer, renderer->SharedMaterial()});
}

// Drops the entry without touching the material, so a renderer that is see-through at this moment
// stays so. Renderers that were never registered are skipped.
void Src_Environment::RemoveFromTransparetList(const Renderers& meshRenderers) {
  for (const Renderer* renderer : meshRenderers) {
    if (const auto found = Find(renderer); found != renderers_.end()) renderers_.erase(found);
  }
}

auto Src_Environment::Find(const Renderer* renderer) -> SavedRenderers::iterator {
  return std::ranges::find_if(renderers_, [&](const auto& saved) { return saved.what == renderer; });
}

// Saves one material per wall, that of the first renderer found, and Opaque later gives it to all
// renderers of the wall. The first call for an index creates its house.
void Src_Environment::AddIntersectWalls(int houseIndex, const std::vector<SceneObject*>& walls) {
  House& house = houses_[houseIndex];
  for (SceneObject* wall : walls) {
    if (const Renderer* first = wall->GetInChildren<Renderer>())
      house.walls.push_back({wall, first->SharedMaterial()});
  }
}

void Src_Environment::Transparency() { ShowAll(true); }
void Src_Environment::Opaque() { ShowAll(false); }
void Src_Environment::Transparency(int houseIndex) { ShowHouse(houseIndex, true); }
void Src_Environment::Opaque(int houseIndex) { ShowHouse(houseIndex, false); }
void Src_Environment::Transparency(const SceneObject* object) { Dress(object, transMat); }

void Src_Environment::Opaque(const SceneObject* object) {
  for (Renderer* renderer : object->GetAllInChildren<Renderer>()) {
    if (const auto found = Find(renderer); found != renderers_.end()) renderer->SetMaterial(found->own);
  }
}

void Src_Environment::ShowAll(bool seeThrough) {
  // Repeated requests cost nothing. Swaps of a single object don't change this flag.
  if (seeThrough == isTransparency) return;
  isTransparency = seeThrough;
  for (const auto& [renderer, own] : renderers_) {
    if (renderer) renderer->SetMaterial(seeThrough ? transMat : own);
  }
}

void Src_Environment::ShowHouse(int houseIndex, bool seeThrough) {
  House* house = houses_.Find(houseIndex);
  // An index without walls is ignored. Each house has its own flag, independent of the one for
  // registered renderers.
  if (!house || house->isTransparency == seeThrough) return;
  house->isTransparency = seeThrough;
  for (const auto& [wall, own] : house->walls) Dress(wall, seeThrough ? transMat : own);
}

DESCRIBED(Src_TransparentDoor);

void Src_TransparentDoor::OnStart() {
  environment_ = PlayManager::instance->environment;
  player_ = PlayManager::instance->player;
  environment_->AddToTransparentList(Object()->GetAllInChildren<Renderer>());
}

void Src_TransparentDoor::OnTriggerExit(Collider* other) {
  if (!player_ || other->Object() != player_->Object()) return;
  // The side on which the player leaves decides, not the side of entry. With the gate at z 4,
  // leaving at 5 makes things see-through and leaving at 3.5 restores them, even if the player
  // only stepped in and turned back.
  if (player_->Object()->Position().z > Object()->Position().z) {
    environment_->Transparency();
  } else {
    environment_->Opaque();
  }
}

DESCRIBED(Src_TransparentObj);

void Src_TransparentObj::OnStart() {
  environment_ = PlayManager::instance->environment;
  player_ = PlayManager::instance->player->Object();
  environment_->AddToTransparentList(Object()->GetAllInChildren<Renderer>());
  // Takes the direct children once; those added later aren't followed.
  for (SceneObject* child : Object()->Children()) children_.push_back({child});
}

void Src_TransparentObj::OnLateFrame() {
  if (!player_) return;
  const float playerZ = player_->Position().z;
  for (auto& [child, isTransparent] : children_) {
    if (!child) continue;
    const float childZ = child->Position().z;
    // Both comparisons are strict and depend on the current state, so materials change only on a
    // crossing. For a child at z 2, moving from 1.9 to 2.1 turns it see-through, while standing at
    // exactly 2 changes nothing.
    if (isTransparent && playerZ < childZ) {
      isTransparent = false;
      environment_->Opaque(child);
    } else if (!isTransparent && playerZ > childZ) {
      isTransparent = true;
      environment_->Transparency(child);
    }
  }
}

void TranslucentObject::Describe(Type<TranslucentObject>& type) {
  type.Fields<&TranslucentObject::TranslucentMaterial>();
  type.Calls<&TranslucentObject::SetTranslucent, &TranslucentObject::SetOriginMaterial>();
}
DESCRIBED(TranslucentObject);

void TranslucentObject::OnWake() {
  renderer_ = Get<Renderer>();
  // Keeps the whole list, because SetTranslucent replaces it with a single material.
  originMaterialList_ = renderer_->SharedMaterials();
}

void TranslucentObject::SetTranslucent() {
  if (isHide_) return;
  isHide_ = true;
  renderer_->SetMaterials({TranslucentMaterial});
}

void TranslucentObject::SetOriginMaterial() {
  if (!isHide_) return;
  isHide_ = false;
  renderer_->SetMaterials(originMaterialList_);
}
