#pragma once

#include "framework/engine_names.h"
#include "state/tables/enums.h"

namespace engine {
class Animator;
class HeldFace;
class RigidBody;
}  // namespace engine
class IKAnimatorController;
class RoleToolsData;
class RoleToolsLogic;
class StaffAIBase;
class StaffMoveController;
class StaffRoleGenerator;

enum class ERelationship { Self, Friend, Employee, Dog };
DESCRIBED_ENUM(ERelationship, Self, Friend, Employee, Dog)

enum class ERoleModelType { Role, ToolCart };

// What a worker who pours or scrubs is doing.
enum class EPlayerState { Wait, FallGet, Fall, FallPause, FallEnd, PaintGet, Paint, PaintPause, PaintEnd };

// What can take control away from a role. `Stage` is for the day's greeting and finale. The role is free once
// none of them holds it.
enum class ControlHolder { Work, Pause, TimeOut, Stage };

// The base class of the player and the companions in a level. The level updates the player, and the player
// updates the companions. Only trigger and collision events come straight from the engine.
class Src_BaseRoleControl : public Component {
 public:
  virtual void Clear() {}
  virtual void Init();
  virtual void SelfFixedUpdate();  // follows the path planner if that is on, else the stick
  virtual void SelfUpdate();

  void InitAniControl();
  // Puts the role on the cart or on its feet. Without `tools` it uses the set on its own object.
  void InitTools(ERoleModelType type, RoleToolsLogic* tools);
  void InitUpgradeTools();  // applies the saved level of this step's tool
  void InitCurUseTool();
  void AIInit(bool isOpen);
  static EToolsType GetCurrentTools();

  // Shows the face until the returned object is destroyed.
  std::unique_ptr<engine::HeldFace> MakeFace(std::string_view name) const;

  void SetRotateSpeed(float speed);
  void SetMoveSpeed(float speed);
  void SetAniSpeed(float speed) { aniSpeed = speed; }
  void SetCapacity(float amount) { capacity = amount; }

  void GetControll() { SetHold(ControlHolder::Work, false); }
  void LoseControll() { SetHold(ControlHolder::Work, true); }
  void SetHold(ControlHolder holder, bool holds);  // the role can't walk while any holder holds it
  bool isOutControll() const { return holds_ != 0; }
  bool IsFrozen() const;  // true if the role is held by anything other than its work; its tool then stops too
  void ChangeJoystickTarget();
  void SetCutGrassWallControll(bool bl) { _isCutGrassWallOutControll = !bl; }
  void SetKinematic(bool kinematic);
  void InitVelocity();
  void SetRotate(float angle) {}  // does nothing, because the mover does all turning
  void SetLastPos(Vec3 position) { lastPos_ = position; }

  bool IsLevelPlayer() const;
  bool IsPlannerOn() const;
  bool isMoving() const;                  // is being steered somewhere; never while frozen
  bool IsInRoom() const { return true; }  // ignores SetIsInRoom; ask the step's IsRoleInRoom
  void SetIsInRoom(bool inRoom) { m_isInRoom = inRoom; }
  Ref<StaffMoveController> MoveCtr() const;
  engine::RigidBody* Rb() const;
  engine::RigidBody* CleanPool_rg() const;

  // `trigger` is the area below the tool, or null. The worker counts as inside it even if only the tool is.
  void SetAreaUnderTool(Collider* trigger);
  bool OutWall();  // always false, because every level has a garden

  ERoleModelType roleModel = ERoleModelType::Role;
  int ID = -1;  // 0: the player; 1 to 100: other people; 101 and up: dogs
  ERelationship relationship = ERelationship::Friend;
  float rotateSpeed = 360;  // change these two with their setters, which update the mover
  float moveSpeed = 1;
  float aniSpeed = 1;
  float capacity = 65;
  float strength = 1;
  float aniPaintToIdleDelTime = 2;
  float aniIdleToPaintDelTime = 0;
  Ref<engine::Animator> ani;         // the character's, or the cart's while riding
  Ref<engine::Animator> ani_ToCart;  // the character's while riding, else null
  Ref<RoleToolsData> roleToolsField;
  Ref<RoleToolsLogic> roleToolsLogic;  // its own set or the cart's
  Ref<engine::RigidBody> cleanPool_rg;
  bool _isCutGrassWallOutControll = false;
  bool isCutGrass_Vertical = false;
  bool noMoveRotation = false;
  EPlayerState state = EPlayerState::Wait;
  float angleY = 0;     // the pouring tool's yaw in degrees
  Vec3 initPosition{};  // where it was placed in the level
  Quat initRotation = kNoRotation;
  Ref<StaffAIBase> AIController;  // null before AIInit
  Ref<IKAnimatorController> playerMoveAndAnimatorController;
  float carTotalTime = 0;  // seconds of riding; they count less if the stick is pushed gently
  float carTimeSpeed = 1;
  int curStandingRoomId = -1;
  // The working part of the tool. In a level without a garden, OutWall() would pull it back from `toolFarPos`
  // to `toolNearPos` when it sticks out of the room.
  Ref<SceneObject> curToolTrans;
  Vec3 toolFarPos{}, toolNearPos{};

  static void Describe(Type<Src_BaseRoleControl>& type);
  void OnWake() override;
  void OnDestroy() override;
  void OnTriggerEnter(Collider* other) override;
  void OnTriggerExit(Collider* other) override;
  void OnCollisionEnter(const Collision& collision) override;

 protected:
  Ref<StaffRoleGenerator> _generator;  // null for a dog

 private:
  void SeatModel();
  void TryChangeColliderSize();

  Ref<StaffMoveController> _moveCtr;
  Ref<engine::RigidBody> m_rb;
  unsigned holds_ = 0;  // a bit for each ControlHolder
  bool m_isInRoom = false;
  bool m_isOutWall = false;
  Vec3 lastPos_{};
  Ref<Collider> areaUnderTool_, areaUnderFeet_;
};
