/*
 * Scripts the opening stories as coroutines on top of StaffStoryBase. Each one takes the player,
 * plays its scene unless IsResumed() is true, and then leads to one last step: the Play button, a
 * purchase or a parcel. Clear() hands back what the story had taken over, and End() also reports
 * the end to StaffStoryManager. Code after Clear() can therefore still wait for something, but
 * must no longer move the actors.
 */
#include "staff/stories/first_days_stories.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/routines/tween.h"
#include "sdk/analytics.h"
#include "staff/house/staff_behaviours.h"
#include "staff/people/staff_ai_move.h"
#include "staff/shop/staff_ui_gift.h"
#include "staff/stories/staff_story_manager.h"
#include "staff/views/staff_ui_button_down_prop.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/game_config.h"

namespace {

constexpr float kTakenUp = 0.2f;  // seconds in which the parcel shrinks away

Ref<SceneObject> PlayButton() { return StaffView_MainUI::UI_ButtonDownProp->btnPlay; }

}  // namespace

void StaffStory_1::Describe(Type<StaffStory_1>& type) {
  type.Extends<StaffStoryBase>();
  type.Fields<&StaffStory_1::npc, &StaffStory_1::car, &StaffStory_1::templateKey,
              &StaffStory_1::templateDoorParticle, &StaffStory_1::positionCar_1, &StaffStory_1::positionCar_2,
              &StaffStory_1::positionMajor_1, &StaffStory_1::dialogList_1, &StaffStory_1::positionMajor_2,
              &StaffStory_1::positionNpc_2, &StaffStory_1::dialogList_2, &StaffStory_1::positionNpc_3,
              &StaffStory_1::dialogList_3>();
}
DESCRIBED(StaffStory_1);

Routine StaffStory_1::Start_StorySequence() {
  const Actor role = TakePlayer(Part::Walks);
  // A resumed story hides the car and the npc and puts the player on positionMajor_2, the marker
  // where Arrive() would have left them.
  if (IsResumed()) {
    SetShown({car, npc}, false);
    Place(role, positionMajor_2, kToCamera);
  } else {
    co_await Arrive(role);
  }
  co_await Guide(PlayButton());
  Clear();
}

Routine StaffStory_1::Arrive(Actor role) {
  // The npc doesn't come from Take(), which adds walkers by itself. It needs one here before
  // IsWave, WalkInLine() and Walk() can use it.
  AddWalker(npc, ESex::男);
  const std::vector<Passenger> guest{{role, positionMajor_1}};
  co_await ArriveByCar(car, positionCar_1, guest);
  co_await Seconds(1);
  GetOut(guest);
  // Only the npc turns, because the player is still walking away from the car. Face() has to wait
  // until SeeOff() has seen the player stand.
  HalfTurnTo(npc, role);
  WalkerOf(npc)->IsWave = true;
  // Runs beside the script, so the wave goes on while the car already drives off.
  Delay(this, 2, [this] { WalkerOf(npc)->IsWave = false; });
  co_await Seconds(1);
  co_await SeeOff(car, positionCar_2, role);
  Face(npc, role);
  co_await Say(dialogList_1, role, npc);

  co_await KeyAndDoor(templateKey, templateDoorParticle);
  co_await WalkInLine(npc, positionNpc_2, role, positionMajor_2);
  Face(npc, role);
  co_await Say(dialogList_2, role, npc);

  // Nobody waits for this walk: the npc is still on the way when the player turns round and the
  // last talk begins.
  Walk(npc, positionNpc_3);
  co_await Seconds(1);
  // The camera looks along kForward, so a point one unit back lies on its side. With kForward as
  // +z the offset is (0, 0, -1), which YawTowards() turns into 180 degrees.
  TurnTo(role, role->Position() - kForward);
  co_await Say(dialogList_3, role, npc);
}

void StaffStory_2::Describe(Type<StaffStory_2>& type) {
  type.Extends<StaffStoryBase>();
  type.Fields<&StaffStory_2::positionMajor_1, &StaffStory_2::dialogList_1>();
  type.Receives(StaffEventName::On_Show_Furniture_BuyUI, &StaffStory_2::TryShowChooseList);
}
DESCRIBED(StaffStory_2);

