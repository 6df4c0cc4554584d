// Stories, tasks and windows that interrupt the house while it is busy with something else.
#include "bridges/msg_greenhold_to_staff.h"
#include "characters/staff_touch_joystick.h"
#include "engine/cameras/virtual_camera.h"
#include "engine/host/screen.h"
#include "framework/tag_layer.h"
#include "staff/house/staff_virtual_camera_manager.h"
#include "staff/people/staff_ai_move.h"
#include "staff/people/staff_friend_ctr.h"
#include "staff/stories/staff_story_base.h"
#include "staff/stories/staff_story_manager.h"
#include "support/shopping_test.h"

namespace {

using Cameras = StaffVirtualCameraManager;

// The counter is static, so it can still be read after the component has gone with its scene.
class Listener : public Component {
 public:
  static inline int calls = 0;
  void OnUnlocked() { calls++; }
};

// Its sequence ends at once. It exists only so that the story manager has a current story while
// the test itself plays the steps.
class StoryWithoutScript : public StaffStoryBase {
  Routine Start_StorySequence() override { co_return; }
};

// Each test starts from a launch with 5000 gold, interrupts something, and mostly ends in
// ExpectAllGivenBack.
class HouseInterruptions : public ShoppingTestBase {
 protected:
  HouseInterruptions() { LaunchWithGold(5000); }

  static StaffView_MainUI& Ui() { return *StaffView_MainUI::Instance(); }

