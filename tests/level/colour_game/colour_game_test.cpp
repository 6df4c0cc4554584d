/*
 * Plays the colour mixing game from the map card to the return to the map, tapping pots and the
 * paint button as a player would. The fixture reads the result from the mask of the painted
 * furniture and works out where the client's face is on the screen. The tests follow the two tasks
 * through a win, a refused mix and an early exit, and compare the diamonds, the task number and
 * the card on the map.
 */
#include "engine/animation/animator.h"
#include "engine/graphics/camera.h"
#include "engine/interface/image.h"
#include "engine/painting/paintable.h"
#include "framework/tessel/ui.h"
#include "level/colour_game/mini_game_color_mix.h"
#include "level/colour_game/mini_game_paint_furniture.h"
#include "level/layer_manager.h"
#include "state/save/mini_game_task.h"
#include "state/save/staff_save_data.h"
#include "support/frame_budget.h"
#include "support/map_test.h"
#include "views/screen_claim.h"

namespace {

class ColourGame : public MapTest {
 protected:
  [[nodiscard]] bool Enter() { return WaitAndTap("colour_card/mix") && ReachLevel() && WaitFor("pots/red"); }
  // Stops at the first pot that can't be tapped and then leaves paint_it alone, so after a failure
  // the earlier pots are still in the mix.
  [[nodiscard]] bool PaintWith(std::initializer_list<const char*> pots) {
    return std::ranges::all_of(pots, [&](const char* pot) { return TapOn(pot); }) && TapOn("paint_it");
  }
  static const engine::Texture& Paint() {
    const auto* game = LayerManager::Instance()->SceneLayer->NeedInChildren<MiniGame_PaintFurniture>();
    return *game->furniture->Need<engine::Paintable>()->Mask();
  }
  static engine::Rect ClientsFace() {
    const auto* game = LayerManager::Instance()->SceneLayer->NeedInChildren<MiniGame_ColorMix>();
    // Takes the chin at one unit and the brow at one and a half units above the feet, and sizes
    // the rectangle by their distance on the screen.
    const Vec3 feet = game->client->Object()->Position();
    const engine::Camera& camera = *engine::Camera::Main();
    const Vec2 chin(camera.WorldToScreen(feet + kUp)), brow(camera.WorldToScreen(feet + kUp * 1.5f));
    return engine::Rect::Around((chin + brow) / 2.f, Vec2(brow.y - chin.y));
  }
  // Row 0 is the lowest row of the mask, so the top is at Height() - 1.
  static Color Top() { return Paint().Pixel(0, Paint().Height() - 1); }
  static Color Bottom() { return Paint().Pixel(0, 0); }
};

TEST_F(ColourGame, BothTasksAreWonInTurnAndPayOnce) {
  ASSERT_TRUE(OpenMap(13));
  GameData::SaveHavingdCoupon();  // makes the map show the coupon counter
  StaffSaveData::SaveHavingCoins();
  KeepPictures("colour_card");
  int diamonds = 0;
  for (const auto recipe : std::initializer_list<std::initializer_list<const char*>>{
           {"red", "yellow"}, {"red", "blue", "white"}}) {
    ASSERT_TRUE(Enter());
    {
      const FrameBudget budget;
      EXPECT_FALSE(TapOn("paint_it"));
      EXPECT_FALSE(GameManager::playerCanTouch());
      ASSERT_TRUE(PaintWith(recipe));
      EXPECT_FALSE(TapOn("paint_it") || TapOn("pots/white"));
      RunFor(1);
      // After one second the paint has covered the top but not the bottom, so it must run
      // downwards; the alpha tells painted from bare.
      EXPECT_EQ(Top().a, 1);
      EXPECT_EQ(Bottom().a, 0);
      KeepPictures(Concat("colour_game_", MiniGameTask::TaskId()));
      RunFor(1.5f);
      EXPECT_GT(MiniGame_ColorMix::Closeness(Bottom(), UI::getView<View_ColorMix>()->wanted->Colour()),
                0.98f);
      // The reward isn't added to diamonds yet, so the pictures end in 0 and 10.
      KeepPicture(Concat("colour_game_won_", diamonds));
      EXPECT_FALSE(ScreenClaim::IsUnderHud(ClientsFace()));
    }
    ASSERT_TRUE(ReachMap() && WaitFor("btnPlay"));
    diamonds += 10;
    // The balance has to be 10 after the first task and 20 after the second; a reward paid twice
    // would show at once.
    EXPECT_EQ(GameData::CurrDiamond(), diamonds);
    EXPECT_EQ(View().diamond->GetText(), Concat(diamonds));
    EXPECT_EQ(GameData::CurrLevel(), 13);
  }
  EXPECT_FALSE(View().btnMiniGameUI->IsActive());
  EXPECT_THAT(GameData::miniGameUnlockTaskList(), IsEmpty());
}

TEST_F(ColourGame, PinkBrownAndGreyDoNotPassForLilac) {
  ASSERT_TRUE(OpenMap(13));
  ASSERT_TRUE(Enter());
  // Wins the first task, because the mixes below are meant for the second.
  ASSERT_TRUE(PaintWith({"red", "yellow"}));
  ASSERT_TRUE(ReachMap());
  ASSERT_TRUE(Enter());
  for (const auto recipe : std::initializer_list<std::initializer_list<const char*>>{
           {"red", "white"}, {"red", "yellow", "blue"}, {"red", "yellow", "blue", "white"}}) {
    ASSERT_TRUE(PaintWith(recipe));
    RunFor(2.1f);
    // The task number stays at 2 as long as the mix is refused.
    ASSERT_EQ(MiniGameTask::TaskId(), 2);
  }
}

TEST_F(ColourGame, AMissStartsAgainAndLeavingKeepsTheTask) {
  ASSERT_TRUE(OpenMap(6) && Enter());
  for (const char* pot : {"red", "yellow", "blue", "white"}) {
    ASSERT_TRUE(PaintWith({pot}));
    RunFor(2.1f);
    EXPECT_THAT(UI::getView<View_ColorMix>()->speech->GetText(), HasSubstr("再调一次")) << pot;
    // A miss empties the mix, so there is nothing to paint with until a pot is tapped again.
    EXPECT_FALSE(TapOn("paint_it"));
  }
  EXPECT_FALSE(TapOn("clear"));
  KeepPicture("colour_game_empty");
  ASSERT_TRUE(TapOn("red"));
  RunFor(0.3f);
  KeepPicture("colour_game_mix");
  ASSERT_TRUE(TapOn("clear"));
  EXPECT_FALSE(TapOn("paint_it") || TapOn("clear"));

  ASSERT_TRUE(TapOn("gear"));
  ASSERT_TRUE(WaitAndTap("in_level/home"));
  ASSERT_TRUE(ReachMap());
  ASSERT_TRUE(WaitFor("colour_card/mix"));
  EXPECT_EQ(GameData::CurrDiamond(), 0);
  EXPECT_FALSE(UI::getView<View_ColorMix>());
  ASSERT_TRUE(TapOn("btnPlay") && ReachLevel());
  EXPECT_TRUE(PlayManager::instance->currentStepClass);  // an ordinary day again
}

}  // namespace
