#pragma once

#include "level/work/room_clearing_step.h"

class Src_BrokeFurniture;

// Smashing old furniture. A worker who stands at a piece and faces it swings the hammer automatically.
//
// The pieces are below the first child of a house's `oldFurnitureParentTrans`. It may have another child,
// "splinters", with the effect of a hit.
class Step_BrokeFurniture : public RoomClearingStep {
 public:
  std::vector<Ref<Src_BrokeFurniture>> brokeFurnitureList;
  Ref<SceneObject> fallParentRootTrans;  // the parent of all debris

  int totalBrokeCount() const { return totalItemCount; }
  int remainBrokeCount() const { return RemainingPieces(); }
  int GetSrcByTriggerObj(const SceneObject* obj) const;  // the index of the piece on this object, or -1

  // Called by the furniture.
  void OnPieceStarted(const Src_BaseRoleControl& role);  // a role in the room has come within reach
  void OnPieceHit(const Src_BrokeFurniture& piece, const Src_BaseRoleControl& role);
  void OneBurstOut(SceneObject* obj, int roomId);
  void OneBrokeComplete(const SceneObject* obj, std::span<const Ref<Src_BaseRoleControl>> roleList,
                        int roomId);

  void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) override;
  void InitConfTools() override;
  void InitRole(Src_BaseRoleControl* role) override;
  void SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) override;
  void SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) override;
  void SelfFixedUpdate() override;
  void CleanItems() override;

 private:
  void ShowTools(const Src_BaseRoleControl& role) override;
  int RemainingPieces() const override;

  Src_BrokeFurniture* StandingPieceOf(const Collider* trigger) const;
  Src_BrokeFurniture* NearestPieceHitBy(Src_BaseRoleControl* role) const;
  void TurnToWork(Src_BaseRoleControl& role) const;
  void MoveOn(Src_BaseRoleControl& role, float swingSecondsLeft) const;

  Ref<SceneObject> splinters_;
};
