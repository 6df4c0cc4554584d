/*
 * Runs the colour game from the first drop to the client's verdict. Taps on the pots change the
 * drop counts, and ShowMix derives the whole state of the controls from these counts and
 * isPainting_. Paint takes the mixed colour, waits for the stroke and compares the result with the
 * wanted colour. A miss empties the mix for another try, while a win pays the reward and closes
 * the game.
 */
#include "level/colour_game/mini_game_color_mix.h"

#include <numbers>

#include "bridges/msg_greenhold_to_staff.h"
#include "characters/staff_touch_joystick.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "framework/tessel/ui.h"
#include "framework/vela/tools.h"
#include "level/colour_game/mini_game_manager.h"
#include "level/colour_game/mini_game_paint_furniture.h"
#include "level/play_manager.h"
#include "level/views/view_game_ui.h"
#include "state/feed_back_manager.h"
#include "state/save/mini_game_task.h"
#include "state/tables/new_config.h"

namespace {

constexpr char kViewPath[] = "Assets/Game/MiniGame/View_ColorMix.prefab";
constexpr char kMissed[] = "才像 {0}%，再调一次吧！";
constexpr float kPaintSeconds = 2;
constexpr float kCheerSeconds = 2;
constexpr int kMaxDrops = 99;  // from one pot: its badge has room for two digits

Vec3 Rgb(Color colour) { return {colour.r, colour.g, colour.b}; }
// MiniGameManager must have chosen its colormix entry before anything here calls this, because the
// pointer is used unchecked.
const 混色配置表_Entity& Order() { return *MiniGameManager::Instance()->colormix; }
const 游戏音效表& Sounds() { return NewConfig::data_GamePlayAudios(); }

}  // namespace

void View_ColorMix::Describe(Type<View_ColorMix>& type) {
  type.Fields<&View_ColorMix::pots, &View_ColorMix::wanted, &View_ColorMix::mix, &View_ColorMix::emptyMix,
              &View_ColorMix::clientName, &View_ColorMix::speech, &View_ColorMix::btnPaint,
              &View_ColorMix::btnNoPaint, &View_ColorMix::btnClear>();
}
DESCRIBED(View_ColorMix);

void MiniGame_ColorMix::Describe(Type<MiniGame_ColorMix>& type) {
  type.Fields<&MiniGame_ColorMix::wanted, &MiniGame_ColorMix::client, &MiniGame_ColorMix::cheer>();
}
DESCRIBED(MiniGame_ColorMix);

float MiniGame_ColorMix::Closeness(Color a, Color b) {
  // The square root of 3 is the distance from black to white, the longest there is between colours
  // with channels from 0 to 1. If each channel differs by 0.1, the distance is 0.173 and the
  // closeness 0.9.
  return 1 - Distance(Rgb(a), Rgb(b)) / std::numbers::sqrt3_v<float>;
}

void MiniGame_ColorMix::OnStart() {
  const Ref<View_GameUI> hud = PlayManager::instance->gameUI;
  hud->MakeRoomForCheer();
  hud->NeedInChildren<StaffTouchJoystick>()->Object()->SetActive(false);  // the joystick would take every tap
  Need<MiniGame_PaintFurniture>()->UpdateBackground(wanted);

  view_ = UI::NeedView<View_ColorMix>(kViewPath, UI::Layer::bottom);
  view_->wanted->SetColour(wanted);
  view_->clientName->SetText(Order().name);
  view_->speech->SetText(Order().text2);
  // The index is captured by value, so each button keeps the number of its own pot.
  for (int pot = 0; pot < view_->pots->ChildCount(); ++pot)
    Tools::AddButtonEvent(view_->pots->NeedChild(pot), [this, pot] { AddDrop(pot); });
  Tools::AddButtonEvent(view_->btnPaint, [this] { StartRoutine(Paint()); });
  Tools::AddButtonEvent(view_->btnClear, [this] {
    FeedBackManager::Instance()->ClickBtn();
    StartAgain();
  });
  // This gives drops_ one entry for each pot, which AddDrop relies on when it indexes the list.
  StartAgain();
}

