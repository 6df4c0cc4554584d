/*
 * Checks the gliding bars by the image's fill, the text and the events they send. The fixture
 * counts every "Complete", so a report too many shows as well as a missing one. The bar with
 * several levels is advanced by hand, one Step per frame.
 */
#include "framework/vela/ui_progress.h"

#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "framework/vela/event_util.h"
#include "support/game_test.h"

namespace {

class UiProgressTest : public GameTestBase {
 protected:
  UiProgressTest() {
    EventUtil::AddListener("Complete", [this](const EventArgs&) { ++completes; }, this);
  }

  engine::Image* image = SceneObject::Create("bar")->Add<engine::Image>();
  engine::Text* text = SceneObject::Create("text")->Add<engine::Text>();
  int completes = 0;
};

TEST_F(UiProgressTest, GlidesToItsTargetAndReportsOnceThatItIsFull) {
  UIProgressOneLevel bar(image, text, 1, 0, 1);
  bar.SetProgress(0, 0);
  // 3 of 2 is more than full. The fill gains about 1 per second, so it is near 0.5 after half a
  // second.
  bar.SetProgress(3, 2);
  RunFor(0.5f);
  EXPECT_NEAR(image->Fill(), 0.5f, 0.03f);
  EXPECT_EQ(completes, 0);
  RunFor(0.6f);
  bar.SetProgress(1, 1);
  bar.SetProgress(-1, 1);
  EXPECT_EQ(completes, 1);
  EXPECT_EQ(text->GetText(), "100%");

  bar.SetProgress(1, 4);
  // No frame has passed since the call, so SetProgress itself must send this report.
  EXPECT_EQ(completes, 2);
  RunFor(1);
  EXPECT_EQ(text->GetText(), "25%");
  bar.InitProgress(1, 1);
  EXPECT_EQ(completes, 3);
}

TEST_F(UiProgressTest, AListenerMayDropTheBar) {
  // At this speed the bar fills within a frame, and the listener then destroys it while it
  // reports.
  auto bar = std::make_unique<UIProgressOneLevel>(image, nullptr, 10000, 0, 1);
  EventUtil::AddListener("Complete", [&](const EventArgs&) { bar.reset(); }, this);
  bar->SetProgress(1, 1);
  Frames();
  EXPECT_EQ(bar, nullptr);
  Frames(2);
  EXPECT_EQ(completes, 1);
}

TEST_F(UiProgressTest, SurplusExperienceCarriesIntoTheNextLevel) {
  auto* maxGroup = SceneObject::Create("max")->Add<engine::CanvasGroup>();
  std::vector<int> levels;
  EventUtil::AddListener(
      "LevelUp", [&](const EventArgs& event) { levels.push_back(event.At<int>(0)); }, this);
  UIProgressMultiLevel bar(image, text, 1, maxGroup, {0, 100, 300}, 0);
  const auto runTo = [&](float value) {
    bar.SetCurrentExpValue(value);
    for (int i = 0; i < 120; ++i) {
      Frames();
      bar.Step();
    }
  };
  // 150 lies between 100 and 300: (150 - 100) / (300 - 100) = 0.25.
  runTo(150);
  EXPECT_THAT(levels, ElementsAre(1));
  EXPECT_EQ(text->GetText(), "2");
  EXPECT_EQ(image->Fill(), 0.25f);
  EXPECT_EQ(maxGroup->Alpha(), 0);
  runTo(300);
  // The last threshold is already reached, so 900 adds no level.
  runTo(900);
  EXPECT_THAT(levels, ElementsAre(1, 2));
  EXPECT_EQ(maxGroup->Alpha(), 1);
}

}  // namespace
