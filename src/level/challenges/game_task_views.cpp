/*
 * Shows a challenge in a popup, follows it until it is won or lost, and can offer a retry after a
 * loss. A challenge's view calls Init in OnStart, which creates the popup; CheckCompleteUI shows
 * it a frame later and removes it when the result view opens. ViewLogicBegin starts
 * CheckSuccessOrFail, which polls isSuccess and isFail and then presents the outcome. Within the
 * popup, CheckPopUpOnOff switches between the large and the small window, and other code asks for
 * a change through OpenCard and CloseCardIn.
 */
#include "level/challenges/game_task_views.h"

#include "characters/staff_role_generator.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/graphics/picture.h"
#include "engine/graphics/texture.h"
#include "engine/input/input.h"
#include "engine/interface/image.h"
#include "engine/interface/rectangle.h"
#include "engine/interface/text.h"
#include "engine/routines/tween.h"
#include "framework/tessel/core.h"
#include "framework/tessel/engine_tools.h"
#include "framework/tessel/launch_coms.h"
#include "framework/tessel/ui.h"
#include "level/challenges/game_task_handler.h"
#include "level/challenges/open_params_game_task.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "level/views/view_game_ui.h"
#include "state/feed_back_manager.h"
#include "state/save/item_data_system.h"
#include "views/view_transitions.h"

namespace {

constexpr char kPopup[] = "Assets/Game/UI/View_GameTaskPopup.prefab";
constexpr char kFailView[] = "Assets/Game/UI/View_GameTaskChallengeFail.prefab";
constexpr char kLoser[] = "Assets/Greenhold/challenges/loser.png";
constexpr std::string_view kBox = "box";

// The window's animations. The small window is in place once kSmall has played up to the fraction
// kSmallIsThere, the big one once kBig has played up to kBigIsThere.
constexpr std::string_view kFirstBig = "taskpopupShow", kBig = "taskpopupOn", kSmall = "taskpopupOff";
constexpr float kSmallIsThere = 0.6f, kBigIsThere = 0.75f;

constexpr float kBigWindowSeconds = 1;

// Positions of the large window's centre, in canvas units. During the greeting it is kAboveEdge above the
// screen's lower edge. It is higher on taller screens: kHigherOnTall more if the screen is kTaller units
// taller than designed.
constexpr float kAboveEdge = 280, kHigherOnTall = 170, kTaller = 480;
constexpr float kBelowTop = 560;  // distance from the screen's top during work, clear of the player's bubble
constexpr float kFlightSeconds = 0.25f;
constexpr float kRetryFadeSeconds = 1;

bool HasReached(const engine::Animator& window, std::string_view state, float share) {
  return window.IsInState(state) && window.StateTime() >= share;
}

// Children without "box" in their name are left alone. A name that matches none of the boxes hides
// them all.
void ShowOnlyBox(const SceneObject& boxes, std::string_view name) {
  for (SceneObject* box : boxes.Children()) {
    if (box->name.find(kBox) != std::string::npos) box->SetActive(box->name == name);
  }
}

// Draws the player in today's clothes, looking sad. The window covers the real figure.
std::shared_ptr<engine::Sprite> SadPicture(const StaffRoleGenerator& hero) {
  std::vector<PartModel> parts{hero.head, hero.body, hero.leg, hero.foot};
  std::erase(parts, nullptr);
  return engine::Sprite::Create(engine::MakePicture(kLoser, parts), Vec2(0.5f));
}

Routine Retry() {
  View_Transitions::Instance()->ShowTranslateBlackUI(true);
  co_await Seconds(kRetryFadeSeconds);
  // The level may be gone after the wait. The black screen is lifted either way, or it would stay
  // over whatever comes next.
  if (PlayManager::instance) PlayManager::instance->Restart();
  View_Transitions::Instance()->ShowTranslateBlackUI(false);
}

}  // namespace

// The popup

void View_GameTaskPopup::OnStart() {
  animator_bigWindowSuccessOrFail->Object()->SetActive(false);
  EngineTools::AddSimpleBtnClickEvent(clickArea_small, [this] { OpenCard(); });
}