  // Waits for the HUD and the joystick first, then one more second for animations to end. Only
  // then are the controls, both borrowed cameras and the gold display compared with the normal
  // state.
  void ExpectAllGivenBack() {
    EXPECT_TRUE(RunUntil([] { return HudShows() && StaffTouchJoystick::CanTouch(); }));
    RunFor(1);
    EXPECT_TRUE(engine::FindControl("btnPlay"));
    EXPECT_TRUE(Ui().Object()->NeedInChildren("UI_TopProgressBar")->IsActive());
    EXPECT_TRUE(StaffView_MainUI::TempBuyFurnitureGuideUILayer->IsActive());
    EXPECT_FALSE(Hub()->roleLogic->vcam_guide->Object()->IsActive());
    EXPECT_FALSE(Hub()->roleLogic->vcam_furniture->Object()->IsActive());
    EXPECT_EQ(ShownGold(), SavedGold());
  }
};

TEST_F(HouseInterruptions, AStoryLeadsThroughTheFirstPurchaseWithTheHudAway) {
  StaffStoryManager::Instance()->currentStory = Spawn("{}")->Add<StoryWithoutScript>();
  StaffStoryManager::Instance()->currentStoryID = StaffStoryManager::kFirstPurchaseStory;
  StaffFurnitureNode* floor = Group(kLiving, kFloor);
  // Remembered before the tip is lent, since moving it to another parent and layer changes both
  // values.
  const Vec3 size = floor->btnTip->LocalScale(), place = floor->btnTip->LocalPosition();
  // The HUD stays away until this hold is released further down, even though a purchase happens in
  // between.
  const HudHold story = Ui().HideMainUI();
  Cameras::ActiveStaffGuideLookAtObject(floor->uiTipsPos3D, {}, /*canNotOperate=*/false);
  RunFor(1);
  ASSERT_FALSE(Bubble(floor));

  SceneObject* tip = floor->LendTip();
  tip->SetParent(Ui().Object()->NeedChild("GreenholdMataUi"));  // as the guiding finger does
  tip->SetLayerOfSubtree(TagLayer::layer_UI());
  tip->SetLocalPosition(kZero);
  // The refresh must make the bubble appear under its new parent although the HUD is hidden.
  Hub()->RefreshBuyTip();
  RunFor(0.5f);
  ASSERT_TRUE(Bubble(floor));
  EXPECT_NEAR(tip->LocalScale().x, 1, 0.01f) << "it must be as large as in the world";
  OpenChoice(floor);

  tip->SetLayerOfSubtree(TagLayer::layer_UI_3D());
  // The tip goes back without keeping its world transform, so the remembered local place and size
  // are set afterwards. RevertTipBtn comes last, when everything is as it was before the loan.
  tip->SetParent(House()->btnTipsParent, /*keepWorld=*/false);
  tip->SetLocalPosition(place);
  tip->SetLocalScale(size);
  floor->RevertTipBtn();
  RunFor(0.5f);
  EXPECT_FALSE(Bubble(floor));
  ASSERT_TRUE(TapOn("card1/btn_select"));
  RunFor(0.5f);
  story.Release();
  Cameras::UnActiveStaffGuideVcam({});  // drops the callback with which the furniture choice shows the HUD
  StaffStoryManager::Instance()->currentStory = nullptr;
  ExpectAllGivenBack();

  StepTo(floor);
  ASSERT_TRUE(Bubble(floor));
  EXPECT_EQ(tip->LocalScale(), size);
  OpenChoice(floor);
}

TEST_F(HouseInterruptions, AVanishingTipTakesNoTap) {
  // The point is taken while the tip is still visible. The hold is kept in a variable, so the HUD
  // stays hidden during the tap, and no gold may flow.
  const Vec2 tip = TipPoint(Group(kLiving, kFloor));
  const HudHold hold = Ui().HideMainUI();
  Tap(tip);
  RunFor(0.3f);
  EXPECT_EQ(ShownGold(), 5000);
}

TEST_F(HouseInterruptions, ClosingAllWindowsOverAChoiceTakesItsPreviewBack) {
  OpenChoice(Group(kLiving, kFloor));
  ASSERT_TRUE(TapOn("card3/normal"));
  Ui().HideAllPopUI();
  ExpectAllGivenBack();
  EXPECT_EQ(Group(kLiving, kFloor)->usingIndex(), 0);
  EXPECT_EQ(SavedGold(), 5000);
}

TEST_F(HouseInterruptions, ARoomOpensEvenIfAStoryTakesTheCamera) {
  // The story cuts in shortly after the camera sets off, by way of the guide or the dialogue
  // camera, or much later in the trip.
  const struct {
    float after;  // seconds until the story takes the camera
    bool dialog;
  } cases[] = {{0.2f, false}, {0.2f, true}, {3.5f, true}};
  for (const auto& one : cases) {
    SCOPED_TRACE(House()->curLockRoomId);
    // Each round opens the next room. The id is kept because curLockRoomId moves on once the
    // experience is counted.
    const int room = House()->curLockRoomId;
    StaffSaveData::AddExp(StarsToOpen(room));
    ASSERT_TRUE(House()->RefreshExp(kZero, /*isInit=*/false));
    // Touch being switched off marks the start of the camera's trip, and the delay of the case
    // counts from there.
    ASSERT_TRUE(RunUntil([] { return !StaffTouchJoystick::CanTouch(); }));
    RunFor(one.after);
    bool back = false;
    if (one.dialog) {
      Cameras::ActiveStaffDialogLookAtObject(kOne, {});
    } else {
      Cameras::ActiveStaffGuideLookAtObject(kOne, {}, /*canNotOperate=*/true);
    }
    // Long enough for the room's own camera trip to try to go on, which must not pull the view
    // away from the story.
    RunFor(4);
    EXPECT_NEAR(Distance(*Cameras::lastLookAtPos, kOne), 0, 0.01f)
        << "the camera must stay with the story that took it";
    if (one.dialog) {
      Cameras::UnActiveStaffDialogVcam([&] { back = true; });
    } else {
      Cameras::UnActiveStaffGuideVcam([&] { back = true; });
    }
    ExpectAllGivenBack();
    // Checked only now, because the callback may come some frames after the camera is released.
    EXPECT_TRUE(back);
    EXPECT_FALSE(House()->rectRoomLockParent->FindChild(Concat("Tip_Lock_", room)));
  }
}

TEST_F(HouseInterruptions, AfterAStorysWalkEverybodyHasHisOwnPaceAgain) {
  StaffSaveData::UnlockRoleFriends(1);
  Hub()->CreateFriends();
  Frames(2);
  for (StaffRoleBase* role : {Hub()->GetMasterRole(), Hub()->GetFriendRole()}) {
    // The walker runs at half this pace, so a story that left its speed behind would be noticed.
    // The comparison is exact, for the player and the companion alike.
    const float own = role->moveCtr()->MoveSpeed();
    role->StartStory_Move();
    StaffAIMove* walker = role->Object()->Add<StaffAIMove>()->Init(role->DisplaySex())->SetSpeed(own / 2);
    Frames(2);
    Destroy(walker);
    role->EndStory_Move();
    EXPECT_EQ(role->moveCtr()->MoveSpeed(), own);
  }
}

TEST_F(HouseInterruptions, TheChoiceComesBackAfterTheScreenChangedWhileItLeft) {
  // Replaces the launch made by the constructor.
  LaunchWithGold(1000);
  const auto open = [&](const StaffFurnitureNode* group, int index) {
    StaffView_MainUI::Instance()->ShowFurnitureChoose(kLiving, index, group->SubFurnitureCount(),
                                                      group->GroupName(), group->GetBuyFurnitureNameArray());
    RunFor(1);
  };
  open(Group(kLiving, kFloor), kFloor);
  ASSERT_TRUE(TapOn("card1/btn_select"));
  RunFor(0.25f);
  // The size changes a quarter of a second after the purchase, while the window is still sliding
  // out. The next choice must nevertheless offer its button.
  engine::Screen::SetSize(1080, 2400);
  ASSERT_TRUE(RunUntil(HudShows));
  open(Group(kLiving, kWalls), kWalls);
  EXPECT_TRUE(engine::FindControl("card1/btn_select"));
}

TEST_F(HouseInterruptions, GoldThatIsStillFlyingWhenTheHouseChangesCanBeSpent) {
  Msg_GreenholdToStaff::GoldIncrease(300);
  Msg_GreenholdToStaff::GoldIncrease(40, std::nullopt, 0.5f);
  RunFor(0.2f);
  // Both gifts are still on their way after 0.2 seconds. They must arrive in full: 5000 + 300 + 40
  // = 5340.
  SwitchTo(2);
  RunFor(2);
  EXPECT_EQ(SavedGold(), 5340);
  EXPECT_EQ(ShownGold(), 5340);
}

TEST_F(HouseInterruptions, AListenerOfTheSaveEndsWithItsScene) {
  Listener::calls = 0;
  StaffSaveData::onSkinExchangeUnlocked->emplace(Spawn("{}")->Add<Listener>(), &Listener::OnUnlocked);
  StaffSaveData::SaveFunctionUnlock(EFunction::皮肤兑换系统);
  // Entering again ends the scene that owns the listener. The second unlock must then pass it by:
  // 0 calls would mean it never listened, 2 that it outlived its scene.
  EnterAndWait();
  StaffSaveData::SaveFunctionUnlock(EFunction::皮肤兑换系统);
  EXPECT_EQ(Listener::calls, 1);
}

}  // namespace
