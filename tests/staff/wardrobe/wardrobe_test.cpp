/*
 * Plays the wardrobe screen as a player would, with taps, drags and the wheel, and checks what the
 * screen then shows and what lasts after it closes. The usual path is to give skins, open the
 * wardrobe, act on a card or tab, then read the result from the live objects through the fixture's
 * small readers. Tests that alter a table or a layout relaunch first, make the change and only
 * then enter the house, so that the game loads the altered content. The last two tests leave the
 * single screen and follow the clothes through the house, a relaunch, a day of work and a long run
 * of random taps.
 */
#include "support/wardrobe_test.h"

#include "characters/staff_touch_joystick.h"
#include "engine/animation/animator.h"
#include "engine/assets/template.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/scene/scenes.h"
#include "level/play_manager.h"
#include "staff/house/staff_virtual_camera_manager.h"
#include "staff/people/staff_friend_ctr.h"
#include "staff/wardrobe/skin_picture.h"
#include "state/role_data.h"
#include "support/frame_budget.h"
#include "support/tables.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

class WardrobeTest : public WardrobeTestBase {
 protected:
  static std::vector<int> Cards() { return SkinsOn(Wardrobe().list); }
  // Returns the card's own sort number, not its place in skinNodes. The result is -1 if no card
  // shows the mark of selection.
  static int SelectedCard() {
    for (const Ref<StaffUI_SkinNode>& card : Wardrobe().list->skinNodes) {
      if (card->icon_selected->IsActive()) return card->sort;
    }
    return -1;
  }
  // Joins the names of the four part models in the fixed order head, body, legs, feet, with one
  // space between them. The expected strings below depend on that order.
  static std::string Outfit(const StaffRoleGenerator* body) {
    return Concat(body->head->Root()->name, " ", body->body->Root()->name, " ", body->leg->Root()->name, " ",
                  body->foot->Root()->name);
  }
  // Joins the texts under "attribute" that are active now, so a tip that has gone leaves an empty
  // string and two tips at once would show up as one long string.
  static std::string Tip() {
    std::string words;
    for (const engine::Text* text :
         Wardrobe().Object()->NeedChild("attribute")->GetAllInChildren<engine::Text>())
      words += text->Object()->IsActive() ? text->GetText() : "";
    return words;
  }
  // The angle is in degrees and may wrap, so a difference that could cross the wrap needs
  // DeltaAngle.
  static float Yaw() { return Stage().Body()->Object()->LocalEuler().y; }

  // If the plain button of a tab can't be found, the tab isn't tapped and the card comes from the
  // list that is already open. Card 0 is put on in either case.
  void WearFirstOfEachPart() {
    for (const char* tab : {"头部/plain", "上衣/plain", "裤子/plain", "鞋子/plain"}) {
      if (engine::FindControl(tab)) Use(tab);
      WearCard(0);
    }
  }
};

TEST_F(WardrobeTest, ACardIsMadeWhenItsRowComesIntoView) {
  // Two hundred copies and one more skin make 201 cards, far more than the panel can show at once.
  Give(std::vector<int>(200, kCanvasTop));
  Give({kCanvasTop + 1});
  OpenWardrobe();
  const size_t atFirst = Cards().size();
  EXPECT_GE(atFirst, 8u);
  EXPECT_LE(atFirst, 16u);
  // Zero is the bottom of the list and 1 the top. The jump skips the rows between, yet their cards
  // must exist afterwards too.
  Wardrobe().list->scrollRect_Component->SetNormalizedPosition({0, 0});
  Frames(2);
  EXPECT_EQ(Cards().size(), 201u);
  EXPECT_EQ(Cards().back(), kCanvasTop);
  // Places count from 0, so 200 is the last of the 201 cards.
  for (const int place : {196, 200})
    EXPECT_TRUE(engine::TapPointOf(Wardrobe().list->skinNodes[place]->Object()))
        << "the last rows must fill the panel";
  EXPECT_EQ(SelectedCard(), -1) << "no card may be selected if none is worn";
}

