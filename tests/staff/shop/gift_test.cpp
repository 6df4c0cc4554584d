/*
 * Follows gift packs from the moment they are earned to the skins they yield. A pack is counted in
 * the inventory and shown by a box in the house, which `giftObjDic` holds by pack id. Reaching the
 * box opens the gift view, where taps go through the cards and may lead to an offer of more packs.
 * The fixture's helpers build on that order: ReachOffer runs Earn, WalkInto and TapThrough in
 * turn. The tests then hold inventory, boxes and skin count against one another across payments,
 * stories, house changes and restarts.
 */
#include <set>

#include "engine/graphics/camera.h"
#include "engine/graphics/texture.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "staff/shop/staff_ui_gift.h"
#include "staff/stories/staff_story_manager.h"
#include "support/frame_budget.h"
#include "support/paying_test.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

// Packs of two skins each. After opening one in the house, the view offers more packs, except after kPlain.
constexpr int kPlain = 2001, kFine = 2002, kGrand = 2003;

class Gifts : public PayingTestBase {
 protected:
  static StaffGiftManager& Boxes() { return *StaffGiftManager::Instance(); }
  static bool IsOpen() { return StaffView_MainUI::UINode_Gift->Object()->IsActive(); }
  static SceneObject* Part(std::string_view path) { return Node("UINode_Gift")->NeedChild(path); }
  static std::string Badge() { return Part("count")->IsActive() ? TextOf(Part("count")) : ""; }
  // The inventory grows at once, even if `delay` holds the box back. The two can therefore differ
  // for a while, which several tests make use of.
  static void Earn(int pack, int count = 1, float delay = 0) {
    ItemDataSystem::AddStackableItem(pack, count);
    Boxes().CreateNewGift(pack, count, delay);
  }

  // The direction is worked out anew before each frame, since he may be pushed aside on his way. A
  // drag of 200 is well past full speed. The final assertion only leaves this helper, so a calling
  // test runs on after a failure.
  void WalkInto(int pack) {
    constexpr Vec2 kThumb{540, 520};
    const Vec3 box = Boxes().giftObjDic.at(pack)->Object()->Position();
    Press(kThumb);
    DragTo(kThumb + Vec2(0, 30));
    for (int frame = 0; frame < 200 && !IsOpen(); frame++)
      DragTo(kThumb + Normalise(Vec2(box.x - PlayerAt().x, box.z - PlayerAt().z)) * 200.0f);
    Release();
    ASSERT_TRUE(IsOpen());
  }
  // One round is two taps and a pause, and takes the badge down by one. After the last card one
  // more round closes the view, unless an offer follows.
  void TapThrough(int taps) {
    for (int tap = 0; tap < taps; tap++) {
      Tap({540, 1190});  // on the card
      Tap({540, 1190});
      RunFor(0.55f);
    }
  }
  // Two rounds go through the two skins of one pack. kPlain can't be used here, because no offer
  // follows it.
  void ReachOffer(int pack) {
    Earn(pack);
    WalkInto(pack);
    TapThrough(2);
    RunFor(0.8f);
    ASSERT_TRUE(Part("offer/take")->IsActive());
  }
  static std::vector<int> PacksOnOffer() {  // according to their pictures
    std::vector<int> packs;
    for (const SceneObject* box : Part("offer/Get3Gift/boxes")->Children()) {
      if (!box->IsActive()) continue;
      const auto picture = box->Need<engine::Image>()->GetSprite()->texture;
      for (const int pack : {kPlain, kFine, kGrand}) {
        // This works only as long as the three packs have different textures.
        if (picture == IconHandle::GetSprite(pack)->texture) packs.push_back(pack);
      }
    }
    return packs;
  }
  static float WayTo(Vec3 place) {  // the length of the path
    engine::NavPath path;
    engine::Navigation::FindPath(PlayerAt(), place, path);
    // A path that ends 0.1 or more short of the place counts as infinitely long, so a box out of
    // reach fails the limit on the distance too.
    float length = Length(Flat(path.corners.back() - place)) < 0.1f ? 0 : INFINITY;
    for (size_t i = 1; i < path.corners.size(); i++) length += Distance(path.corners[i - 1], path.corners[i]);
    return length;
  }
  void ExpectBoxesNearAndApart(const std::string& where) {
    std::vector<Vec3> places;
    for (const int pack : {kPlain, kFine, kGrand}) {
      Earn(pack);
      ASSERT_TRUE(RunUntil([&] { return Boxes().giftObjDic.contains(pack); }, 0.5f));
      const Vec3 place = Boxes().giftObjDic.at(pack)->Object()->Position();
      if (Length(Flat(place - PlayerAt())) < 0.1f) continue;  // a box at the player's feet opens at once
      // Each box is compared with those placed before it, which covers every pair.
      for (const Vec3 other : places) EXPECT_GT(Distance(other, place), 0.45f) << "beside " << where;
      places.push_back(place);
    }
    Boxes().RemoveAllGiftBox();
    Frames(2);  // until the boxes no longer block the paths
    for (const Vec3 place : places) EXPECT_LT(WayTo(place), 8) << "beside " << where;
  }
  // Afterwards ReachOffer leads to the offer that costs a coupon or an advert.
  static void UseUpFreeOffer() { StaffSaveData::File().Set(StaffConst::Key_Staff_FreeExtraGift_Bool, false); }
};