Routine StaffStory_2::Start_StorySequence() {
  const Actor role = TakePlayer(Part::Walks);
  if (IsResumed()) {
    Place(role, positionMajor_1.endPositions, kToCamera);
    co_await Seconds(kFirstFrames);
  } else {
    Place(role, positionMajor_1.startPosition, kToCamera);
    co_await Seconds(kBeforeFirstLine);
    // The player is both speakers, which makes this a monologue.
    co_await Say(dialogList_1, role, role);
    Walk(role, positionMajor_1.endPositions);
    co_await WaitFor(role);
    TurnTo(role, role->Position() - kForward);
  }
  // The argument is false in one case only: a resumed story outside hotel mode.
  co_await GuideFirstPurchase(*ABTestSetting::IsHotelMode || !IsResumed());
  if (*ABTestSetting::IsHotelMode) Analytics::LogEvent("新手引导", {{"label", "建筑地板"}, {"step", 4}});

  co_await Seconds(0.5f);
  // Without this hold, the player could tap Play while the camera moves back.
  const HudHold hud = StaffView_MainUI::Instance()->HideMainUI();
  // Releases the hold from Init(). The hold above is already taken, so the HUD stays hidden
  // without a gap.
  Clear();
  co_await CameraBack();
  const Ref<StaffStoryManager> stories = StaffStoryManager::Instance();
  const int next = stories->RefreshStoryStatus();
  if (next == stories->currentStoryID) {
    End();  // nothing was bought, so `next` is this same story, which must not start again at once
  } else {
    stories->TryStartNewStory(next);
  }
}

void StaffStory_3::Describe(Type<StaffStory_3>& type) {
  type.Extends<StaffStoryBase>();
  type.Fields<&StaffStory_3::dialogList_1>();
}
DESCRIBED(StaffStory_3);

Routine StaffStory_3::Start_StorySequence() {
  // With Part::Stands, Take() adds no walker. This story may turn the player, but must not call
  // Walk().
  const Actor role = TakePlayer(Part::Stands);
  TurnTo(role, role->Position() - kForward);
  if (!IsResumed()) {
    co_await Seconds(kBeforeFirstLine);
    co_await Say(dialogList_1, role, role);
  }
  co_await Guide(PlayButton());
  Clear();
}

void StaffStory_4::Describe(Type<StaffStory_4>& type) {
  type.Extends<StaffStoryBase>();
  type.Fields<&StaffStory_4::giftBagId, &StaffStory_4::giftBagObj, &StaffStory_4::positionMajor_1,
              &StaffStory_4::dialogList_1>();
}
DESCRIBED(StaffStory_4);

Routine StaffStory_4::Start_StorySequence() {
  const Actor role = TakePlayer(Part::Walks);
  SetShown({giftBagObj}, true);
  Place(role, IsResumed() ? positionMajor_1.endPositions : positionMajor_1.startPosition, kToCamera);
  if (IsResumed()) LookAt(role, giftBagObj);
  co_await Seconds(0.3f);
  if (!IsResumed()) {
    Walk(role, positionMajor_1.endPositions);
    co_await WaitFor(role);
    TurnTo(role, giftBagObj->Position() - kForward);  // not straight at it, or the face would be hidden
    co_await Say(dialogList_1, role, role);
  }
  ShowGiftView();
  // Comes before the wait, so that the HUD and the player are already given back while the gift
  // view is open.
  Clear();

  // If the parcel contains new clothes, RefreshSkinBtn ends this story. Otherwise the story ends here.
  co_await Until([] { return !StaffView_MainUI::UINode_Gift->Object()->IsActiveSelf(); });
  // Its inner Clear() finds an empty list and does nothing more.
  End();
}

void StaffStory_4::ShowGiftView() {
  // Not awaited: the gift view opens while the parcel is still shrinking.
  engine::Tween::Scale(giftBagObj, kZero, kTakenUp);
  StaffGiftManager::Instance()->ShowGiftUIAfterGet(giftBagId, 1, /*isFromGiftTrigger=*/false);
}