TEST_F(WardrobeTest, ReplacesTheHouseUntilItIsClosed) {
  Give({kCanvasShoes, kCanvasTop});
  StaffVirtualCameraManager::UnActiveStaffGuideVcam({});  // as when a talk has just ended
  OpenWardrobe();
  EXPECT_FALSE(HudShows() || StaffTouchJoystick::CanTouch());
  // The tabs run head, top, trousers, shoes from 0. There is no hat, so the top at 1 comes before
  // the shoes at 3.
  EXPECT_EQ(Wardrobe().selected_btn_tops_index, 1) << "it must open at the first part with something new";
  EXPECT_TRUE(Shows(Wardrobe(), "controls/sheet/鞋子/plain/dot"));
  EXPECT_FALSE(Shows(Wardrobe(), "controls/sheet/上衣/plain/dot")) << "the open part needs no dot";
  // This test neither meets a companion nor unlocks a function, and without these none of the four
  // controls may show.
  for (const char* name : {"btn_friends", "btn_self", "control", "btn_exchange"})
    EXPECT_FALSE(Shows(Wardrobe(), Concat("controls/", name))) << name;
  // The counters are hidden through the alpha of their group, which must be back at 1 once the
  // wardrobe has closed.
  const auto* counters = View_GoldAndDiamondUI::Instance()->Need<engine::CanvasGroup>();
  EXPECT_EQ(counters->Alpha(), 0);

  // Leaving the tops also shows that they now count as seen: their tab is no longer the open one,
  // and still it has no dot.
  Use("头部/plain");
  EXPECT_TRUE(Shows(Wardrobe(), "controls/sheet/list/empty"));
  EXPECT_FALSE(Shows(Wardrobe(), "controls/sheet/上衣/plain/dot"));
  KeepPictures("wardrobe_empty");
  // The second tap arrives while the screen is already closing and must not upset the return to
  // the house.
  TapTwice("btn_close");
  EXPECT_LT(Distance(engine::Camera::Main()->Object()->Position(), PlayerAt()), 20)
      << "the camera must cut back to the house";
  RunFor(0.3f);
  EXPECT_TRUE(HudShows() && StaffTouchJoystick::CanTouch());
  EXPECT_FALSE(Stage().Object()->IsActive());
  EXPECT_EQ(counters->Alpha(), 1);
  // The top was seen in the tab that opened first. The shoes stay new because their tab was never
  // opened.
  EXPECT_EQ(ItemDataSystem::GetHasNewAbleSkin(), std::vector<int>{kCanvasShoes});
}

TEST_F(WardrobeTest, ListsTheWornCopyThenTheUnseenThenTheRestWithoutWhatOthersWear) {
  MeetCompanion();
  Give({kCanvasTop, kCanvasTop, kCanvasTop, kGardenTop, kDungarees, kCanvasHat});
  // Makes the first gifts count as seen, so that only the two tops given next are new and lead the
  // list. The hat belongs to another tab and never appears among these cards.
  ItemDataSystem::ClearAllNewAble();
  Give({kStripedTop, kWorkTop});
  OpenWardrobe();
  EXPECT_THAT(Cards(),
              ElementsAre(kWorkTop, kStripedTop, kDungarees, kGardenTop, kCanvasTop, kCanvasTop, kCanvasTop));
  EXPECT_EQ(SelectedCard(), -1);
  // Places 4, 5 and 6 hold the three copies of the same top. Wearing the middle one shows that the
  // selection belongs to a single copy and not to the skin.
  WearCard(5);
  EXPECT_EQ(SelectedCard(), 5) << "the list must keep its order under the finger";
  OpenCard(4);
  EXPECT_FALSE(engine::FindControl("btn_remove")) << "this is another copy, which isn't worn";
  Use("View_ItemPopup/close");

  Use("btn_friends");
  // The player wears one of the three copies, which leaves two for the companion.
  EXPECT_EQ(std::ranges::count(Cards(), kCanvasTop), 2);
  // Her list has six cards with the two free copies at the end, so place 5 is one of them.
  WearCard(5);
  Use("btn_self");
  // Changing the role builds the list anew. His worn copy moves to the front, the two tops that
  // were new have dropped behind the seen ones, and the copy that she wears is missing: seven tops
  // less one makes six.
  EXPECT_THAT(Cards(), ElementsAre(kCanvasTop, kDungarees, kGardenTop, kWorkTop, kStripedTop, kCanvasTop));
  EXPECT_EQ(SelectedCard(), 0);
}

