#pragma once

#include "engine/navigation/nav_path.h"
#include "level/work/carrying_step.h"

namespace engine {
class RigidBody;
}

// The base class of steps that empty a room: things are broken, and the pieces are picked up and thrown into
// a can outside the door. Progress is the share of pieces picked up. Gold is paid when they are thrown away.
//
// A step adds the things to break and the loose pieces to the lists of judges, which keep track of what is
// done. It calls LetFall for each piece that breaks off. People break things first and collect the pieces
// afterwards; dogs only collect.
class RoomClearingStep : public CarryingStep {
 public:
  using Judges = std::vector<std::shared_ptr<JudgeInteractionUseObj>>;  // in the order they are worked on

  Ref<SceneObject> addToolsTriggerObj;  // the can's trigger
  Ref<SceneObject> TrashCan;
  Judges m_judgeInteractionUseObj;        // things that are still to be broken
  Judges m_judgeInteractionUseObjCollet;  // the loose pieces
  Ref<SceneObject> targetGuideObj;
  float guideInterval = 0;  // seconds since the player last worked or the arrow got a new target

  void InitConfTools() override;
  void InitRole(Src_BaseRoleControl* role) override;
  void UpgradeRoleAndToolCart() override;
  float GetProgress() override;
  void CollectSceneObject(SceneObject* piece, Src_BaseRoleControl* role) override;
  void RemoveFragment(SceneObject* piece) override;
  void RecoverGoods(Src_BaseRoleControl* role, bool isTrigger, SceneObject* garbageCanTs = nullptr) override;
  void SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) override;
  void SelfFixedUpdate() override;
  void ArrowUpdate() override;
  void AIUpdate() override;
  void GameSuccess() override;

 protected:
  virtual void ShowTools(const Src_BaseRoleControl& role) = 0;  // a dog only gets the pick-up collider
  virtual int RemainingPieces() const = 0;                      // also counts pieces not broken off yet

  void BeginClearing(int pieceCount);  // call it after RoomClearingStep::Init
  void LetFall(SceneObject* piece);    // keeps the piece in its room, and freezes it once it is at rest
  void NoteWork();                     // call it when the player works: hides the arrow for a while

 private:
  struct Falling {
    Ref<engine::RigidBody> body;
    Bounds room;
    float seconds = 0;
  };

  static bool KeepFalling(Falling& piece);
  void PointAtWork(bool isInRoom);
  Vec3 NextStop(const Src_BaseRoleControl& role, Vec3 destination) const;
  Vec3 DestinationOf(Src_PlayerControl& role);
  Vec3 Pursue(Src_PlayerControl& role, JudgeInteractionUseObj& things);
  Vec3 PlaceAtHeel(const Src_PlayerControl& dog);
  Vec3 Inwards(Vec3 place, const Src_PlayerControl& role);  // moves `place` inwards until `role` can reach it

  RoleTable<SceneObject> targetGuideObjDic;                     // the thing that each role is heading for
  OrderedMap<Ref<Src_BaseRoleControl>, float> aiChangeTimeDic;  // seconds in the room with the same target
  engine::NavPath way_;                                         // reused by every path search
  std::vector<Falling> falling_;
};
