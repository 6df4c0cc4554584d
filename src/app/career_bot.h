#pragma once

#include <functional>
#include <optional>

#include "framework/engine_names.h"

class StaffFurnitureNode;
struct meta家具表_Entity;

// Does what the task book asks of an automatic player: he buys the furniture that "go" would show him, and
// what else he can afford meanwhile, moves house, uses skills, collects and opens boxes. All of it with stick
// and finger.
class CareerBot : public Component {
 public:
  bool ActAtHome();  // one step at each glance; false when nothing is left but to go to work
  static bool WantsSkill();

  static const StaffFurnitureNode* NextOffer();  // the cheapest group without a purchase; none when all are
                                                 // bought that are on offer

  int DoneCount() const { return doneCount_; }  // grows whenever he has got something done

  static std::optional<Vec2> PointOnTag(const StaffFurnitureNode& group);  // its price or its brush

  std::function<void(int taskId)> onTask;  // it has been collected

  void OnFrame() override;

 private:
  bool AnswerWindow();
  bool AnswerBook();
  bool Shop(bool wasWalking);
  bool FetchBox();

  std::optional<Vec3> goal_;
  int wantedVariant_ = 1;
  size_t tasksTold_ = SIZE_MAX;                          // those from before this run are no news
  std::pair<const meta家具表_Entity*, int> lastAnswer_;  // the group and the variant that he chose
  int doneCount_ = 0;
};