TEST_F(WardrobeTest, ASuitIsWornAsAWholeAndTheTipsNameTheChanges) {
  Give({kDungarees, kTailcoat});
  OpenWardrobe();
  WearCard(1);
  EXPECT_EQ(Tip(), "负重 +10%");
  RunFor(0.3f);
  KeepPicture("wardrobe_tip");
  // The tailcoat gave load +10 and the dungarees give 5 to both speed and load. The change is
  // therefore load 5 - 10 = -5 and speed 5 - 0 = +5, told in two tips because the values differ.
  WearCard(0);
  EXPECT_EQ(Tip(), "负重 -5%");
  // The tips follow one another, so the one for speed can be read only after the one for load has
  // had its time.
  RunFor(1.1f);
  EXPECT_EQ(Tip(), "速度 +5%");
  EXPECT_EQ(Outfit(Stage().Body()), "默认_头部_男 背带_上衣_绿 背带_裤子_绿 默认_鞋子");

  // The suit fills the trousers as well, so it must be listed and selected here although it was
  // put on from another tab.
  Use("裤子/plain");
  EXPECT_EQ(SelectedCard(), 0);
  OpenCard(0);
  KeepPictures("details");
  // Taking it off under the trousers must also free the top. Speed and load fall by the same 5, so
  // a single tip names both.
  Use("btn_remove");
  EXPECT_EQ(Tip(), "速度和负重 -5%");
  EXPECT_EQ(SelectedCard(), -1);
  EXPECT_EQ(Outfit(Stage().Body()), "默认_头部_男 默认_上衣 默认_裤子 默认_鞋子");
}

TEST_F(WardrobeTest, TheBodyTurnsWithTheFingerCoastsAndPoses) {
  Give({kCanvasHat});
  OpenWardrobe();
  EXPECT_THAT(std::string(Stage().Body()->NeedInChildren<engine::Animator>()->StateName()),
              HasSubstr("idle_change_skin_"));
  // A touch that doesn't move must leave the figure exactly where it was.
  Tap({300, 1200});
  RunFor(0.2f);
  EXPECT_EQ(Yaw(), 0);

  // The second argument is the way that the finger travels, not the point where it ends. Moving
  // right lowers the yaw.
  Swipe({300, 1200}, {200, 0});
  const float released = Yaw();
  EXPECT_GT(Stage().Body()->Object()->Forward().x, 0.5f) << "the figure must turn with the finger";
  // After the finger lifts, the figure must turn on by more than 10 degrees and then stand still,
  // hence the exact comparison a little later.
  RunFor(1);
  const float rested = Yaw();
  EXPECT_LT(rested, released - 10);
  RunFor(0.2f);
  EXPECT_EQ(Yaw(), rested);

  Swipe({1000, 1000}, {-900, 0});
  const float flicked = Yaw();
  RunFor(2);
  EXPECT_NEAR(Yaw() - flicked, 175, 45) << "a hard flick must end after half a turn";

  const float before = Yaw();
  // The drag is fed by hand because each step must last 1/30 s. The finger goes from 300 to 700,
  // and 400 pixels must turn the figure by about 160 degrees, or 0.4 degrees a pixel.
  Press({300, 1000});
  for (int x = 300; x <= 700; x += 40) {
    engine::Input::FeedTouch({.phase = engine::TouchPhase::Move, .position = {x, 1000}});
    game->Advance(1 / 30.f);
  }
  const float slowly = Yaw();
  EXPECT_NEAR(before - slowly, 160, 10) << "it must turn as far as at 60 frames per second";
  Release();
  RunFor(1);
  EXPECT_LT(Yaw(), slowly - 10) << "it must also coast at 30 frames per second";

  std::vector<float> turns;
  for (const int width : {1080, 540}) {
    engine::Screen::SetSize(width, width * 16 / 9);
    const float start = Yaw();
    // Both coordinates are scaled by the width. The swipe covers 0.3 of it in ten steps: 324
    // pixels in the wide window and 162 in the narrow one.
    Press(Vec2(0.3f, 0.9f) * engine::Screen::Size().x);
    for (int step = 1; step <= 10; step++) DragTo(Vec2(0.3f + 0.03f * step, 0.9f) * engine::Screen::Size().x);
    // Only the turn under the finger counts, so it is taken before the release lets the figure
    // coast.
    turns.push_back(engine::DeltaAngle(start, Yaw()));
    Release();
    // The figure must be at rest before the next pass reads its starting angle.
    RunFor(2);
  }
  EXPECT_NEAR(turns[0], turns[1], 1) << "a swipe must turn it equally far in a small window";
}

