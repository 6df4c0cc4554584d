/*
 * Checks the layers that lie over the game: the fade to and from black, the short messages and the
 * loading canvas. The tests drive each view through its own calls, let frames pass and then look
 * at opacity, position and at what a touch would hit. Whether a layer catches touches matters as
 * much as how it looks, because one that stays too long would block the game.
 */
#include "engine/assets/template.h"
#include "engine/host/screen.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/interface/pointer.h"
#include "engine/interface/text.h"
#include "framework/framework_test.h"
#include "framework/tag_layer.h"
#include "framework/tessel/ui.h"
#include "views/ui_loading_canvas.h"
#include "views/view_tool_tip_ui.h"
#include "views/view_transitions.h"

namespace {

using OverlaysTest = FrameworkTest;

// A point that a tip covers, where a touch must find nothing to hit.
constexpr Vec2 kOverTheTip{540, 1030};

TEST_F(OverlaysTest, TheFadeGoesBothWaysAndSwallowsTouchesForAWhile) {
  Cache("Assets/Game/UI/View_Transitions.prefab");
  View_Transitions* view = View_Transitions::Instance();
  const auto blackness = [&] { return view->translateBlackUI->Need<engine::CanvasGroup>()->Alpha(); };
  for (const bool toBlack : {true, false}) {
    view->ShowTranslateBlackUI(toBlack);
    Frames();
    // A fade to black starts at 0 and one from black at 1, which is !toBlack. One frame has
    // already passed, hence the margin.
    EXPECT_NEAR(blackness(), !toBlack, 0.05);
    RunFor(2.3f);
    EXPECT_EQ(blackness(), toBlack);
    // The fade is complete by 2.3 s but still holds back touches; at 2.5 s it must have let go.
    EXPECT_NE(engine::FrontHitAt({5, 5}), nullptr);
    RunFor(0.2f);
    EXPECT_EQ(engine::FrontHitAt({5, 5}), nullptr);
  }
}

TEST_F(OverlaysTest, TheDarkClosesAroundThePlayerWhereverHeIsInView) {
  Cache("Assets/Game/UI/View_Transitions.prefab");
  mainCamera->Object()->SetPosition({0, 0.75f, -10});
  SceneObject* hero = SceneObject::Create("hero");
  hero->tag = TagLayer::tag_Player;
  View_Transitions* view = View_Transitions::Instance();
  // How far the iris lies from the middle of the screen.
  const auto middle = [&] { return *engine::ScreenPositionOf(view->iris) - engine::Screen::Size() / 2.f; };
  view->ShowTranslateBlackUI(true);
  for (const float x : {-1.f, 0.f, 1.f}) {
    hero->SetPosition({x, 0, 0});
    Frames();
    EXPECT_NEAR(middle().y, 0, 1);
    // Rounding to hundreds of pixels treats less than 50 as the middle. So x = 0 must give neither
    // sign, while 1 and -1 must move the iris clearly to their own side.
    EXPECT_EQ(std::round(middle().x / 100) > 0, x > 0) << x;
    EXPECT_EQ(std::round(middle().x / 100) < 0, x < 0) << x;
  }
  hero->SetPosition({50, 0, 0});
  Frames();
  EXPECT_NEAR(middle().x, 0, 1) << "with the player out of view it must close around the middle";
}

TEST_F(OverlaysTest, ToolTipsRiseLetTapsThroughAndGo) {
  Cache("Assets/Game/UI/View_ToolTipUI.prefab");
  for (int i = 0; i < 3; ++i) View_ToolTipUI::Open("金币不足！");
  const SceneObject* top = UI::container()->FindChild("top");
  const engine::Text* text = UI::getView<View_ToolTipUI>()->txt_Tooltip;
  Frames();
  const float start = engine::ScreenPositionOf(text->Object())->y;
  EXPECT_EQ(text->GetText(), "金币不足！");
  EXPECT_EQ(engine::FrontHitAt(kOverTheTip), nullptr);
  RunFor(1.4f);
  EXPECT_EQ(top->ChildCount(), 3);
  // The tip has risen 140 in 1.4 s. All three are gone by 1.52 s, as they were opened together.
  EXPECT_NEAR(engine::ScreenPositionOf(text->Object())->y - start, 140, 5);
  RunFor(0.12f);
  EXPECT_EQ(top->ChildCount(), 0);
}

TEST_F(OverlaysTest, ThereIsOneLoadingCanvas) {
  UI_LoadingCanvas* canvas = UI_LoadingCanvas::Instance();
  // While one canvas exists, a further copy of the template must come to nothing.
  EXPECT_EQ(Copy(engine::BuiltIn("LoadingCanvas")), nullptr);
  // A full bar left from an earlier load must be emptied by Show, on the same canvas that was
  // hidden.
  canvas->loadingBar->SetFill(1);
  canvas->Hide();
  UI_LoadingCanvas::Instance()->Show();
  EXPECT_TRUE(canvas->Object()->IsActive());
  EXPECT_EQ(canvas->loadingBar->Fill(), 0);
}

}  // namespace