TEST_F(Gifts, TheNumberOnABoxDoesNotHideThePlayersFace) {
  ItemDataSystem::AddStackableItem(kPlain, 1);
  for (const float side : {-0.6f, 0.6f}) {
    Boxes().SpawnGiftItem(kPlain, 1, PlayerAt() + Vec3{side, 0.2f, 0});
    const SceneObject* badge = Boxes().giftObjDic.at(kPlain)->Object()->NeedInChildren("badge");
    // The badge must lie further out than the box's middle, on whichever side of him the box
    // stands: beyond 0.6 to the right as well as to the left.
    EXPECT_GT(std::abs(badge->Position().x - PlayerAt().x), std::abs(side)) << side;
    Boxes().RemoveGiftBox(kPlain);
  }
}

TEST_F(Gifts, OneBoxHoldsAllPacksOfAKindAndOpensThemTapByTap) {
  Earn(kPlain);
  Earn(kPlain, 1, 0.5f);
  // The second pack is already in the inventory, but its delay of 0.5 keeps it off the box for
  // now.
  EXPECT_EQ(Boxes().giftObjDic.at(kPlain)->count, 1);
  RunFor(1.3f);
  ASSERT_EQ(Boxes().giftObjDic.size(), 1);
  EXPECT_EQ(TextOf(Boxes().giftObjDic.at(kPlain)->Object()), "x2");
  KeepPicture("gift_in_house");

  WalkInto(kPlain);
  EXPECT_FALSE(HudShows());
  EXPECT_THAT(Boxes().giftObjDic, IsEmpty());
  RunFor(0.3f);
  KeepPictures("gift_closed");
  // Two packs of two skins make four cards, and the badge is empty while the last one shows.
  for (const char* badge : {"4", "3", "2", "1"}) {
    EXPECT_EQ(Badge(), badge);
    TapThrough(1);
    if (Badge() == "3") KeepPictures("gift_box");
  }
  EXPECT_EQ(Badge(), "");
  TapThrough(1);
  EXPECT_FALSE(IsOpen());
  EXPECT_TRUE(HudShows());
  EXPECT_TRUE(engine::FindControl("btnSkin"));
  EXPECT_EQ(SkinCount(), 4);
  EXPECT_EQ(ItemDataSystem::GetStackCount(kPlain), 0);
}

