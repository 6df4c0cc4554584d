/*
 * Checks the arithmetic under object placement, then reparenting, searches by name, random ranges
 * and the clock. Comparisons of vectors mostly use IsNear, which allows a distance below 0.001.
 * Random and Time are given scripted values, so their results are fixed.
 */
#include <limits>

#include "support/game_test.h"

namespace {

MATCHER_P(IsNear, wanted, Concat("is near ", wanted)) {
  *result_listener << Concat(arg);
  return Distance(arg, wanted) < 1e-3f;
}

TEST(Maths, AnglesTurnAboutZThenXThenYInALeftHandedSpace) {
  EXPECT_THAT(Euler(0, 90, 0) * kForward, IsNear(kRight));
  EXPECT_THAT(Euler(90, 0, 0) * kForward, IsNear(kDown));
  // The turn about Z takes right to up, the one about X takes up to forward, and the one about Y
  // takes forward back to right.
  EXPECT_THAT(Euler(90, 90, 90) * kRight, IsNear(kRight));
  for (Vec3 degrees : {Vec3(10, 200, 30), Vec3(300, 45, 350), Vec3(90, 30, 0), Vec3(270, 120, 0), kZero}) {
    EXPECT_THAT(engine::ToEuler(Euler(degrees)), IsNear(degrees));
  }
}

TEST(Maths, DegenerateInputGivesUsableResults) {
  EXPECT_THAT(LookRotation(kDown, kUp) * kForward, IsNear(kDown));
  EXPECT_THAT(LookRotation(-kForward, kForward) * kForward, IsNear(-kForward));
  EXPECT_THAT(LookRotation(kZero) * kForward, IsNear(kForward));
  EXPECT_EQ(Normalise(Vec3(1e-5f, 0, 0)), kZero);
  EXPECT_EQ(Angle(kZero, kUp), 0);
  EXPECT_EQ(ToInt(std::numeric_limits<float>::quiet_NaN()), 0);
  EXPECT_EQ(ToInt(1e20f), INT32_MAX);
  EXPECT_EQ(ToInt(-1.9f), -1);
  // A half goes to the even neighbour, so 2.5 gives 2 and not 3.
  EXPECT_EQ(RoundToInt(2.5f), 2);
  // The product rounds to exactly 29 as a float; worked out in double it would stay just below and
  // give 28.
  EXPECT_EQ(FloorToInt(0.29f * 100), 29);
}

using Placement = GameTestBase;

TEST_F(Placement, ReparentingKeepsEitherTheWorldOrTheLocalPlacement) {
  SceneObject* parent = Spawn(R"({"at": [1, 2, 3], "turn": [0, 90, 0], "scale": 2})");
  SceneObject* child = Spawn(R"({"at": [5, 0, 0], "turn": [0, 30, 0], "scale": [1, 3, 1]})");
  child->SetParent(parent);
  EXPECT_THAT(child->Position(), IsNear(Vec3(5, 0, 0)));
  EXPECT_THAT(child->EulerAngles(), IsNear(Vec3(0, 30, 0)));
  EXPECT_THAT(child->WorldScale(), IsNear(Vec3(1, 3, 1)));

  parent->SetLocalPosition({1, 12, 3});
  EXPECT_THAT(child->Position(), IsNear(Vec3(5, 10, 0)));
  EXPECT_THAT(child->ToLocal(child->ToWorld({1, 2, 3})), IsNear(Vec3(1, 2, 3)));

  parent->SetParent(child);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("its own descendant")));
  child->SetParent(nullptr, /*keepWorld=*/false);
  // From the parent's first place the child was at (4, -2, -3). Undoing the quarter turn gives (3,
  // -2, 4), and halving for the scale gives this local position, now used as the world one.
  EXPECT_THAT(child->Position(), IsNear(Vec3(1.5f, -1, 2)));
}

TEST_F(Placement, SearchesGoDepthFirstAndSeeInactiveObjects) {
  const SceneObject* root = Spawn(R"({"name": "门", "nodes": [
    {"name": "a", "active": false, "nodes": [{"name": "门"}, {"name": "背包 "}]}, {"name": "门"}]})");
  // The root has the same name but is not a candidate, and the match below the inactive "a" comes
  // before the direct child.
  EXPECT_EQ(root->FindInChildren("门"), root->FindChild("a/门"));
  EXPECT_EQ(root->FindChild("门"), root->Child(1));
  EXPECT_EQ(root->FindInChildren("背包"), nullptr);
  EXPECT_EQ(root->FindContaining("背包"), root->Child(0)->Child(1));
  root->Child(1)->SetIndex(-1);
  EXPECT_EQ(root->Child(0)->name, "门");
}

TEST_F(Placement, RandomRangesKeepTheirEndsInEitherOrder) {
  Random::Script({0, 1, 0, 1, 1});
  EXPECT_EQ(Random::Range(3, 7), 3);
  // For integers the second end is excluded, so the largest draw gives 6, or 4 when counting down
  // from 7. The float range reaches its end.
  EXPECT_EQ(Random::Range(3, 7), 6);
  EXPECT_EQ(Random::Range(7, 3), 7);
  EXPECT_EQ(Random::Range(7, 3), 4);
  EXPECT_EQ(Random::Range(1.f, 2.f), 2);
}

TEST_F(Placement, TheLocalDateIsItsOwnClock) {
  Time::Script(engine::SecondsOf({2026, 2, 28, 15, 59, 59}), 8 * 3600);
  Time::SetScale(0);
  RunFor(1.5f);
  EXPECT_EQ(Time::Game(), 0);
  EXPECT_NEAR(Time::Real(), 1.5f, 1e-4f);
  EXPECT_EQ(Time::UtcSeconds(), engine::SecondsOf({2026, 2, 28, 16, 0, 0}));
  // Eight hours ahead of 16:00 UTC is midnight, which is already the first of March.
  EXPECT_EQ(Time::LocalDate(), (engine::Date{2026, 3, 1, 0, 0, 0}));
}

}  // namespace
