#pragma once

#include <functional>
#include <optional>

#include "framework/engine_names.h"

class StaffFurnitureNode;
struct meta家具表_Entity;

// Completes the tasks of the task book in an automatic run: buys the furniture that the task's "go" button
// leads to, or else the cheapest on offer, moves house, collects rewards and opens boxes. It does everything
// with the stick and taps.
class CareerBot : public Component {
 public:
  bool ActAtHome();  // does one thing per call; false when it is time to go to work
  static bool WantsSkill();

  // Compares only the first unbought furniture of each open room, and returns the cheapest. Null if all is
  // bought.
  static const StaffFurnitureNode* NextOffer();

  int DoneCount() const { return doneCount_; }  // counts collected tasks and chosen furniture

  // Where to tap the group's price tag, or the brush that replaces it after a purchase. Empty if a tap can't
  // reach it.
  static std::optional<Vec2> PointOnTag(const StaffFurnitureNode& group);

  std::function<void(int taskId)> onTask;  // called after a task was collected

  void OnFrame() override;

 private:
  bool AnswerWindow();
  bool AnswerBook();
  bool Shop(bool wasWalking);
  bool FetchBox();

  std::optional<Vec3> goal_;
  int wantedVariant_ = 1;
  size_t tasksTold_ = SIZE_MAX;                          // starts high, so that earlier tasks aren't reported
  std::pair<const meta家具表_Entity*, int> lastAnswer_;  // the group and the variant chosen last
  int doneCount_ = 0;
};
