#pragma once

#include <functional>

#include "framework/engine_names.h"

// Pulls its object to a target that may move, faster and faster: it arrives after 1 / MoveSpeed seconds.
class MoveToTarget : public Component {
 public:
  Ref<SceneObject> TargetTrans;
  float MoveSpeed = 1;
  float StopDistance = 0.1f;
  bool isMoving = false;

  // `arrived` is called in every frame within `stopDistance` of the target, so `arrived` should end the move,
  // usually by destroying the object.
  void StartMove(SceneObject* target, float speed, float stopDistance, std::function<void()> arrived);

  void OnFrame() override;

 private:
  std::function<void()> callback;
  float t = 0;  // the share of the remaining distance that a frame covers
};