void View_GameTaskPopup::ShowSmallWindowBG(std::string_view kind) {
  using Kind = Constants_GameTaskType;
  for (const auto& [name, sprite] : {std::pair{Kind::限时, sprite_timeLimit},
                                     {Kind::花花点位, sprite_flower},
                                     {Kind::瞌睡点位, sprite_sleepDog}}) {
    if (name != kind) continue;
    img_smallWindowBG->SetSprite(sprite);
    img_bigWindowIcon->SetSprite(sprite);
  }
}

void View_GameTaskPopup::ShowGiftIcon(int giftId) {
  const std::shared_ptr<engine::Sprite> icon = IconHandle::GetSprite(giftId);
  const Ref<SceneObject> slot = boxIconTs->NeedChild(0);
  ShowOnlyBox(*boxIconTs, icon ? slot->name : "");
  slot->Need<engine::Image>()->SetSprite(icon);
}

void View_GameTaskPopup::ShowFace(Face face) {
  flowerIconContainerTs->SetActive(true);
  // The children must be in the order of the Face values, because the value is used as the child
  // index.
  for (int i = 0; i < flowerIconContainerTs->ChildCount(); ++i)
    flowerIconContainerTs->NeedChild(i)->SetActive(i == static_cast<int>(face));
}

// Call it once per popup, since it starts the routine that runs the window from then on. The
// card's first position rises with the screen: at 240 units more than designed, it is 240 / 480 *
// 170 = 85 units up.
void View_GameTaskPopup::DoAnimation_PopFirstBigWindow() {
  card->SetLocalPosition(kUp * Lerp(0, kHigherOnTall, (Height() - engine::kDesignScreen.y) / kTaller));
  animator_PopWindow->Play(kFirstBig);
  StartRoutine(CheckPopUpOnOff());
}

void View_GameTaskPopup::DoAnimation_PopBigWindow() { animator_PopWindow->Play(kBig); }
void View_GameTaskPopup::DoAnimation_PopSmallWindow() {
  RaiseCard();
  animator_PopWindow->Play(kSmall);
}

float View_GameTaskPopup::Height() const { return card->Need<engine::Rectangle>()->Size().y; }

void View_GameTaskPopup::RaiseCard() {
  // At local height 0 the centre is already 280 above the lower edge, so that distance is taken
  // off too. On a screen 1920 high the card goes to 1920 - 560 - 280 = 1080, which is 1360 from
  // the bottom and 560 from the top.
  engine::Tween::LocalMove(card, kUp * (Height() - kBelowTop - kAboveEdge), kFlightSeconds);
}

// Only this routine opens and closes the card. A card opened by a tap closes a moment after the next touch.
Routine View_GameTaskPopup::CheckPopUpOnOff() {
  const engine::Animator& window = *animator_PopWindow;
  const Ref<View_GameUI> hud = PlayManager::instance->gameUI;
  for (;;) {
    while (IsCardLarge()) {
      co_await NextFrame();
      secondsOpen_ -= Time::FrameSeconds();
      // A touch counts just for a card opened by a tap: the greeting plays kFirstBig, and after
      // one touch secondsOpen_ is no longer kUntilTold, so further touches don't restart the
      // second. The test comes after the subtraction, so kUntilTold must be a value that a frame's
      // time doesn't change, such as infinity.
      const bool waitsForTouch = window.IsInState(kBig) && secondsOpen_ == kUntilTold;
      if (!waitsForTouch || !engine::Input::PointerPressed()) continue;
      FeedBackManager::Instance()->ClickBtn();
      CloseCardIn(kBigWindowSeconds);
    }
    DoAnimation_PopSmallWindow();
    co_await Until([&] { return HasReached(window, kSmall, kSmallIsThere); });
    // The HUD gets its room back once the small window is in place, and gives it up before the
    // large one opens, so the two don't overlap.
    hud->MakeRoomForCard(false);
    // A tap during the closing animation isn't lost: it has already set secondsOpen_, and the card
    // opens again right here.
    co_await Until([this] { return IsCardLarge(); });
    hud->MakeRoomForCard(true);
    DoAnimation_PopBigWindow();
  }
}