TEST_F(Gifts, ABoxRattlesWhileItShakesAndPopsOpen) {
  Earn(kPlain);
  WalkInto(kPlain);
  const SceneObject* model = Part("礼物/box1/tilt/model");
  for (int shake = 0; shake < 2; shake++) {
    ASSERT_TRUE(RunUntil([&] { return Sounds("宝箱待机"); }, 2));
    EXPECT_TRUE(RunUntil([&] { return Angle(model->Up(), model->Parent()->Up()) > 5; }, 0.1f));
    // The sound has to end before the next round, or the same shake would be counted twice.
    ASSERT_TRUE(RunUntil([&] { return !Sounds("宝箱待机"); }, 1));
  }
  Tap({540, 1190});
  Frames(2);
  EXPECT_TRUE(Sounds("宝箱开启"));
}

TEST_F(Gifts, ABoxStaysWhereItIsWhenAnAdvertPaysForMoreLate) {
  Earn(kPlain);
  const SceneObject* box = Boxes().giftObjDic.at(kPlain)->Object();
  const Vec3 place = box->Position();
  // Unlike Earn, this adds the pack without a box. The call below must supply the missing one and
  // leave the first where it stands.
  ItemDataSystem::AddStackableItem(kFine, 1);
  StaffView_MainUI::UINode_Gift->Function_PaidSince();
  EXPECT_EQ(box->Position(), place);
  EXPECT_EQ(Boxes().giftObjDic.size(), 2);
}

TEST_F(Gifts, OfTwoBoxesAtHisFeetBothOpen) {
  Earn(kPlain);
  Earn(kFine);
  for (const int pack : {kPlain, kFine}) Boxes().giftObjDic.at(pack)->Object()->SetPosition(PlayerAt());
  ASSERT_TRUE(RunUntil(IsOpen));
  // The skins are given when a box opens, before any card is tapped: 2 now, and 4 once the second
  // box opens by itself.
  EXPECT_EQ(SkinCount(), 2);
  TapThrough(3);
  ASSERT_TRUE(RunUntil([] { return SkinCount() == 4; }))
      << "the second box must open although he never left it";
  EXPECT_THAT(Boxes().giftObjDic, IsEmpty());
}

TEST_F(Gifts, BoxesAreNearAndApartEvenWhereLittleFloorIsFree) {
  for (const int house : {1, 2, 3, 4}) {
    SwitchTo(house);
    OpenAllRooms();
    // Boxes and paths have to be judged against furniture that already blocks the way.
    RunFor(kUntilFurnitureIsSolid);
    for (const Ref<StaffRoom> room : House()->rooms) {
      for (const Ref<StaffFurnitureNode> group : room->StaffFurnitureNodes()) {
        // He stands at the walkable point nearest to where the group is bought, so that boxes have
        // to fit around its furniture.
        PutPlayer(engine::Navigation::NearestPoint(group->UI3DBuyTrans->Position()).value());
        Frames(2);
        ExpectBoxesNearAndApart(group->GroupName());
      }
    }
    PutPlayer(engine::Navigation::NearestPoint({4.8f, 0, -2}).value());
    Frames(2);
    ExpectBoxesNearAndApart("the garden's fence");
  }
}

TEST_F(Gifts, NoBoxOpensBehindTheCurtain) {
  Earn(kPlain);
  const Vec3 box = Boxes().giftObjDic.at(kPlain)->Object()->Position();
  Hub()->ConvertScene(2);
  // He is put on the box while the house is still changing. The box must neither open nor use up
  // its pack.
  PutPlayer(box);
  ASSERT_TRUE(RunUntil([] { return Hub()->isConvertEnd; }));
  EXPECT_FALSE(IsOpen());
  EXPECT_EQ(ItemDataSystem::GetStackCount(kPlain), 1);
}

TEST_F(Gifts, ThePlainBoxNeverHoldsTheSameTwice) {
  // One pair that differs would prove little, so many packs are opened.
  for (int pack = 0; pack < 50; pack++) {
    const std::vector<int> skins = ItemDataSystem::OpenGiftBag(kPlain, /*isGet=*/false);
    ASSERT_EQ(skins.size(), 2);
    EXPECT_NE(skins[0], skins[1]);
  }
}

