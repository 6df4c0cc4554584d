/*
 * Plays the stories that introduce a feature: the couple talk, then Guide points the player to a
 * button or to the letter at the mailbox. StaffStoryTalk::Start_StorySequence holds the plain
 * course, and the Present methods supply what comes after its talk. StaffStory_ReadyToHouse4 and
 * StaffStory_SpecialLevel have courses of their own, with walks and camera moves. Where a story
 * hides or blocks a control that the player needs later, OnClear gives it back.
 */
#include "staff/stories/feature_stories.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/physics/collider.h"
#include "staff/house/staff_behaviours.h"
#include "staff/house/staff_scene.h"
#include "staff/house/staff_virtual_camera_manager.h"
#include "staff/shop/game_buff_handler.h"
#include "staff/stories/staff_story_dialog.h"
#include "staff/views/staff_hud_panels.h"
#include "staff/views/staff_ui_button_down_prop.h"
#include "staff/views/staff_ui_special_order_button.h"
#include "staff/views/staff_view_main_ui.h"
#include "staff/wardrobe/staff_view_change_skin.h"
#include "state/save/staff_save_data.h"

namespace {

using engine::Animator;

constexpr float kUntilExchangeShows = 1.1f;  // the exchange's lock is animated first
constexpr Vec3 kLetterScale{1.3f, 1.8f, 1};
constexpr float kLetterEarly = 0.1f;  // the letter appears this long before the end of the mailbox's clip

Ref<SceneObject> HouseTaskButton() { return StaffView_MainUI::UI_ButtonDownProp->btnTaskAchieve_boughtHouse; }

Ref<StaffUI_SpecialOrderButton> MailEntrance(const StaffScene& house) {
  // The argument true lets it find a button that is switched off. GuideToLetter relies on this, as
  // the entrance is inactive by then.
  return house.MailBoxTrans->NeedInChildren<StaffUI_SpecialOrderButton>(true);
}

void SetTappable(Ref<SceneObject> sign, bool tappable) {
  // A tap can arrive through the canvas or through a collider, so both are set to the same state.
  sign->GetOrAdd<engine::CanvasGroup>()->SetCatchesTouches(tappable);
  for (Collider* box : sign->GetAllInChildren<Collider>(true)) box->SetEnabled(tappable);
}

}  // namespace

void StaffStoryTalk::Describe(Type<StaffStoryTalk>& type) {
  type.Extends<StaffStoryBase>();
  type.Fields<&StaffStoryTalk::positionMajor_1, &StaffStoryTalk::positionNpc_1,
              &StaffStoryTalk::dialogList_1>();
}
DESCRIBED(StaffStoryTalk);
DESCRIBED(StaffStory_ReadyToHouse2);
DESCRIBED(StaffStory_ReadyToHouse3);
DESCRIBED(StaffStory_MultiBenifitMoney);
DESCRIBED(StaffStory_UnlockGameShop);
DESCRIBED(StaffStory_UnlockSkinMix);

Routine StaffStoryTalk::Start_StorySequence() {
  const Actor npc = TakeCompanion(TheirPart()), role = TakeMaster(TheirPart());
  Place(role, positionMajor_1, kToCamera);
  Place(npc, positionNpc_1);
  CutToPair(role, npc);
  co_await Seconds(kFirstFrames + kBeforeFirstLine);
  co_await Say(dialogList_1, role, npc);
  // Present starts only when the talk is over, and End waits until its guide is done.
  co_await Present();
  End();
}

Routine StaffStory_ReadyToHouse2::Present() { co_await Guide(HouseTaskButton()); }

Routine StaffStory_MultiBenifitMoney::Present() {
  co_await Guide(StaffView_MainUI::UI_SidePanel->moneyMultipleBtn);
  GameGlobalBuffSender::CheckUpdate();
}