TEST_F(WardrobeTest, ASpecialFrameShowsWhereItsPictureExistsAndLeavesWithItsSkin) {
  Relaunch();
  // Both hats name a frame, but the catalog below holds a picture only for "egg". The hat with
  // "unpainted" must therefore stay without one.
  EditTable("道具表", "条纹_头部_1,,", "条纹_头部_1,egg,");
  EditTable("道具表", "帆布_头部_1,,", "帆布_头部_1,unpainted,");
  engine::SetContent(
      "Assets/Arts/房间装扮/GreenholdMataUI/Texture/item_frame_dinosaur/catalog.json",
      R"({"egg_1.png": {"size": [204, 236], "shapes": [{"box": [204, 236], "colour": "good"}]}})");
  EnterAndWait();
  Give({kCanvasHat, kStripedHat, kCanvasTop});
  OpenWardrobe();
  // Looks the card up anew at each call, and at() throws if there is no card at that place.
  const auto isFramed = [](int place) {
    return Wardrobe().list->skinNodes.at(place)->picture->img_special_frame->Object()->IsActive();
  };
  ASSERT_THAT(Cards(), ElementsAre(kStripedHat, kCanvasHat));
  // The picture may take a while to load, so this waits for it. The other card is checked only
  // afterwards, when a frame would have had time to appear as well.
  EXPECT_TRUE(RunUntil([&] { return isFramed(0); }, kMaxLoadSeconds));
  EXPECT_FALSE(isFramed(1));
  // Place 0 now belongs to the canvas top, which names no frame, so nothing may remain from the
  // striped hat.
  Use("上衣/plain");
  EXPECT_FALSE(isFramed(0));
}

TEST_F(WardrobeTest, ALayoutWithARowOfTheWornPartsShowsThemThere) {
  constexpr char kView[] = "Assets/Greenhold/wardrobe/wardrobe.prefab";
  Relaunch();
  std::string layout = engine::ReadContent(kView).value();
  // Inserts the text right behind the first occurrence of the mark, which must be present in the
  // layout.
  const auto addAfter = [&](std::string_view mark, std::string_view text) {
    layout.insert(layout.find(mark) + mark.size(), text);
  };
  addAfter(R"("type": "StaffView_ChangeSkin",)", R"("item_top": ["worn_hat", "worn_top"],)");
  // Each node goes to the front of the first list of nodes and ends with a comma, so that list
  // must already hold a node. The names must match those in item_top.
  for (const char* name : {"worn_hat", "worn_top"})
    addAfter(R"("nodes": [)",
             Concat(R"({"like": "Assets/Greenhold/wardrobe/skin_card.prefab", "name": ")", name, "\"},"));
  engine::SetContent(kView, layout);
  EnterAndWait();
  Give({kCanvasTop});
  OpenWardrobe();
  WearCard(0);

  Wardrobe().UpdateItemTopIcon();
  // Nothing is worn on the head, so its card is hidden instead of showing an empty place.
  EXPECT_FALSE(Shows(Wardrobe(), "worn_hat"));
  EXPECT_TRUE(Shows(Wardrobe(), "worn_top"));
  EXPECT_EQ(Wardrobe().Object()->NeedChild("worn_top")->Need<StaffUI_SkinNode>()->skinId, kCanvasTop);
}

