/*
 * Checks the windows over the house for when they can be closed, what may lie near their close
 * buttons, whether the player stands still behind them and how many pixels they cost. The fixture
 * is PayingTestBase under another name. The tests open a window through Ui() or a button, give it
 * time to appear, and look at the HUD, the counters or the drawing cost.
 */
#include "engine/graphics/gpu.h"
#include "engine/host/display.h"
#include "engine/interface/canvas.h"
#include "engine/interface/interface_pass.h"
#include "staff/views/staff_small_popups.h"
#include "support/paying_test.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

using SmallPopups = PayingTestBase;

TEST_F(SmallPopups, TheCouponTipsStayUntilTheyCanBeRead) {
  const Ref<SceneObject> tips = Ui().OpenView(StaffView_SkipVideoAdsTips::kPath, UI::Layer::top);
  RunFor(1.4f);
  EXPECT_FALSE(HudShows());
  // Refused at 1.4 seconds and accepted from 1.6, so the delay must end between the two.
  EXPECT_FALSE(TapOn("CloseButton1"));
  RunFor(0.2f);
  KeepPictures("coupon_tips");
  Use("CloseButton1");
  // The Ref turns empty only when its object is destroyed, so hiding the tips would not be enough.
  EXPECT_FALSE(tips);
  EXPECT_TRUE(HudShows());
}

TEST_F(SmallPopups, NoCounterCoversACloseButton) {
  StaffSaveData::SaveFunctionUnlock(EFunction::广告券系统);
  StaffSaveData::CoinsIncrease(5);
  GameData::AdCouponIncrease(1);
  ComeBackAfter(0);
  ASSERT_TRUE(RunUntil([] { return engine::FindControl("raceEventBtn"); }, kMaxLoadSeconds));
  const View_GoldAndDiamondUI& bar = *View_GoldAndDiamondUI::Instance();
  const auto barShows = [&] { return bar.Object()->GetOrAdd<engine::CanvasGroup>()->Alpha() > 0; };
  const auto expectFree = [&](std::string_view close) {
    RunFor(0.7f);
    ASSERT_TRUE(engine::FindControl(close)) << close;
    // The 60 leaves room for the button around its own position. A counter passes only if its y
    // lies beyond that, or if the whole bar is faded out.
    const float top = engine::ScreenPositionOf(engine::FindControl(close))->y + 60;
    for (SceneObject* counter : {bar.coins_Obj, bar.adCoupon_Obj})
      EXPECT_TRUE(!barShows() || engine::ScreenPositionOf(counter)->y > top) << close;
    Use(close);
    EXPECT_TRUE(barShows());
  };
  Use("houseSwitchBtn");
  expectFree("close");
  Use("raceEventBtn");
  expectFree("RaceStart/btn_close");
  Ui().ShowSpecialOrderUI();
  expectFree("close");
}

TEST_F(SmallPopups, ThePhotoHoldsThePlayerUntilItIsClosed) {
  Ui().ShowPhotoPop();
  const Vec3 before = PlayerAt();
  Walk("w", 0.4f);
  EXPECT_EQ(Flat(PlayerAt()), Flat(before));
  KeepPictures("photo");
  Use("View_PhotoPop/close");
  EXPECT_TRUE(HudShows());
  Walk("w", 0.4f);
  EXPECT_NE(Flat(PlayerAt()), Flat(before));
}

// No pixel behind an opaque window or card may be drawn, neither of the house nor of the window's own lower
// layers.
TEST_F(SmallPopups, PixelsHiddenByAWindowCostNothing) {
  const struct {
    const char* name;
    void (*open)();
    float screens, house;  // limits for the pixels of window and house, in whole screens
  } windows[] = {
      {"task book", [] { Ui().ShowTaskAchievePop(); }, 2.6f, 0.4f},
      {"houses", [] { Ui().ShowPhotoPop(); }, 1.7f, 0.65f},
      {"park order", [] { Ui().ShowSpecialOrderUI(); }, 2.4f, 0.4f},
      {"shop", [] { Ui().ShowGameShop(); }, 2.3f, 0.35f},
  };
  for (const auto& [name, open, screens, house] : windows) {
    open();
    RunFor(1);
    engine::Display::DrawDry();
    const engine::gpu::DryRun dry;
    const engine::detail::InterfaceCost cost = engine::detail::CostOfInterface();
    EXPECT_LT(cost.blended, screens) << name;
    EXPECT_LT(cost.world, house) << name;
    // Compares with the cost when opaque faces hide nothing: a window that blends 2 screens must
    // need more than 3.6 without them. This shows that the faces do the saving, and not merely
    // that the window is small.
    EXPECT_GT(cost.withoutFaces, 1.8f * cost.blended) << name;
    Ui().HideAllPopUI();
    RunFor(0.5f);
  }
}

}  // namespace