void View_GameTaskPopup::OpenCard() {
  // An open card would cover the result, or stay open on the way home.
  if (IsCardLarge() || PlayManager::instance->IsWorkOver()) return;
  FeedBackManager::Instance()->ClickBtn();
  secondsOpen_ = kUntilTold;
}

void View_GameTaskPopup::DoAnimation_SmallWindowSuccessOrFail(bool success) {
  animator_intOrSuccessOrFail->Play(success ? "ButtontaskReward" : "ButtontaskMiss");
}

void View_GameTaskPopup::DoAnimation_BigWindowSuccessOrFail(bool success) {
  // OnStart switched this object off, so it has to be activated before its animation can be seen.
  animator_bigWindowSuccessOrFail->Object()->SetActive(true);
  animator_bigWindowSuccessOrFail->Play(success ? "tagyes" : "TagNo");
}

void View_GameTaskPopup::Describe(Type<View_GameTaskPopup>& type) {
  using Popup = View_GameTaskPopup;
  type.Fields<&Popup::txt_tasking, &Popup::txt_taskFinished, &Popup::txt_taskMissed,
              &Popup::txt_timeCountDown_big, &Popup::txt_timeCountDown_small, &Popup::clockTs,
              &Popup::txt_giftNum, &Popup::boxIconTs, &Popup::clickArea_small, &Popup::card,
              &Popup::animator_PopWindow, &Popup::animator_intOrSuccessOrFail, &Popup::flowerIconContainerTs,
              &Popup::animator_bigWindowSuccessOrFail, &Popup::img_smallWindowBG, &Popup::img_bigWindowIcon,
              &Popup::sprite_timeLimit, &Popup::sprite_flower, &Popup::sprite_sleepDog>();
}
DESCRIBED(View_GameTaskPopup);

// The failure window

void View_GameTaskChallengeFail::OnStart() {
  EngineTools::AddSimpleBtnClickEvent(btn_continue, [] {
    FeedBackManager::Instance()->ClickBtn();
    UI::destroyView<View_GameTaskChallengeFail>();
  });
  EngineTools::AddSimpleBtnClickEvent(btn_retry, [this] {
    FeedBackManager::Instance()->ClickBtn();
    RetryCurrentLevel();
  });
  const GameTaskHandler::GameTaskData task = GameTaskHandler::data();
  txt_giftNum->SetText(Concat(task.giftNum));
  ShowGiftIcon(task.giftId);
  const Ref<Src_PlayerControl> player = PlayManager::instance->player;
  // The sad face has to be on before SadPicture draws the head. The view keeps what MakeFace
  // returns for as long as it exists.
  heroIsSad_ = player->MakeFace("sad");
  picture->SetSprite(SadPicture(*player->NeedInChildren<StaffRoleGenerator>()));
}

void View_GameTaskChallengeFail::ShowGiftIcon(int giftId) {
  // If GetSkinQuality gives 3, the child "box3" is shown.
  ShowOnlyBox(*boxIconTs, Concat(kBox, ItemDataSystem::GetSkinQuality(giftId)));
}

void View_GameTaskChallengeFail::RetryCurrentLevel() {
  // Runs outside this view, which is destroyed in the next line; a routine of its own would not
  // live to restart the level.
  BehaviourSubstitute::SStartRoutine(Retry());
  UI::destroyView<View_GameTaskChallengeFail>();
}

void View_GameTaskChallengeFail::Describe(Type<View_GameTaskChallengeFail>& type) {
  type.Fields<&View_GameTaskChallengeFail::btn_continue, &View_GameTaskChallengeFail::btn_retry,
              &View_GameTaskChallengeFail::txt_giftNum, &View_GameTaskChallengeFail::boxIconTs,
              &View_GameTaskChallengeFail::picture>();
}
DESCRIBED(View_GameTaskChallengeFail);

// The base class of the challenges' views

