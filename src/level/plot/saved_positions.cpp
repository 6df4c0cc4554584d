/*
 * Converts between the garden's node tree and a flat list of named local positions. Saving spells
 * a node's path from the inside out, joined by kJoint; applying reads that path from its end,
 * walks down from the garden and moves the node it reaches. SaveKindOf is shared by both
 * directions: it decides which nodes are saved and which have to be created when positions are
 * applied.
 */
#include "level/plot/saved_positions.h"

#include "engine/assets/json.h"
#include "level/plot/garden_names.h"
#include "level/plot/pieces.h"
#include "state/tables/enums.h"

namespace construction {
namespace {

using Saved = std::vector<LevelConfig::SavePosData>;

// Follow splits paths at this word, so no node's own name may contain it.
constexpr std::string_view kJoint = "under";

// Whether a listed node is saved alone or with its direct children, and whether those children
// must be created because the garden doesn't have them.
enum class needSavePosType { currNode, currNodeAndChildNode, currNodeAndChildNode_NeedCodeCreate };
using enum needSavePosType;

std::optional<needSavePosType> SaveKindOf(const SceneObject* node) {
  static constexpr std::pair<std::string_view, needSavePosType> kNeedSavePosName[] = {
      {garden::kTriggerAreas, currNodeAndChildNode},
      {garden::kOwnerSpawn, currNode},
      {garden::kPlayerSpawn, currNode},
      {garden::kFlowerSpots, currNodeAndChildNode_NeedCodeCreate},
      {garden::kSleepySpots, currNode},
      {garden::kSpecialCans, currNodeAndChildNode},
      {garden::kDinosaurSpots, currNodeAndChildNode_NeedCodeCreate},
  };
  for (const auto& [name, kind] : kNeedSavePosName) {
    if (node->name == name) return kind;
  }
  return {};
}

// In a plot with rooms, a node for one kind of work only exists on the day of that work.
bool IsForOneKindOfWork(std::string_view name) {
  // The suffix is cut off first, so a set of points counts as belonging to the same work as its
  // container.
  constexpr std::string_view kSuffix = garden::kPointSetSuffix;
  if (name.ends_with(kSuffix)) name.remove_suffix(kSuffix.size());
  return engine::ParseEnum<EnumGameStepType>(name).has_value();
}

void ReportMissing(std::string_view name, const SceneObject* parent, const engine::JsonPlace& place) {
  std::string message = Concat(parent->name, " has no ", name);
  for (const SceneObject* child : parent->Children())
    message += Concat(child->Index() == 0 ? ", only " : ", ", child->name);
  place.Fail(message);
}

// `chain` names the innermost node first, so the next child to enter is at its end.
SceneObject* Follow(SceneObject* node, std::string_view chain, const engine::JsonPlace& place) {
  const size_t joint = chain.rfind(kJoint);
  const std::string_view name = joint == chain.npos ? chain : chain.substr(joint + kJoint.size());
  // The child is created before the search below, which then finds it.
  if (SaveKindOf(node) == currNodeAndChildNode_NeedCodeCreate) SceneObject::Create(std::string(name), node);
  SceneObject* child = node->FindChild(name);
  // Such a node may be absent without an error; the result is null and the caller leaves the entry
  // out.
  const bool mayBeMissing = node->name == garden::kContainer && IsForOneKindOfWork(name);
  if (!child && !mayBeMissing) ReportMissing(name, node, place);
  // For "AunderB", B is entered first, then the rest, "A", is looked up inside it.
  return child && joint != chain.npos ? Follow(child, chain.substr(0, joint), place) : child;
}

// Climbs until the parent is the garden's container, so the node must lie below it.
std::string SpellName(const SceneObject* node) {
  const SceneObject* parent = node->Parent();
  return parent->name == garden::kContainer ? node->name : Concat(node->name, kJoint, SpellName(parent));
}

void SaveData(const SceneObject* node, Saved& saved) {
  saved.push_back({SpellName(node), node->LocalPosition()});
}

// Descends through unlisted nodes and stops at listed ones, whose direct children are saved first
// if their kind asks for it.
void SaveNameInList(const SceneObject* node, Saved& saved) {
  const std::optional<needSavePosType> kind = SaveKindOf(node);
  for (const SceneObject* child : node->Children()) {
    if (!kind) {
      SaveNameInList(child, saved);
    } else if (kind != currNode) {
      SaveData(child, saved);
    }
  }
  if (kind) SaveData(node, saved);
}

}  // namespace

void ApplySavedPositions(SceneObject* garden, const LevelConfig& layout) {
  for (const LevelConfig::SavePosData& entry : layout.list_savePos_byNeedList) {
    // A missing position is reported, yet the node still moves to zero. Without a name there is
    // nothing to look for.
    if (entry.name.empty() || !entry.pos) Error(LayoutLacks("name and pos of the point " + entry.name));
    if (entry.name.empty()) continue;
    const engine::JsonPlace place{
        .file = layout.address, .node = entry.name, .field = "list_savePos_byNeedList"};
    if (SceneObject* node = Follow(garden, entry.name, place)) {
      node->SetLocalPosition(entry.pos.value_or(kZero));
    }
  }
}

void MoveToSavedPosition(SceneObject* container, const LevelConfig& layout) {
  for (const LevelConfig::SavePosData& entry : layout.list_savePos_byNeedList) {
    // Compares the entire entry name, so paths with several parts don't match a container.
    if (entry.name == container->name) container->SetPosition(entry.pos.value_or(kZero));
  }
}

Saved SavePositions(const SceneObject* garden) {
  Saved saved;
  // The garden's direct children are saved whatever their kind; the second pass adds the listed
  // nodes.
  for (const SceneObject* child : garden->Children()) SaveData(child, saved);
  SaveNameInList(garden, saved);
  return saved;
}

}  // namespace construction