TEST_F(WardrobeTest, AFullListScrollsByDragAndWheelWithinTheBudget) {
  MeetCompanion();
  StaffSaveData::SaveFunctionUnlock(EFunction::皮肤兑换系统);
  // Three copies of every skin make the lists long enough to scroll and to load the frame.
  for (int copy = 0; copy < 3; copy++) Give(AllSkins());
  OpenWardrobe();
  WearCard(0);
  Use("上衣/plain");
  WearCard(6);
  RunFor(3);
  KeepPictures("wardrobe_full");

  engine::ScrollView& view = *Wardrobe().list->scrollRect_Component;
  // The finger moves up, which scrolls the list down and lowers the normalized position from 1.
  Swipe({540, 200}, {0, 300});
  RunFor(2);
  const float dragged = view.NormalizedPosition().y;
  EXPECT_LT(dragged, 0.85f);
  EXPECT_FALSE(engine::FindControl("btn_wear")) << "a drag must not tap";
  // A positive step of the wheel scrolls back towards the top.
  engine::Input::FeedWheel(1);
  Frames();
  EXPECT_GT(view.NormalizedPosition().y, dragged);
  Use("裤子/plain");
  // A new tab starts at its top and doesn't inherit the position of the last one.
  EXPECT_EQ(view.NormalizedPosition().y, 1);

  // Lives until the end of the test, so it spans the change of tab and the opening of the album
  // but not the setup above.
  const FrameBudget budget;
  Use("上衣/plain");
  Use("btn_album");
}

