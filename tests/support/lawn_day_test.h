/*
 * Puts the player to work on a day with one lawn and measures how far the work has come.
 * BeginWork() opens the day and waits until the player has met the owner; the other helpers then
 * read the current step, its first grid and its surface. Progress is told in two ways, by the
 * cells counted as done and by what the paint on the surface shows, so a test can compare the two.
 */
#pragma once

#include "characters/staff_move_controller.h"
#include "engine/graphics/renderer.h"
#include "engine/painting/paintable.h"
#include "engine/particles/particle_emitter.h"
#include "engine/physics/collider.h"
#include "level/challenges/game_task_handler.h"
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "support/day_test.h"

// A day on a single lawn. The player is in control, and no skill box or challenge interrupts him.
class LawnDayTest : public DayTest {
 protected:
  [[nodiscard]] bool BeginWork(int day, Party party = Party::Alone) {
    if (!OpenDay(day, party, [] { GameTaskHandler::kinds->clear(); })) return false;
    // Switched off before the walk to the owner, so that the player can't set off the box on his
    // way.
    Player().Object()->NeedInChildren("技能盒触发器")->Need<Collider>()->SetEnabled(false);
    return MeetOwner();
  }

  static JudgeInteractionUseCell& Grid() { return *Step().stepJudgeInteractionUseCellList.at(0); }
  static SceneObject& Surface() { return *Step().gardenLogic->currStepTs->NeedChild(0); }
  static Bounds Lawn() { return Surface().Need<engine::Renderer>()->WorldBounds(); }
  static float ShareDone() { return ShareOf(Grid().InteractedCount(), Step().totalCellCount); }
  static float ShareThatLooksDone() {
    const auto counts = Surface().Need<engine::Paintable>()->Count();
    return ShareOf(counts.a, counts.total);
  }
  static int Particles(std::string_view node) {
    return Player().Object()->NeedInChildren(node)->Need<engine::ParticleEmitter>()->LiveCount();
  }
  static void Put(Vec3 place, float yaw) {
    Player().MoveCtr()->ForceSettingPosition(Flat(place))->ForceSettingAngle({0, yaw, 0});
  }

  // Works on the lawn in lanes, starting at its right edge, away from the stations.
  void WorkLanesUntil(const std::function<bool()>& done) {
    HoldKey("w");
    // lane_ outlives the call and rises after each lane, so a later call goes on in a new lane.
    for (; !done(); ++lane_) {
      ASSERT_LT(lane_, 4);
      // With the right edge at x = 10, the four lanes run at 9, 7.1, 5.2 and 3.3. Each starts 2 in
      // front of the lawn.
      Put({Lawn().max.x - 1 - 1.9f * lane_, 0, Lawn().min.z - 2}, 0);
      static_cast<void>(
          RunUntil([&] { return done() || Player().Object()->Position().z > Lawn().max.z - 1; }));
    }
    ReleaseKey("w");
  }

 private:
  int lane_ = 0;
};
