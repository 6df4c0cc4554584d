/*
 * Sends copies of an icon prefab across a container, with routines that share one effect. A
 * factory fills the effect and starts a launcher, which adds the icons one by one and starts a
 * movement routine for each. Icons of the short forms wait a frame and then fly; those of the long
 * forms spread out first. Fly takes an icon to the destination and destroys it. In the long forms
 * the first flight also starts CountUp, which measures progress by the entries of objList that
 * have become null, and finally calls the action. Each routine holds a handle, which keeps the
 * effect alive.
 */
#include "views/gold_effect.h"

#include <algorithm>

#include "engine/graphics/camera.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "framework/tessel/core.h"
#include "framework/tessel/format.h"
#include "framework/tessel/res.h"
#include "views/currency_tools.h"

namespace {

constexpr char kGoldIcon[] = "Assets/Game/UI/金钱.prefab";
constexpr char kDiamondIcon[] = "Assets/Game/UI/钻石.prefab";
constexpr float kLeadSeconds = 0.2f;
constexpr float kIconGapSeconds = 0.02f;
constexpr float kActionDelaySeconds = 0.2f;
constexpr float kLongFormIcons = 10;
constexpr int kScatter = 150;  // canvas units around the origin
constexpr float kSpreadDepth = -50;
// A flight takes 1 / 1.5, or about 0.67 seconds, whatever the distance. Spreading out uses the
// same rate.
constexpr float kFlightsPerSecond = 1.5f;
constexpr float kFadeFrom = 0.8f;  // fraction of a flight after which the icon fades

// All flying icons, so that Clear also finds those whose effect ended when its routines were stopped.
PerRun<std::vector<Ref<SceneObject>>> allIcons;

float RandomOffset(int from, int to) { return static_cast<float>(Random::Range(from, to)); }

}  // namespace

GoldEffect::Handle GoldEffect::Make(SceneObject* container, Vec3 origin, Action action, float multiTimes) {
  auto effect = std::make_shared<GoldEffect>();
  effect->_containerTs = container;
  effect->_originPos = origin;
  effect->_action = std::move(action);
  effect->_multiTimes = multiTimes;
  return effect;
}

GoldEffect::Handle GoldEffect::Create(SceneObject* container, Action action, float multiTimes) {
  return CreateToObject(container, kZero, nullptr, std::move(action), multiTimes);
}

GoldEffect::Handle GoldEffect::CreateToObject(SceneObject* container, Vec3 origin, SceneObject* obj,
                                              Action action, float multiTimes) {
  Handle effect = Make(container, origin, std::move(action), multiTimes);
  // With a null `obj`, Fly never updates _destinationPos, so it stays zero and the icons go to the
  // container's own origin.
  effect->_obj = obj;
  BehaviourSubstitute::SStartRoutine(ScatterIcons(effect));
  return effect;
}

GoldEffect::Handle GoldEffect::Create(SceneObject* container, Vec3 origin, SceneObject* destination,
                                      Action action, float multiTimes) {
  return MakeLong(kGoldIcon, container, origin, destination, std::move(action), multiTimes);
}

GoldEffect::Handle GoldEffect::CreateDiamonds(SceneObject* container, Vec3 origin, SceneObject* destination,
                                              Action action, float multiTimes) {
  return MakeLong(kDiamondIcon, container, origin, destination, std::move(action), multiTimes);
}

GoldEffect::Handle GoldEffect::MakeLong(const char* iconPath, SceneObject* container, Vec3 origin,
                                        SceneObject* destination, Action action, float multiTimes) {
  Handle effect = Make(container, origin, std::move(action), multiTimes);
  effect->isLongForm_ = true;
  // Measured once, here. _obj stays null in the long forms, so the icons don't follow a
  // destination that moves later.
  effect->_destinationPos = effect->CanvasPointOf(destination);
  BehaviourSubstitute::SStartRoutine(SpreadIcons(effect, iconPath));
  return effect;
}

// CountUp reads these values while it runs, so they can be set after the effect was created.
// Without a text, CountUp still waits for the icons and then calls the action.
void GoldEffect::setTxtGoldCom(engine::Text* text, float startGold, float endGold) {
  _txtGold = text;
  _startGold = startGold;
  _endGold = endGold;
}

void GoldEffect::Clear() {
  for (SceneObject* icon : std::exchange(*allIcons, {})) Destroy(icon);
}

Routine GoldEffect::ScatterIcons(Handle effect) {
  co_await Seconds(kLeadSeconds);
  // A fraction adds a whole icon: with _multiTimes at 2.5, z takes the values 0, 1 and 2, which
  // makes three icons.
  for (float z = 0; z < effect->_multiTimes; ++z) {
    const Vec3 offset{RandomOffset(-kScatter, kScatter), RandomOffset(-kScatter, 0), 0};
    SceneObject* icon = effect->AddIcon(kGoldIcon, effect->_originPos + offset);
    // No icon means that the container has gone or the prefab gave no object, so the remaining
    // icons are given up too.
    if (!icon) co_return;
    BehaviourSubstitute::SStartRoutine(FlyNextFrame(effect, icon));
    co_await Seconds(kIconGapSeconds);
  }
}

