#include "engine/interface/canvas.h"
#include "staff/views/staff_small_popups.h"
#include "support/paying_test.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

using SmallPopups = PayingTestBase;

TEST_F(SmallPopups, TheCouponTipsCloseOnlyAfterTheyCouldBeRead) {
  const Ref<SceneObject> tips = UI::addView(StaffView_SkipVideoAdsTips::kPath, UI::Layer::top);
  RunFor(1.4f);
  EXPECT_FALSE(HudShows());
  EXPECT_FALSE(TapOn("CloseButton1"));
  RunFor(0.2f);
  KeepPictures("coupon_tips");
  Use("CloseButton1");
  EXPECT_FALSE(tips);
  EXPECT_TRUE(HudShows());
}

TEST_F(SmallPopups, TheCountersKeepOffTheHouseListsCloseButton) {
  const auto countersShow = [] {
    return View_GoldAndDiamondUI::Instance()->Object()->GetOrAdd<engine::CanvasGroup>()->Alpha() > 0;
  };
  Use("houseSwitchBtn");
  EXPECT_FALSE(countersShow());
  Use("close");
  EXPECT_TRUE(countersShow());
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

}  // namespace