// Dresses the player and the companion, then takes control of her. Checks the clothes in the house, after a
// new launch and at work.
TEST_F(WardrobeTest, ClothesAreWornAndCountEverywhere) {
  const std::string his = "帆布_头部_1_男 帆布_上衣_1 帆布_裤子_1 帆布_鞋子_1";
  const std::string hers = "礼服_头部_3_女 礼服_上衣_3 礼服_裤子_3 礼服_鞋子_3";
  // Taken before anything is worn, as the base for the ratio that is checked after the exchange.
  const float speedBefore = Hub()->roleLogic->moveCtr()->MoveSpeed();
  MeetCompanion();
  Give({kCanvasHat, kCanvasTop, 11307, kCanvasShoes});
  OpenWardrobe();
  WearFirstOfEachPart();
  EXPECT_EQ(Outfit(Stage().Body()), his);
  // These arrive while the wardrobe is open. Changing to the companion must bring them into the
  // lists.
  Give({kTopHat, kTailcoat, kFineTrousers, kFineShoes});
  Use("btn_friends");
  WearFirstOfEachPart();
  EXPECT_EQ(Outfit(Stage().Body()), hers);
  Use("btn_control");
  EXPECT_TRUE(Shows(Wardrobe(), "controls/control/controlled"));
  RunFor(3);
  KeepPicture("wardrobe_her");

  Use("btn_album");
  Use("View_SkinManual/close");
  // Her place must be read before the wardrobe closes, because the player is to stand there
  // afterwards.
  const Vec3 herPlace = Hub()->friendCtr->Object()->Position();
  Use("btn_close");
  ASSERT_TRUE(RunUntil(HudShows));
  EXPECT_LT(Distance(PlayerAt(), herPlace), 0.3f) << "he must take her over where she stood";
  // Control exchanges the looks: the body that the player steers now wears her clothes, and the
  // companion's body wears his.
  EXPECT_EQ(Outfit(Hub()->roleLogic->generator()), hers);
  EXPECT_EQ(Outfit(Hub()->friendCtr->generator()), his);
  EXPECT_NEAR(Hub()->roleLogic->moveCtr()->MoveSpeed() / speedBefore, 1.2f, 0.011f) << "at home";
  KeepPicture("dressed_at_home");

  // The clothes and the exchange must come back from the save, not from objects that are still in
  // memory.
  Relaunch();
  EnterAndWait();
  EXPECT_EQ(Outfit(Hub()->roleLogic->generator()), hers);
  Use("btnPlay");
  ASSERT_TRUE(
      RunUntil([] { return PlayManager::instance && PlayManager::instance->gameUI; }, kMaxLoadSeconds));
  RunFor(3);
  KeepPicture("dressed_at_work");
  // Gathers every dressed body from all scene roots. The match is exact, so a third body or a
  // second copy of either outfit would fail.
  std::vector<std::string> atWork;
  for (const SceneObject* root : engine::SceneRoots()) {
    for (const StaffRoleGenerator* body : root->GetAllInChildren<StaffRoleGenerator>())
      atWork.push_back(Outfit(body));
  }
  EXPECT_THAT(atWork, testing::UnorderedElementsAre(hers, his));
  EXPECT_NEAR(RoleData::BaseAndSkinData->mul_moveSpd, 1.2f, 0.011f);
  EXPECT_NEAR(RoleData::BaseAndSkinData->mul_capacity, 1.2f, 0.011f);
}

TEST_F(WardrobeTest, WildTapsNeitherConsumeWornSkinsNorLeaveThePlayerStuck) {
  MeetCompanion();
  StaffSaveData::SaveFunctionUnlock(EFunction::皮肤兑换系统);
  StaffSaveData::CoinsIncrease(100);
  GameData::AdCouponIncrease(5);
  // Two copies of each skin let both roles wear the same one, which is the case that the count at
  // the end looks at.
  for (int copy = 0; copy < 2; copy++) Give(AllSkins());
  for (int step = 0; step < 1500; step++) {
    // A tap may have closed the wardrobe. It is opened again so that the taps keep reaching it.
    if (HudShows()) OpenWardrobe();
    // The buttons are collected afresh at every step, since the last tap may have removed some.
    // The upper bound of the range is exclusive, which keeps the index inside the list.
    const auto buttons = Ui().Object()->GetAllInChildren<engine::Button>();
    if (!buttons.empty())
      engine::FeedTap(buttons[Random::Range(0, static_cast<int>(buttons.size()))]->Object());
    Frames(Random::Range(1, 5));
  }
  const std::vector<int> worn = EquipmentManager::Instance()->GetAllRoleUsedEquip();
  EXPECT_THAT(worn, testing::Not(IsEmpty()));
  // Each worn copy must still be owned. If both roles wear one skin, its stack must hold at least
  // 2.
  for (int id : AllSkins()) EXPECT_GE(ItemDataSystem::GetStackCount(id), std::ranges::count(worn, id)) << id;

  // The last taps may have started an advert, so its full length passes before the popups are
  // closed and the house is expected back.
  RunFor(engine::DesktopAdverts::kSeconds);
  Ui().HideAllPopUI();
  ASSERT_TRUE(RunUntil(HudShows));
  EXPECT_TRUE(StaffTouchJoystick::CanTouch() && engine::FindControl("btnPlay"));
  EXPECT_EQ(View_GoldAndDiamondUI::Instance()->Need<engine::CanvasGroup>()->Alpha(), 1);
}

}  // namespace
