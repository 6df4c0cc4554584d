/*
 * Keeps a list of scene objects with their state of work and hands out ones that still wait. An
 * object waits while its reference is set and its state is None; both the searches and the check
 * for completion rest on that test. Lookups by object go through IndexOf, a walk along the
 * unordered list. Completion is remembered once it is found, until AddObj is called again.
 */
#include "level/progress/judge_interaction_use_obj.h"

#include "engine/debug/debug_draw.h"
#include "level/progress/judge_shapes.h"
#include "level/roles/src_player_control.h"

namespace {

constexpr int kMinSweepDegrees = 3;

bool IsWaiting(const JudgeInteractionUseObj::Entry& entry) {
  return entry.first && entry.second.interactState == JudgeInteractionUseObj::InteractState::None;
}

}  // namespace

int JudgeInteractionUseObj::IndexOf(const SceneObject* obj) const {
  const auto found =
      std::ranges::find_if(m_dic, [&](const Entry& entry) { return entry.first.Get() == obj; });
  // The test of `obj` keeps an entry with an empty reference from matching null.
  return obj && found != m_dic.end() ? static_cast<int>(found - m_dic.begin()) : -1;
}

void JudgeInteractionUseObj::AddObj(SceneObject* obj) {
  if (obj && !IsHaveObj(obj)) m_dic.emplace_back(obj, JudgeInteractionData{});
  isAllInteracted_ = false;
}

void JudgeInteractionUseObj::AddObjs(std::span<SceneObject* const> list) {
  for (SceneObject* obj : list) AddObj(obj);
}

void JudgeInteractionUseObj::RemoveObj(const SceneObject* obj) {
  const int index = IndexOf(obj);
  if (index < 0) return;
  // Fills the gap with the last entry instead of moving the rest, so an index into m_dic must not
  // be kept across a removal.
  m_dic[index] = m_dic.back();
  m_dic.pop_back();
}

void JudgeInteractionUseObj::RemoveAllObj() { m_dic.clear(); }

void JudgeInteractionUseObj::SetObjInteracted(const SceneObject* obj, InteractState state) {
  if (const int index = IndexOf(obj); index >= 0) m_dic[index].second.interactState = state;
}

void JudgeInteractionUseObj::SetCellHasSkillBuff(int count) {
  PickDistinct(count, static_cast<int>(m_dic.size()),
               [&](int index) { m_dic[index].second.hasSkillBuff = true; });
}

bool JudgeInteractionUseObj::IsInteracted(const SceneObject* obj) const {
  const int index = IndexOf(obj);
  return index < 0 || m_dic[index].second.interactState == InteractState::Interacted;
}

bool JudgeInteractionUseObj::IsHaveUnInteractedObj() {
  // An object in state Interacting doesn't count as waiting, and setting one back to None later
  // doesn't undo the stored result.
  isAllInteracted_ = isAllInteracted_ || std::ranges::none_of(m_dic, IsWaiting);
  return !isAllInteracted_;
}

SceneObject* JudgeInteractionUseObj::GetNearestObj(Vec3 pos) const {
  SceneObject* nearest = nullptr;
  float least = INFINITY;
  for (const Entry& entry : m_dic) {
    if (!IsWaiting(entry)) continue;
    // Squared distances sort like real ones and need no root; on a tie the earlier entry stays.
    const float distance = engine::SquaredLength(entry.first->Position() - pos);
    if (distance >= least) continue;
    least = distance;
    nearest = entry.first;
  }
  return nearest;
}

template <class Fits>
SceneObject* JudgeInteractionUseObj::PickWaiting(Fits fits) const {
  const auto counts = [&](const Entry& entry) { return IsWaiting(entry) && fits(entry.first->Position()); };
  const int count = static_cast<int>(std::ranges::count_if(m_dic, counts));
  if (count == 0) return nullptr;
  // With 3 matches and a draw of 1, the walk passes the first and returns the second. `fits` must
  // therefore give the same answers in both passes.
  int left = Random::Range(0, count);
  for (const Entry& entry : m_dic) {
    if (!counts(entry)) continue;
    if (left == 0) return entry.first;
    --left;
  }
  return nullptr;
}

SceneObject* JudgeInteractionUseObj::GetRandomRangeObj(Vec3 pos, Vec3 direction, int angle, bool useList2,
                                                       float distance) const {
  const Cone cone(pos, direction, angle / 2);
  SceneObject* ahead = PickWaiting([&](Vec3 place) { return cone.Contains(place); });
  return ahead || !useList2 ? ahead : PickWaiting([](Vec3) { return true; });
}

SceneObject* JudgeInteractionUseObj::GetRandomRangeObj(const Src_BaseRoleControl* role,
                                                       std::span<const Ref<Src_PlayerControl>> list,
                                                       int angle) const {
  const Vec3 here = role->Object()->Position(), forward = role->Object()->Forward();
  // An angle of 60 tries 0, 60 and so on up to 300 degrees. The minimum step keeps an angle of 0
  // from looping for ever.
  for (int turn = 0; turn < 360; turn += std::max(angle, kMinSweepDegrees)) {
    const Vec3 direction = Euler(0, turn, 0) * forward;
    const Cone cone(here, direction, angle / 2);
    const bool isTaken = std::ranges::any_of(list, [&](const Src_PlayerControl* mate) {
      return mate && mate != role && mate->IsInRoom() && cone.Contains(mate->Object()->Position());
    });
    if (isTaken) continue;
    // There is no fallback here, so an empty cone leads to the next direction rather than to an
    // object somewhere else.
    if (SceneObject* obj = GetRandomRangeObj(here, direction, angle, /*useList2=*/false, /*distance=*/0))
      return obj;
  }
  return GetRandomRangeObj(here, forward, angle, /*useList2=*/true, /*distance=*/0);
}

void JudgeInteractionUseObj::DrawDebug() const {
  using engine::DebugDraw;
  for (const auto& [object, data] : m_dic) {
    if (object && data.hasSkillBuff) DebugDraw::WireBox(object->Position(), kOne, DebugDraw::kYellow);
  }
}