void MiniGame_ColorMix::OnDestroy() {
  if (view_) Destroy(view_->Object());  // views outlive the scene
}

void MiniGame_ColorMix::AddDrop(int pot) {
  FeedBackManager::Instance()->ClickBtn();
  ++drops_[pot];
  ShowMix();
}

void MiniGame_ColorMix::StartAgain() {
  // The flag must fall before ShowMix runs, or the pots would stay locked.
  isPainting_ = false;
  drops_.assign(view_->pots->ChildCount(), 0);
  ShowMix();
}

// Averages the pots' colours, weighted by their drops, so the order of the taps doesn't matter.
// Two drops of pure red and one of pure blue give a red of 0.67 and a blue of 0.33.
std::optional<Color> MiniGame_ColorMix::Mix() const {
  Vec3 sum{};
  float count = 0;
  for (int pot = 0; pot < std::ssize(drops_); ++pot) {
    const Color paint = view_->pots->NeedChild(pot)->NeedChild("paint")->Need<engine::Image>()->Colour();
    sum += Rgb(paint) * static_cast<float>(drops_[pot]);
    count += static_cast<float>(drops_[pot]);
  }
  // Without drops there is no colour to show, and the division below would be by zero.
  if (count == 0) return {};
  return Color{sum.r / count, sum.g / count, sum.b / count};
}

void MiniGame_ColorMix::ShowMix() {
  for (int pot = 0; pot < std::ssize(drops_); ++pot) {
    const SceneObject* shown = view_->pots->NeedChild(pot);
    shown->Need<engine::Button>()->SetInteractable(!isPainting_ && drops_[pot] < kMaxDrops);
    SceneObject* badge = shown->NeedChild("drops");
    badge->SetActive(drops_[pot] > 0);
    badge->NeedInChildren<engine::Text>()->SetText(Concat(drops_[pot]));
  }
  const std::optional<Color> mix = Mix();
  view_->mix->Object()->SetActive(mix.has_value());
  view_->emptyMix->SetActive(!mix);
  if (mix) view_->mix->SetColour(*mix);
  // The two paint buttons take turns: btnNoPaint stands in while there is nothing to paint with or
  // a stroke is running.
  const bool canAct = mix && !isPainting_;
  view_->btnPaint->SetActive(canAct);
  view_->btnNoPaint->SetActive(!canAct);
  view_->btnClear->SetActive(canAct);
}

Routine MiniGame_ColorMix::Paint() {
  const std::optional<Color> mix = Mix();
  // A second tap must not start another stroke, which would be judged and rewarded separately.
  if (!mix || isPainting_) co_return;
  isPainting_ = true;
  ShowMix();
  FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(Sounds().补充水分);
  Need<MiniGame_PaintFurniture>()->PlayPaint(*mix, kPaintSeconds);
  // The wait is as long as the stroke, so the client speaks when the furniture is painted.
  co_await Seconds(kPaintSeconds);

  const float closeness = Closeness(*mix, wanted);
  // The threshold is a fraction, not a percentage. After a win isPainting_ stays true, which keeps
  // the controls locked during the cheer.
  if (closeness >= Order().success) co_return co_await Win();
  FeedBackManager::Instance()->OneShot_PlaySound(Sounds().房主任务失败);
  // Rounding down keeps a near miss from looking like a hit: with a threshold of 0.9, a closeness
  // of 0.899 is shown as 89.
  view_->speech->SetText(FormatText(kMissed, FloorToInt(closeness * 100)));
  StartAgain();
}

Routine MiniGame_ColorMix::Win() {
  // The reward and the finished task come before the wait, so they don't depend on the cheer
  // running to its end.
  Msg_GreenholdToStaff::DiamondIncrease(Order().diamond1 + Order().diamond2);
  MiniGameTask::FinishTask();
  FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(Sounds().房主任务完成);
  view_->speech->SetText(Order().text3);
  Tools::PlayTriggerAni(client, "applaud");
  cheer->SetActive(true);
  co_await Seconds(kCheerSeconds);
  // The interface is looked up again after the wait, because it may be gone by then.
  if (const Ref<View_GameUI> hud = PlayManager::instance->gameUI) hud->CloseGame();
}
