#pragma once

#include <span>

#include "framework/engine_names.h"

class Src_BaseRoleControl;
class Src_PlayerControl;

// The objects that still need work today. The code for the day's work removes each object once it is done.
class JudgeInteractionUseObj {
 public:
  enum class InteractState { None, Interacting, Interacted };
  struct JudgeInteractionData {
    InteractState interactState = InteractState::None;
    bool hasSkillBuff = false;
  };
  using Entry = std::pair<Ref<SceneObject>, JudgeInteractionData>;

  explicit JudgeInteractionUseObj(std::span<SceneObject* const> list = {}) { AddObjs(list); }

  std::span<const Entry> objDic() const { return m_dic; }  // unordered
  void DrawDebug() const;                                  // marks the objects that contain a skill

  void AddObj(SceneObject* obj);  // ignores one that is already tracked
  void AddObjs(std::span<SceneObject* const> list);
  void RemoveObj(const SceneObject* obj);
  void RemoveAllObj();
  void SetObjInteracted(const SceneObject* obj, InteractState state);
  void SetCellHasSkillBuff(int count);

  bool IsHaveObj(const SceneObject* obj) const { return IndexOf(obj) >= 0; }
  bool IsInteracted(const SceneObject* obj) const;  // also true for one that was never tracked
  bool IsHaveUnInteractedObj();
  bool isAllInteracted() const { return isAllInteracted_; }  // updated by IsHaveUnInteractedObj

  // These return null if nothing fits.
  SceneObject* GetNearestObj(Vec3 pos) const;
  // A random object in the cone ahead that nobody is working on. With `useList2`, it may be anywhere if the
  // cone has none.
  SceneObject* GetRandomRangeObj(Vec3 pos, Vec3 direction, int angle, bool useList2, float distance) const;
  // Searches ahead first, then turns step by step through a full circle. Skips directions in which another
  // role of `list` is. If that finds nothing, it searches ahead and then anywhere.
  SceneObject* GetRandomRangeObj(const Src_BaseRoleControl* role,
                                 std::span<const Ref<Src_PlayerControl>> list, int angle) const;

 private:
  int IndexOf(const SceneObject* obj) const;  // -1 when it isn't tracked
  template <class Fits>
  SceneObject* PickWaiting(Fits fits) const;

  std::vector<Entry> m_dic;
  bool isAllInteracted_ = false;
};
