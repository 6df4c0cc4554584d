#pragma once

#include "framework/engine_names.h"

namespace engine {
class ClipPlayer;
class EffectPlayer;
}  // namespace engine
class Src_PlayerControl;

// A critter among the garbage; no level has any. After Init it wanders, rests, and flees from the workers.
// Its children are the animated model, the trail "小动物加速_拖尾" and the effect that shows its fright.
class Src_RandomMove : public Component {
 public:
  void Init(Vec3 centre, float halfWidth, float halfHeight, float unusedSpeed);
  void Init(float halfWidth, float halfHeight);  // for the video build; it doesn't start to walk
  void MoveRoutineStart();                       // starts again if it is already wandering
  void SetPlayer();

  float speed = 0;  // current speed, in units a second
  float baseSpeed = 0, speedUpSpeed = 0;
  float radius = 0;               // a worker nearer than this scares it
  Ref<Src_PlayerControl> player;  // the worker that scares it, or null
  Vec3 targetPos{};

  // Seconds.
  float ChangeTime = 0, StopTime = 0;    // the length of this walk, and of the rest after it
  float SpeedUpTime = 0, speedUpCD = 0;  // the length of a sprint, and of the pause after it
  float ExclamationTime = 0;

 private:
  Routine IE_RandomMove();
  void PickTimes();
  bool IsInCorner() const;
  void Flee();
  void Face(Vec3 place);
  void SetSprinting(bool sprints);
  void SetExclaiming(bool exclaims);
  void CalmDown();

  Ref<SceneObject> moveSpeedObj;
  Ref<engine::EffectPlayer> feedbackPlayer;
  Ref<engine::ClipPlayer> m_Animation;
  Vec3 roomCenter{};
  float halfRoomWidth = 0, halfRoomHeight = 0;
  RoutineHandle moveRoutine;
  float burstSeconds_ = 0;  // elapsed in this sprint, or left until the next one
  bool isOutOfBreath_ = false;
};
