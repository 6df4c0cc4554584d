/*
 * Plays the wardrobe through simulated touches and reads back what its lists show. The constructor
 * enters the game and waits, so a test body starts in the running scene; it can then give skins
 * through the item data, open the wardrobe from the HUD and pick cards by their place in the list.
 * The void helpers check each step with ASSERT_TRUE, which leaves only the helper itself: the
 * calling test or helper runs on after a failed step.
 */
#pragma once

#include "characters/staff_role_generator.h"
#include "engine/host/screen.h"
#include "engine/interface/scroll_view.h"
#include "engine/interface/text.h"
#include "staff/wardrobe/staff_change_skin_stage.h"
#include "staff/wardrobe/staff_ui_skin_node.h"
#include "staff/wardrobe/staff_view_change_skin.h"
#include "state/save/equipment_manager.h"
#include "state/save/item_data_system.h"
#include "support/shopping_test.h"

// The wardrobe in the cottage, used with the finger.
class WardrobeTestBase : public ShoppingTestBase {
 protected:
  // Entries without a number count on from the one before: kStripedHat is 11108 and kGardenTop is
  // 11210. A new entry put between them shifts those that follow.
  enum Skin {
    kCanvasHat = 11107,
    kStripedHat,
    kTopHat = 11112,
    kCanvasTop = 11207,
    kStripedTop,
    kWorkTop,
    kGardenTop,
    kTailcoat = 11212,
    kFineTrousers = 11312,
    kCanvasShoes = 11406,
    kFineShoes = 11411,
    kDungarees = 12101,
  };

  WardrobeTestBase() { EnterAndWait(); }

  static StaffView_MainUI& Ui() { return *StaffView_MainUI::Instance(); }
  static StaffView_ChangeSkin& Wardrobe() { return *StaffView_MainUI::View_ChangeSkin; }
  static StaffChangeSkinStage& Stage() { return *Hub()->changeSkinStage; }
  static void Give(const std::vector<int>& skins) { ItemDataSystem::AddStackableItemList(skins); }
  static std::vector<int> AllSkins() { return ItemDataSystem::GetTypeItems(ItemTypeEnum::皮肤); }
  static void MeetCompanion() {
    StaffSaveData::SaveFunctionUnlock(EFunction::女友系统);
    Hub()->CreateFriends();
  }

  // Keeps the order of the cards, so an index into the result for the wardrobe's list is also the
  // place that OpenCard and WearCard take, counted from 0.
  static std::vector<int> SkinsOn(const SkinCardList* list) {
    std::vector<int> skins;
    for (const Ref<StaffUI_SkinNode>& card : list->skinNodes) skins.push_back(card->skinId);
    return skins;
  }
  static bool Shows(const Component& view, std::string_view path) {
    return view.Object()->NeedChild(path)->IsActive();
  }

  // Taps the control, and waits until the window that it opens is at rest.
  void Use(std::string_view control) {
    ASSERT_TRUE(TapOn(control)) << "no finger can reach " << control;
    RunFor(0.35f);
  }
  void TapTwice(std::string_view control) {
    ASSERT_TRUE(engine::FindControl(control)) << control;
    // The point is taken once, before the first tap, so the second tap lands on the same spot even
    // if the control has moved or gone by then.
    const Vec2 point = *engine::TapPointOf(engine::FindControl(control));
    Tap(point);
    Tap(point);
  }
  void Swipe(Vec2 from, Vec2 offset) {
    constexpr int kSteps = 10;
    Press(from);
    // The factor 1.0f makes the division fractional: step 3 of 10 drags to 0.3 of the offset. In
    // whole numbers, each step but the last would stay at the start.
    for (int step = 1; step <= kSteps; step++) DragTo(from + offset * (1.0f * step / kSteps));
    Release();
  }

  void OpenWardrobe() {
    Ui().HideMainUI().Release();  // hides and shows the HUD, so that it notices the new skins
    Frames();
    Use("btnSkin");
  }
  void RelaunchToWardrobe() {
    Relaunch();
    EnterAndWait();
    OpenWardrobe();
  }
  void OpenCard(int place) {
    ASSERT_TRUE(TapOn(Wardrobe().list->skinNodes.at(place)->Object()));
    RunFor(0.25f);
  }
  void WearCard(int place) {
    OpenCard(place);
    ASSERT_TRUE(TapOn("btn_wear"));
    // Wearing counts as done once btn_album can be found, however long that takes up to
    // kMaxLoadSeconds.
    ASSERT_TRUE(RunUntil([] { return engine::FindControl("btn_album"); }, kMaxLoadSeconds));
  }

  // Saves a picture for each of a phone, a tall phone and a tablet.
  void KeepPictures(std::string_view name) {
    if (!PicturesAreKept()) return;
    for (const glm::ivec2 size : {glm::ivec2(1080, 2400), {1536, 2048}, {1080, 1920}}) {
      // The last size stays set, so a test that keeps pictures goes on at 1080 x 1920 afterwards.
      engine::Screen::SetSize(size.x, size.y);
      Frames(2);
      KeepPicture(Concat(name, "_", size.x, "x", size.y));
    }
  }
};
