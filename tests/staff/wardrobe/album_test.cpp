/*
 * Checks the album of collected skins and the rewards it pays in stages. OpenWith hands out skins
 * and goes through the wardrobe into the album; a claim there is paid for with an advert or a
 * coupon. A claim by advert starts a wait before the next one, a claim by coupon does not. Claimed
 * reads the paid stages from the save, so the tests see what would outlast a relaunch.
 */
#include "engine/graphics/graphics.h"
#include "engine/host/display.h"
#include "engine/input/input.h"
#include "engine/interface/image.h"
#include "framework/tessel/res.h"
#include "staff/wardrobe/skin_picture.h"
#include "staff/wardrobe/staff_view_skin_manual_panel.h"
#include "state/ad_manager.h"
#include "state/save/skin_manual_system.h"
#include "support/wardrobe_test.h"

namespace {

using engine::AdvertOutcome;

// The stages need 4, 8, 12, 16, 20, 25 and 30 skins; the first pays 10 coins, the second 500 gold.
class AlbumTest : public WardrobeTestBase {
 protected:
  static StaffView_SkinManualPanel& Album() { return *StaffView_MainUI::View_SkinManual; }
  static int Claimed() { return StaffSaveData::File().Get<int>(SkinManualSystem::SkinManualRewardStage, 0); }