Routine StaffStory_UnlockGameShop::Present() {
  const Ref<StaffUI_LeftUpPanel> panel = StaffView_MainUI::UI_LeftUpPanel;
  panel->Show();
  panel->HideFunc();
  OnClear([panel] {
    panel->ShowFunc();
    panel->Hide();  // it comes back with the HUD when the shop closes
  });
  panel->gameShopBtn->SetActive(true);
  // Blocks taps while the lock's animation runs, as the feature is saved as unlocked only after
  // the clip.
  panel->gameShopBtn->Need<engine::Button>()->SetEnabled(false);
  StaffSaveData::SaveShopFreshRedDot(true);

  const Ref<Animator> lock = panel->gameShopBtn->NeedChild("ButtonShopUnlock")->Need<Animator>();
  lock->Object()->SetActive(true);
  lock->SetTrigger("unlock");
  co_await Seconds(lock->ClipLength("ButtonShopUnlock"));
  StaffSaveData::SaveFunctionUnlock(EFunction::商城系统);  // a locked button would ignore the tap
  panel->ShowGameShopBtn();
  co_await Guide(panel->gameShopBtn);
}

Routine StaffStory_UnlockSkinMix::Present() {
  co_await Guide(StaffView_MainUI::UI_ButtonDownProp->btnSkin);
  const Ref<StaffView_ChangeSkin> wardrobe = StaffView_MainUI::View_ChangeSkin->Need<StaffView_ChangeSkin>();
  // Without the close button the player cannot leave the wardrobe by it before the second guide
  // has pointed at the exchange.
  wardrobe->btn_close->SetActive(false);
  OnClear([wardrobe] { wardrobe->btn_close->SetActive(true); });
  co_await Seconds(kUntilExchangeShows);
  // Points at the exchange's button, unless the player has already opened the exchange or the album.
  if (wardrobe->obj_skinExchange_unlock->IsActive()) co_await Guide(wardrobe->obj_skinExchange_unlock);
}

void StaffStory_ReadyToHouse4::Describe(Type<StaffStory_ReadyToHouse4>& type) {
  using Story = StaffStory_ReadyToHouse4;
  type.Extends<StaffStoryBase>();
  type.Fields<&Story::positionMajor_1, &Story::positionNpc_1, &Story::dialogList_1>();
}
DESCRIBED(StaffStory_ReadyToHouse4);

Routine StaffStory_ReadyToHouse4::Start_StorySequence() {
  const Actor npc = TakeCompanion(Part::Walks), role = TakeMaster(Part::Walks);
  Place(role, positionMajor_1.startPosition);
  Place(npc, positionNpc_1.startPosition);
  CutToPair(role, npc);
  co_await Seconds(kFirstFrames);

  // The talk camera that CutToPair set up is given up for the walk. The usual blend time is
  // restored first, so that this change already uses it.
  StaffVirtualCameraManager::RevertVcamCatTime();
  StaffVirtualCameraManager::UnActiveStaffDialogVcam({});
  co_await WalkInLine(role, positionMajor_1.endPositions, npc, positionNpc_1.endPositions);
  Face(role, npc);
  co_await Seconds(turnTime);
  co_await Say(dialogList_1, role, npc);
  co_await Guide(HouseTaskButton());
  End();
}

// The mailbox

void StaffStory_SpecialLevel::Describe(Type<StaffStory_SpecialLevel>& type) {
  using Story = StaffStory_SpecialLevel;
  type.Extends<StaffStoryBase>();
  type.Fields<&Story::posMajor_Start, &Story::posNpc_Start, &Story::positionMajor_1, &Story::positionNpc_1,
              &Story::dialogList_1>();
}
DESCRIBED(StaffStory_SpecialLevel);