TEST_F(Gifts, ASkinIsNewOnlyTheFirstTime) {
  Give({kCanvasHat});
  GiftHaul haul;
  for (int pack = 0; pack < 20; pack++) haul.Open(kPlain);
  // The hat he already owns goes in first. insert() reports true only for a value not yet in the
  // set, so hat, A, A must come out as false, true, false, even within one haul.
  std::set<int> seen{kCanvasHat};
  for (size_t i = 0; i < haul.items.size(); i++) EXPECT_EQ(haul.isNew[i], seen.insert(haul.items[i]).second);
}

TEST_F(Gifts, BoxesFollowTheInventoryThroughStoriesHousesAndLaunches) {
  StaffStoryManager::Instance()->CreateStory("MultiBenifitMoney", 1);
  ASSERT_TRUE(RunUntil([] { return StaffStoryManager::IsPlaying(); }, kMaxLoadSeconds));
  Earn(kFine, 2);
  EXPECT_THAT(Boxes().giftObjDic, IsEmpty());
  StaffStoryManager::Instance()->EndStory();
  EXPECT_TRUE(RunUntil([] { return Boxes().giftObjDic.contains(kFine); }, 1))
      << "the box must not wait for the next visit";
  Earn(kPlain, 1, 0.5f);
  // Init lays out the whole inventory while the delayed box is still on its way. When that one
  // falls due it must not raise the count to 2.
  Boxes().Init();
  RunFor(0.6f);
  EXPECT_EQ(Boxes().giftObjDic.at(kPlain)->count, 1) << "the box must not be laid out twice";
  Earn(kGrand);

  const FrameBudget budget;
  // 0 stands for leaving the game and coming back, the others are houses to switch to.
  for (const int house : {2, 4, 0}) {
    if (house == 0) {
      ComeBackAfter(0);
    } else {
      SwitchTo(house);
    }
    ASSERT_EQ(Boxes().giftObjDic.size(), 3) << house;
    EXPECT_EQ(Boxes().giftObjDic.at(kFine)->count, 2);
    for (const auto& [pack, box] : Boxes().giftObjDic) {
      engine::NavPath path;  // to the box's side, because other characters don't walk through boxes
      engine::Navigation::FindPath(PlayerAt(), box->Object()->Position(), path);
      EXPECT_LT(Length(Flat(path.corners.back() - box->Object()->Position())), 0.5f);
    }
    // A box laid out at his feet would have opened at once.
    EXPECT_FALSE(IsOpen());
  }
}

TEST_F(Gifts, TheFirstOfferIsFreeAndUsesUpNoOtherBox) {
  // This pack has no box and must outlast the offer: the kPlain pack that is given away comes on
  // top of it, so the inventory still holds 1 afterwards.
  ItemDataSystem::AddStackableItem(kPlain, 1);
  ReachOffer(kFine);
  EXPECT_FALSE(Part("offer/no_thanks")->IsActive());
  EXPECT_EQ(TextOf(Part("offer/Get3Gift")), "额外获得 2 个礼包");
  EXPECT_THAT(PacksOnOffer(), ElementsAre(kPlain, kFine));
  KeepPictures("gift_offer_free");
  // Taps on the card must not dismiss the offer, which is still there to be taken.
  TapThrough(1);
  TapTwice("offer/take");
  // 2 skins from the pack and 2 from each of the two free packs make 6. The double tap must not
  // add them twice.
  EXPECT_EQ(SkinCount(), 6);
  EXPECT_EQ(ItemDataSystem::GetStackCount(kPlain), 1);
  RunFor(0.55f);
  // Four rounds for the new cards and one to close the view.
  TapThrough(5);
  EXPECT_FALSE(IsOpen());

  ComeBackAfter(0);
  // Coming back has laid out a box for the kPlain pack, which he might run into on his way to the
  // other.
  Boxes().RemoveAllGiftBox();
  ReachOffer(kFine);
  EXPECT_FALSE(Part("offer/take/获得奖励/免费")->IsActive());
  EXPECT_THAT(PacksOnOffer(), ElementsAre(kPlain, kPlain, kPlain));
  TapTwice("offer/no_thanks");
  RunFor(0.5f);
  EXPECT_TRUE(HudShows());
  // Only the 2 skins of the pack itself are added to the 6, as the offer was declined.
  EXPECT_EQ(SkinCount(), 8);
}

