#pragma once

#include "engine/host/screen.h"
#include "engine/painting/paintable.h"
#include "engine/particles/particle_emitter.h"
#include "engine/physics/collider.h"
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/work/grass/cut_grass_data.h"
#include "state/save/game_data.h"
#include "support/level_test.h"

// A day at the hedge or the shrubs, played with a finger on the stick.
class TrimmingTest : public LevelTest {
 protected:
  // Starts the work, but disables the day's skill boxes, whose pop-up would interrupt it.
  [[nodiscard]] bool Begin(int day) {
    SceneCommon::Init();
    GameData::SetCurrLevel(day);
    if (!EnterLevel()) return false;
    Player().Object()->NeedInChildren("技能盒触发器")->Need<Collider>()->SetEnabled(false);
    return HearGreeting();
  }

  // Steers for one frame. On the screen, x is to the right and y up.
  void Steer(Vec2 direction) {
    const Vec2 middle = Vec2(engine::Screen::Width(), engine::Screen::Height()) * Vec2(0.5f, 0.3f);
    if (!std::exchange(holdsStick_, true)) {
      Press(middle * 0.9f);
      DragTo(middle);  // the stick appears where the drag begins
    }
    DragTo(middle + glm::normalize(direction) * middle.x * 0.6f);
  }
  void LetGo() {
    if (std::exchange(holdsStick_, false)) Release();
  }
  [[nodiscard]] bool WalkTo(Vec3 goal, float near = 0.2f) {
    for (int frame = 0; frame < 500 && Length(Flat(goal - Here())) > near; ++frame)
      Steer({goal.x - Here().x, goal.z - Here().z});
    LetGo();
    return Length(Flat(goal - Here())) <= near + 0.1f;
  }

  static Vec3 Here() { return Player().Object()->Position(); }
  static SceneObject& Container() { return *Step().gardenLogic->currStepTs; }
  static Vec3 Charger() {
    return Step().gardenLogic->currPeripheralTriggerAreaTs->NeedChild("燃料补充区域")->Position();
  }
  static JudgeInteractionUseCell& Grid(int index = 0) {
    return *Step().stepJudgeInteractionUseCellList.at(index);
  }
  static int TexelsCut() { return Container().NeedInChildren<engine::Paintable>()->Count().a; }
  static int ClippingsBelow(const SceneObject* root) {
    int count = 0;
    for (const auto* emitter : root->GetAllInChildren<engine::ParticleEmitter>())
      count += emitter->LiveCount();
    return count;
  }

 private:
  bool holdsStick_ = false;
};