Routine StaffStory_SpecialLevel::Start_StorySequence() {
  const Actor npc = TakeCompanion(Part::Walks), role = TakeMaster(Part::Walks);
  Place(role, posMajor_Start, kToCamera);
  Place(npc, posNpc_Start, kToCamera);
  StaffStoryDialog::CutTo(role, npc);
  co_await Seconds(2 * kFirstFrames);

  // The entrance is visible, but takes no taps during this story. GuideToLetter shows a copy that does.
  House()->ShowSpecialOrderEntrance(true);
  const Ref<SceneObject> entrance = MailEntrance(*House())->Object();
  SetTappable(entrance, false);
  OnClear([entrance, house = House()] {
    // Restores both changes that the story makes to the real button: the taps blocked above and
    // the SetActive(false) before the talk.
    SetTappable(entrance, true);
    entrance->SetActive(true);
    house->ShowSpecialOrderEntrance(false);  // it comes back with the HUD
  });
  // Neither walk is awaited, so the couple come nearer while the camera is away at the mailbox.
  Walk(role, positionMajor_1.startPosition);
  Walk(npc, positionNpc_1.startPosition);
  co_await OpenMailbox();

  Walk(role, positionMajor_1.endPositions);
  // The player's character sets off 0.4 seconds ahead, so the two do not start in step; WaitFor
  // then waits for both.
  co_await Seconds(0.4f);
  Walk(npc, positionNpc_1.endPositions);
  co_await WaitFor(role, npc);
  for (const Actor& reader : {role, npc}) TurnTo(reader, House()->MailBoxTrans->Position() - kForward);
  co_await Seconds(turnTime);
  entrance->SetActive(false);  // or this button would cover the couple
  const Ref<SceneObject> mailbox = House()->houseTrans->NeedInChildren("交互_信箱");
  co_await Say(dialogList_1, role, mailbox, npc);  // the mailbox says nothing, but must be in view

  co_await GuideToLetter();  // tapping the letter opens the special order
  // GuideToLetter moves the camera to the mailbox and does not call CameraBack, so the camera is
  // released here, after the tap.
  StaffVirtualCameraManager::UnActiveStaffGuideVcam({});
  End();
}

Routine StaffStory_SpecialLevel::OpenMailbox() {
  const Ref<StaffUI_SpecialOrderButton> button = MailEntrance(*House());
  // Starts from the locked look, whatever the button showed before, because the steps below
  // animate the lock and then swap it for the letter.
  button->lock_obj->SetActive(true);
  SetShown({button->unlock_obj, button->countdown_obj}, false);
  co_await CameraTo(House()->MailBoxTrans->Position());

  const Ref<Animator> lock = button->lock_obj->Need<Animator>();
  lock->Play("ButtonMailLock2");
  co_await Seconds(lock->ClipLength("ButtonMailLock2"));
  House()->OpenMailBoxAni();
  // The length is read from the mailbox's own animator, so a longer or shorter clip needs no
  // change here. With a clip of 2 seconds, the lock gives way to the letter 1.9 seconds after the
  // opening starts.
  const float opening = House()
                            ->houseTrans->NeedInChildren("交互_信箱")
                            ->NeedInChildren<Animator>()
                            ->ClipLength("Mailbox_open");
  co_await Seconds(opening - kLetterEarly);
  button->lock_obj->SetActive(false);
  button->unlock_obj->SetActive(true);
  co_await Seconds(opening + 0.5f);
  co_await CameraBack();
}

Routine StaffStory_SpecialLevel::GuideToLetter() {
  co_await CameraTo(House()->MailBoxTrans->Position());
  const Ref<SceneObject> entrance = MailEntrance(*House())->Object();
  // The copy takes over the entrance's present state: inactive since before the talk, and closed
  // to taps. That is why it is switched on and made tappable below, while the original stays as it
  // is until OnClear.
  const Ref<SceneObject> ui_mail_copy = Copy(entrance, entrance->Parent());
  OnClear([ui_mail_copy] { DestroyNow(ui_mail_copy); });
  ui_mail_copy->SetActive(true);

  SetTappable(ui_mail_copy, true);
  ui_mail_copy->Need<TestObj>()->SetEnabled(false);
  ui_mail_copy->SetRotation(kNoRotation);
  // Scaled per axis: a local scale of 1 becomes 1.3 in width and 1.8 in height, with the depth
  // unchanged.
  ui_mail_copy->SetLocalScale(ui_mail_copy->LocalScale() * kLetterScale);
  ui_mail_copy->Need<StaffUI_SpecialOrderButton>()->mail_lock_obj->SetActive(false);  // only the letter shows
  co_await Guide(ui_mail_copy);
}