TEST_F(Gifts, LaterOffersCostACouponOrAWholeAdvert) {
  UseUpFreeOffer();
  GameData::AdCouponIncrease(1);
  ReachOffer(kGrand);
  EXPECT_THAT(PacksOnOffer(), ElementsAre(kFine, kFine, kFine));
  KeepPictures("gift_offer");
  EXPECT_EQ(View_GoldAndDiamondUI::Instance()->Need<engine::CanvasGroup>()->Alpha(), 1)
      << "the window hides the coupons that the offer costs";
  TapTwice("offer/take");
  // The pack's 2 skins and three packs of 2 make 8, and the double tap takes only the one coupon
  // there is.
  EXPECT_EQ(SkinCount(), 8);
  EXPECT_EQ(GameData::CurrAdCoupon(), 0);
  Ui().HideAllPopUI();
  Frames(2);
  EXPECT_TRUE(HudShows());

  ReachOffer(kGrand);
  // An advert that was cancelled or failed pays nothing, but the offer has to stay open for
  // another try.
  for (const Outcome outcome : {Outcome::Cancelled, Outcome::Failed}) WatchAdvert("offer/take", outcome);
  EXPECT_EQ(SkinCount(), 10);
  WatchAdvert("offer/take", Outcome::Earned);
  // The 10 skins grow by three packs of 2, and those six cards are what the badge then counts.
  EXPECT_EQ(SkinCount(), 16);
  EXPECT_EQ(Badge(), "6");
}

TEST_F(Gifts, AQuitAtAnyStepLosesAndDoublesNothing) {
  UseUpFreeOffer();
  // The cases run in this order for a reason: "paid" spends the only coupon, so that in "advert"
  // the same taps have to start an advert.
  GameData::AdCouponIncrease(1);
  const struct {
    const char* step;
    std::function<void()> play;
    int skins;
  } cases[] = {
      {"closed",
       [&] {
         Earn(kFine);
         WalkInto(kFine);
       },
       2},
      {"opening",
       [&] {
         Earn(kFine);
         WalkInto(kFine);
         Tap({540, 900});
       },
       2},
      {"offer", [&] { ReachOffer(kFine); }, 2},
      {"paid",
       [&] {
         ReachOffer(kFine);
         TapTwice("offer/take");
       },
       8},
      {"advert",
       [&] {
         ReachOffer(kFine);
         TapTwice("offer/take");
         RunFor(1);
       },
       2},
  };
  for (const auto& [step, play, skins] : cases) {
    // Skins pile up from case to case, so only the growth is compared.
    const int before = SkinCount();
    play();
    ComeBackAfter(0);
    EXPECT_EQ(SkinCount() - before, skins) << step;
    // The opened pack has left the inventory, so no box may come back for it.
    EXPECT_THAT(Boxes().giftObjDic, IsEmpty()) << step;
  }
}

TEST_F(Gifts, ASingleSkinLeadsToTheWardrobe) {
  Give({kTopHat});
  StaffView_MainUI::UINode_Gift->Show(kTopHat, true);
  TapThrough(1);
  EXPECT_TRUE(IsOpen());
  RunFor(0.3f);
  // This tap lies well away from the card. It closes the view and leads to the wardrobe, whereas
  // the taps on the card left it open.
  Tap({540, 300});
  EXPECT_FALSE(IsOpen());
  EXPECT_TRUE(Wardrobe().Object()->IsActive());
  Ui().CloseChangeSkin();
  EXPECT_TRUE(RunUntil(HudShows));
}

}  // namespace