Routine GoldEffect::SpreadIcons(Handle effect, const char* iconPath) {
  co_await Seconds(kLeadSeconds);
  for (float z = 0; z < effect->_multiTimes * kLongFormIcons; ++z) {
    SceneObject* icon = effect->AddIcon(iconPath, effect->_originPos);
    if (!icon) co_return;
    BehaviourSubstitute::SStartRoutine(Spread(effect, icon));
    co_await Seconds(kIconGapSeconds);
  }
}

Routine GoldEffect::FlyNextFrame(Handle effect, Ref<SceneObject> icon) {
  co_await NextFrame();
  co_await Fly(effect, icon);
}

Routine GoldEffect::Spread(Handle effect, Ref<SceneObject> icon) {
  const Vec3 offset{RandomOffset(-kScatter, kScatter), RandomOffset(-kScatter, kScatter), kSpreadDepth};
  // Clamp01 lets the last step land exactly on the full offset, even if a slow frame takes t past
  // 1. The test of `icon` ends the loop if the icon was destroyed while this routine waited.
  for (float t = 0; icon; t += Time::FrameSeconds() * kFlightsPerSecond) {
    icon->SetLocalPosition(effect->_originPos + offset * Clamp01(t));
    if (t >= 1) break;
    co_await NextFrame();
  }
  co_await Fly(effect, icon);
}

Routine GoldEffect::Fly(Handle effect, Ref<SceneObject> icon) {
  if (!icon) co_return;
  const Vec3 from = icon->LocalPosition();
  const Ref<engine::Image> image = icon->NeedInChildren<engine::Image>();
  for (float t = 0; t < 1 && icon;) {
    // A target object is measured again in each frame, so the icons follow it if it moves.
    if (effect->_obj) effect->_destinationPos = effect->CanvasPointOf(effect->_obj);
    icon->SetLocalPosition(Lerp(from, effect->_destinationPos, t));
    t += Time::FrameSeconds() * kFlightsPerSecond;
    // The icon is opaque until t reaches 0.8 and then fades evenly: at t = 0.9 InverseLerp gives
    // 0.5, so alpha is 0.5.
    if (t >= kFadeFrom) image->SetColour(image->Colour().WithAlpha(1 - engine::InverseLerp(kFadeFrom, 1, t)));
    co_await NextFrame();
    // True for one icon of the effect only, one frame into its flight and not at its arrival. The
    // flag makes sure that CountUp starts once.
    const bool isFirst = !effect->_hasReach;
    effect->_hasReach = true;
    if (isFirst && effect->isLongForm_) BehaviourSubstitute::SStartRoutine(CountUp(effect));
  }
  DestroyNow(icon);
}

// The number counts up as the icons land, and is at most one icon behind.
Routine GoldEffect::CountUp(Handle effect) {
  const auto total = static_cast<float>(effect->FlyingCount());
  for (float t = 0; t < 1 && total > 0;) {
    const float arrived = std::max(total - static_cast<float>(effect->FlyingCount()), 0.f);
    // The time moves t on smoothly, but the landed icons bound it. With 4 of 10 landed, t stays
    // between 0.3 and 0.4; with none landed, both bounds are 0. Icons that were destroyed early
    // count as landed, so the loop can still end.
    t = std::clamp(t + Time::FrameSeconds(), std::max((arrived - 1) / total, 0.f), arrived / total);
    // The last step takes _endGold itself, so rounding in Lerp can't leave the text slightly off.
    const float gold = t < 1 ? Lerp(effect->_startGold, effect->_endGold, t) : effect->_endGold;
    if (effect->_txtGold) effect->_txtGold->SetText(Format::numToKMB(CurrencyTools::ToCount(gold)));
    if (t < 1) co_await NextFrame();
  }
  co_await Seconds(kActionDelaySeconds);
  if (effect->_action) effect->_action();
}

SceneObject* GoldEffect::AddIcon(const char* iconPath, Vec3 position) {
  SceneObject* icon = _containerTs ? Res::createObj(iconPath, _containerTs) : nullptr;
  if (!icon) return nullptr;
  icon->SetLocalScale(kOne);
  icon->SetLocalPosition(position);
  objList.push_back(icon);
  // Drops the entries of icons that are gone. Otherwise the list would grow with each effect until
  // Clear is called.
  std::erase_if(*allIcons, [](const Ref<SceneObject>& other) { return !other; });
  allIcons->push_back(icon);
  return icon;
}

// Also shrinks objList: references to destroyed icons are removed before the rest are counted.
int GoldEffect::FlyingCount() {
  std::erase_if(objList, [](const Ref<SceneObject>& icon) { return !icon; });
  return static_cast<int>(objList.size());
}

// Converts in two steps, from the object to the screen and from there to the container's units. If
// LocalToScreen gives no point, the canvas camera projects the world position instead. Where a
// step can't be done, the result is zero, the container's origin.
Vec3 GoldEffect::CanvasPointOf(const SceneObject* object) const {
  const engine::Canvas* canvas = _containerTs ? engine::Canvas::Of(_containerTs) : nullptr;
  if (!object || !canvas) return kZero;
  std::optional<Vec2> onScreen = engine::LocalToScreen(object);
  if (!onScreen && canvas->camera) onScreen = canvas->camera->WorldToScreen(object->Position());
  return onScreen ? Vec3(engine::ScreenToLocal(_containerTs, *onScreen).value_or(Vec2{}), 0) : kZero;
}
