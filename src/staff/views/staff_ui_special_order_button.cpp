/*
 * Chooses what the mailbox button shows from the saved unlock state and the time since the last
 * order, and passes taps on to the main UI. OnEnable runs Init, which shows the ready or the
 * waiting face. While the wait lasts, Init also starts CountDown, which switches the face later.
 * Other code calls InitAtMailbox to repeat this after a change to the order time. OnLateFrame
 * works apart from this and only fades the padlock.
 */
#include "staff/views/staff_ui_special_order_button.h"

#include "engine/assets/describe.h"
#include "engine/interface/canvas.h"
#include "engine/interface/pointer.h"
#include "engine/physics/collider.h"
#include "framework/tag_layer.h"
#include "framework/tessel/ui.h"
#include "framework/vela/tools.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_scene.h"
#include "staff/views/staff_ui_special_order_panel.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/feed_back_manager.h"
#include "state/save/staff_save_data.h"
#include "state/spec_level_handle.h"
#include "state/tables/settings.h"
#include "views/screen_claim.h"

namespace {

constexpr Vec3 kTouchBox{100, 100, 1};
constexpr float kPollSeconds = 0.5f;
constexpr float kMailboxRoom = 100;  // width and height of the mailbox in canvas units

}  // namespace

void StaffUI_SpecialOrderButton::Describe(Type<StaffUI_SpecialOrderButton>& type) {
  type.Fields<&StaffUI_SpecialOrderButton::unlock_obj, &StaffUI_SpecialOrderButton::lock_obj,
              &StaffUI_SpecialOrderButton::countdown_obj, &StaffUI_SpecialOrderButton::mail_lock_obj>();
}
DESCRIBED(StaffUI_SpecialOrderButton);

void StaffUI_SpecialOrderButton::OnWake() {
  for (const Ref<SceneObject> face : {unlock_obj, countdown_obj, mail_lock_obj}) {
    face->SetLayer(TagLayer::layer_UI_3D());
    // A face that already has a collider keeps that collider's own size.
    if (!face->Get<engine::BoxCollider>()) face->Add<engine::BoxCollider>()->SetSize(kTouchBox);
    Tools::RemoveButton(face);
    face->GetOrAdd<engine::PointerEntries>()->Add(engine::PointerEventKind::Click,
                                                  [this](const engine::PointerEvent&) {
                                                    Log("点击了提示按钮");
                                                    FeedBackManager::Instance()->ClickBtn();
                                                    ShowSpecialOrderUI();
                                                  });
  }
}

// The padlock starts invisible. Otherwise it would flash up if the HUD covers the mailbox.
void StaffUI_SpecialOrderButton::OnEnable() {
  lock_obj->GetOrAdd<engine::CanvasGroup>()->SetAlpha(0);
  Init();
}

// Hides the padlock while the HUD covers the mailbox, or the padlock would seem to belong to the HUD.
void StaffUI_SpecialOrderButton::OnLateFrame() {
  const std::optional<Vec2> mailbox = engine::LocalToScreen(mail_lock_obj);
  // The scale factor turns canvas units into screen pixels: at a factor of 2 the tested square is
  // 200 pixels wide.
  const Vec2 room(kMailboxRoom * Ref(UI::canvas())->ScaleFactor());
  // Without a screen position the mailbox counts as uncovered, so the padlock is faded in.
  const bool isCovered = mailbox && ScreenClaim::IsUnderHud(engine::Rect::Around(*mailbox, room));
  ScreenClaim::Fade(*lock_obj->Need<engine::CanvasGroup>(), !isCovered);
}

void StaffUI_SpecialOrderButton::ShowSpecialOrderUI() { StaffView_MainUI::Instance()->ShowSpecialOrderUI(); }

int StaffUI_SpecialOrderButton::WaitSeconds() {
  return StaffView_MainUI::Instance()
      ->Special_Order_Panel->Need<StaffUI_SpecialOrderPanel>()
      ->Config()
      .order_cd;
}

void StaffUI_SpecialOrderButton::InitAtMailbox() {
  const StaffScene* house = StaffManager::Instance()->curStaffScene;
  if (!house || !house->MailBoxTrans) return;
  if (auto* button = house->MailBoxTrans->GetInChildren<StaffUI_SpecialOrderButton>()) button->Init();
}

void StaffUI_SpecialOrderButton::Init() {
  // Nothing is lost by returning here, because OnEnable calls Init again when the object becomes
  // active.
  if (!Object()->IsActive()) return;
  // A countdown left over from an earlier call would otherwise switch the faces on its own later.
  countingDown.Stop();
  unlock_obj->SetActive(false);
  countdown_obj->SetActive(false);
  if (!StaffSaveData::IsSpecialOrderUnlock()) return;

  lock_obj->SetActive(false);
  const int wait = WaitSeconds();
  // With a wait of 600, 599 seconds start a countdown and 600 count as ready.
  const bool ready = SpecLevelHandle::SecondsSinceLastOrder() >= wait;
  ShowReady(ready);
  if (!ready) countingDown = StartRoutine(CountDown(wait));
}

void StaffUI_SpecialOrderButton::ShowReady(bool ready) {
  unlock_obj->SetActive(ready);
  countdown_obj->SetActive(!ready);
}

// Reads the elapsed time afresh at each poll, so a saved order time that changes meanwhile is
// noticed. The face can switch about half a second late.
Routine StaffUI_SpecialOrderButton::CountDown(int countingSeconds) {
  while (SpecLevelHandle::SecondsSinceLastOrder() <= countingSeconds) co_await Seconds(kPollSeconds);
  ShowReady(true);
}