void GameTaskBaseViewCom::Init(std::string_view kind) {
  op_gameTask = GameTaskHandler::op_gameTask();
  view = UI::NeedView<View_GameTaskPopup>(kPopup, UI::Layer::bottom);
  InitHideUIElement();
  const GameTaskHandler::GameTaskData task = GameTaskHandler::data();
  view->txt_giftNum->SetText(Concat(task.giftNum));
  view->ShowGiftIcon(task.giftId);
  view->ShowSmallWindowBG(kind);
  // Stays hidden until CheckCompleteUI goes on in the next frame, so the derived view can still
  // set its texts and clock.
  view->Object()->SetActive(false);
  StartRoutine(CheckCompleteUI());
}

void GameTaskBaseViewCom::InitHideUIElement() {
  ShowClock(false);
  view->flowerIconContainerTs->SetActive(false);
}

// Either the clock or the large window's icon is visible. clockTs itself is not switched, just its
// picture and its children.
void GameTaskBaseViewCom::ShowClock(bool shown) {
  view->txt_timeCountDown_big->Object()->SetActive(shown);
  view->txt_timeCountDown_small->Object()->Parent()->SetActive(shown);
  view->clockTs->Need<engine::Image>()->SetEnabled(shown);
  for (SceneObject* decoration : view->clockTs->Children()) decoration->SetActive(shown);
  view->img_bigWindowIcon->SetEnabled(!shown);
}

void GameTaskBaseViewCom::Fail() {
  _isFail = true;
  LaunchComs::GetCom<GameTaskHandler>()->SetGameTaskFailed();
}

void GameTaskBaseViewCom::AfterResultHandle() {
  Delay(this, kLastFaceSeconds, [this] { view->flowerIconContainerTs->SetActive(false); });
}

void GameTaskBaseViewCom::ViewLogicBegin() {
  if (!view) return;  // the day was over before the player got control
  // The outcome is checked from here on, so a dog that woke earlier loses the challenge now.
  StartRoutine(CheckSuccessOrFail());
  view->CloseCardIn(kBigWindowSeconds);
}

Routine GameTaskBaseViewCom::CheckCompleteUI() {
  co_await NextFrame();
  view->Object()->SetActive(true);
  view->DoAnimation_PopFirstBigWindow();
  co_await Until([] { return PlayManager::instance->Phase() == DayPhase::Result; });
  UI::destroyView<View_GameTaskPopup>();
  // Comes last, as it also ends this routine. It stops the loops of the derived view too, which
  // would go on using the destroyed popup.
  StopAllRoutines();
}

Routine GameTaskBaseViewCom::CheckSuccessOrFail() {
  bool success = false;
  do {
    co_await NextFrame();
    // isSuccess decides first, so reaching the target in the very frame in which the time runs out
    // still wins.
    success = isSuccess();
  } while (!success && !isFail());

  AfterResultHandle();
  view->txt_tasking->Object()->SetActive(false);
  (success ? view->txt_taskFinished : view->txt_taskMissed)->Object()->SetActive(true);
  // Each window shows the outcome when it is next in place. If the card is small, the large
  // window's mark waits until the player opens it.
  StartRoutine(SmallWindownEndAni(success));
  StartRoutine(BigWindownEndAni(success));
  if (success) {
    LaunchComs::GetCom<GameTaskHandler>()->SetGameTaskComplete();
  } else if (op_gameTask->isOpen_failPopWindow && !PlayManager::instance->IsWorkOver()) {
    UI::addView(kFailView, UI::Layer::top);
  }
}

Routine GameTaskBaseViewCom::SmallWindownEndAni(bool success) {
  co_await Until([this] { return HasReached(*view->animator_PopWindow, kSmall, kSmallIsThere); });
  view->DoAnimation_SmallWindowSuccessOrFail(success);
}

Routine GameTaskBaseViewCom::BigWindownEndAni(bool success) {
  co_await Until([this] { return HasReached(*view->animator_PopWindow, kBig, kBigIsThere); });
  view->DoAnimation_BigWindowSuccessOrFail(success);
}