  void OpenWith(int skins) {
    std::vector<int> all = AllSkins();
    // The number must not exceed that of all skins, or resize would fill the list up with id 0.
    all.resize(skins);
    Give(all);
    OpenWardrobe();
    Use("btn_album");
  }
  // Sets the outcome before the tap and then waits past the end of the advert. The second tap of
  // TapTwice must not lead to a second claim.
  void Watch(AdvertOutcome outcome) {
    Adverts().outcome = outcome;
    TapTwice("btn_claim");
    RunFor(engine::DesktopAdverts::kSeconds + 0.5f);
  }
};

TEST_F(AlbumTest, ShowsTheCollectedFirstAndPaysNothingBeforeTheFirstStage) {
  Give({kCanvasShoes, kCanvasHat, kDungarees});
  ItemDataSystem::RemoveStackableItem(kCanvasHat, 1);  // given away, but it still counts as collected
  OpenWith(0);
  std::vector<std::string> names;
  for (const SkinPicture* picture : Album().skinRoot->GetAllInChildren<SkinPicture>())
    names.push_back(picture->caption->GetText());
  // Not the order in which they were given, so the album sorts them itself. Only the three
  // collected ones come back here, though skinRoot has further children.
  EXPECT_THAT(names, ElementsAre("背带连体衣", "帆布鞋", "帆布帽"));
  EXPECT_FALSE(Album().skinRoot->Child(2)->NeedChild("cover")->IsActive());
  const SceneObject* last = Album().skinRoot->Children().back();
  // A skin not yet collected stays covered, but the cover already shows the colour of its rarity.
  EXPECT_EQ(last->NeedChild("cover/lip")->Need<engine::Image>()->Colour(),
            ItemDataSystem::GetRarityColor(
                ItemDataSystem::GetSkinQuality(SkinManualSystem::GetSkinManual().back())));
  EXPECT_EQ(Album().skinCollectText->GetText(),
            Concat("3/", ItemDataSystem::GetTypeItems(ItemTypeEnum::皮肤).size()));
  EXPECT_EQ(Album().rewardProgressText->GetText(), "3/4");
  // With an advert ready, only the missing fourth skin can be the reason for the refusal below.
  AdManager::AdLoadHandler->Raise(true);
  EXPECT_FALSE(TapOn("btn_claim"));
  KeepPictures("album_empty");

  engine::ScrollView& view = *Album().NeedInChildren<engine::ScrollView>();
  Swipe({540, 900}, {0, 300});
  RunFor(2);
  const float dragged = view.NormalizedPosition().y;
  EXPECT_LT(dragged, 0.8f);
  engine::Input::FeedWheel(1);
  Frames();
  EXPECT_GT(view.NormalizedPosition().y, dragged);

  Ui().HideAllPopUI();
  RunFor(0.3f);
  EXPECT_TRUE(engine::FindControl("btnPlay")) << "both the album and the wardrobe must be closed";
}

TEST_F(AlbumTest, ItsIconsAreDrawnOneEachFrame) {
  Give(AllSkins());
  OpenWardrobe();
  Use("btn_album");
  ASSERT_TRUE(RunUntil(
      [] {
        return std::ranges::all_of(
            AllSkins(), [](int id) { return Res::CheckRes(ItemDataSystem::GetSkinSpritePath(id)); });
      },
      kMaxLoadSeconds));
  // All sprites are loaded by now, so only the drawing of the icons sets the pace from here on.
  Frames(2);
  int icons = 0;
  for (int frame = 0; frame < 60; frame++) {
    engine::Display::DrawDry();
    icons += engine::Graphics::LastFrame().pictures;
    EXPECT_LE(engine::Graphics::LastFrame().pictures, 1);
  }
  EXPECT_GE(icons, 12);
  // Once the icons are done, they must not be drawn again while nothing changes.
  EXPECT_EQ(engine::Graphics::LastFrame().pictures, 0);
}

TEST_F(AlbumTest, OnlyAWatchedAdvertPaysAndThenTheNextClaimWaits) {
  OpenWith(12);
  KeepPictures("album");
  // Neither of the two unpaid adverts may start the wait, or the next Watch would find no button
  // to tap.
  Watch(AdvertOutcome::Cancelled);
  Watch(AdvertOutcome::Failed);
  EXPECT_EQ(Claimed(), 0);
  Watch(AdvertOutcome::Earned);
  EXPECT_EQ(Claimed(), 1);
  EXPECT_EQ(StaffSaveData::CurrCoins(), 10u);
  EXPECT_THAT(Album().videoCDObj->NeedInChildren<engine::Text>()->GetText(), HasSubstr("00:5"));
  EXPECT_FALSE(TapOn("btn_claim"));
  KeepPicture("album_cooldown");

  Use("View_SkinManual/close");
  EXPECT_FALSE(Shows(Wardrobe(), "controls/btn_album/dot"));
  // Together with the seconds already gone since the advert, this ends the wait of about a minute.
  Time::Skip(59);
  Frames(2);
  EXPECT_TRUE(Shows(Wardrobe(), "controls/btn_album/dot"));
  Use("btn_album");
  const uint64_t gold = SavedGold();
  Watch(AdvertOutcome::Earned);
  EXPECT_EQ(SavedGold(), gold + 500);
  Time::Skip(59);
  RunFor(1.1f);
  EXPECT_TRUE(engine::FindControl("btn_claim")) << "the wait must also end while the album is open";
}

TEST_F(AlbumTest, AQuitDuringTheAdvertPaysNothingAndOneAfterItPaysOnce) {
  OpenWith(4);
  Use("btn_claim");
  // Quits while the advert is still running, so nothing may have been recorded. The second
  // relaunch comes as soon as the claim is in the save, and must neither lose the coins nor pay
  // them twice.
  RelaunchToWardrobe();
  EXPECT_EQ(Claimed(), 0);
  Use("btn_album");
  Use("btn_claim");
  ASSERT_TRUE(RunUntil([] { return Claimed() == 1; }));
  RelaunchToWardrobe();
  Use("btn_album");
  EXPECT_EQ(StaffSaveData::CurrCoins(), 10u);
  EXPECT_FALSE(TapOn("btn_claim"));
}

TEST_F(AlbumTest, CouponsClaimWithoutAWaitUntilTheyRunOut) {
  GameData::AdCouponIncrease(6);
  OpenWith(30);
  KeepPictures("album_full");
  // The progress is measured against the next unpaid stage, not the highest one reached: 30 skins,
  // but the stage of 4 is still to be claimed.
  EXPECT_EQ(Album().rewardProgressText->GetText(), "30/4");
  // Six coupons pay for six of the seven stages, which leaves the last one to an advert.
  for (int stage = 0; stage < 6; stage++) Use("btn_claim");
  EXPECT_EQ(Claimed(), 6);
  EXPECT_EQ(GameData::CurrAdCoupon(), 0u);
  EXPECT_EQ(ItemDataSystem::GetStackCount(101), 3);
  EXPECT_TRUE(Album().Obj_Ads->IsActive() && !Album().Obj_AdsCouponsConsume->IsActive());

  Watch(AdvertOutcome::Earned);
  EXPECT_EQ(StaffSaveData::CurrCoins(), 80u);
  EXPECT_FALSE(Album().button_RootTs->IsActive() || Album().videoCDObj->IsActive());
  EXPECT_EQ(Album().rewardProgressText->GetText(), "30/30");
  KeepPicture("album_done");
}

}  // namespace
