#pragma once

#include "engine/navigation/nav_path.h"
#include "level/work/carrying_step.h"

namespace engine {
class RigidBody;
}

// The base of work that empties a room: things are broken, and their pieces picked up and thrown into a can
// before the door. Progress is the share of the pieces that has been picked up; gold comes with the throw.
//
// A step fills the judges and tells of each piece that comes loose. People break things first and gather
// afterwards; dogs only gather.
class RoomClearingStep : public CarryingStep {
 public:
  using Judges = std::vector<std::shared_ptr<JudgeInteractionUseObj>>;  // in working order

  Ref<SceneObject> addToolsTriggerObj;  // the can's trigger
  Ref<SceneObject> TrashCan;
  Judges m_judgeInteractionUseObj;        // what is still to be broken
  Judges m_judgeInteractionUseObjCollet;  // the pieces that lie about
  Ref<SceneObject> targetGuideObj;
  float guideInterval = 0;  // seconds that the arrow has waited for a new target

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
  virtual void ShowTools(const Src_BaseRoleControl& role) = 0;  // for a dog only what picks up
  virtual int RemainingPieces() const = 0;                      // also those that are not loose yet

  void BeginClearing(int pieceCount);  // after the base's Init
  void LetFall(SceneObject* piece);    // it stays in its room, and costs nothing once it lies
  void NoteWork();                     // the player needs no arrow for now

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
  Vec3 Inwards(Vec3 place, const Src_PlayerControl& role);  // as far from the wall as he gets there

  RoleTable<SceneObject> targetGuideObjDic;                     // what each one is after
  OrderedMap<Ref<Src_BaseRoleControl>, float> aiChangeTimeDic;  // and for how many seconds
  engine::NavPath way_;                                         // only read right after the question
  std::vector<Falling> falling_;
};
