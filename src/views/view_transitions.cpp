/*
 * Hides a change of scene behind one clip, played forwards to darken the screen and backwards to
 * open it. ShowTranslateBlackUI starts the clip, blocks touches for a while and starts the routine
 * that keeps the iris on the player. While the clip is in its dark part, OnLateFrame reports to
 * the renderer that the world is covered, and whether the new scene is about to show.
 */
#include "views/view_transitions.h"

#include "engine/animation/clip_player.h"
#include "engine/assets/describe.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/host/screen.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/scene/scenes.h"
#include "framework/tag_layer.h"
#include "framework/tessel/ui.h"

namespace {

constexpr char kPath[] = "Assets/Game/UI/View_Transitions.prefab";
constexpr float kTouchMaskSeconds = 2.4f;
constexpr float kBlackCatchesSeconds = 0.6f;
constexpr float kWhollyDark = 0.52f;  // seconds into the clip; from then on, the screen is completely dark
constexpr Vec3 kChest{0, 0.75f, 0};

PerRun<Ref<View_Transitions>> _instance;

// Searches depth first and returns the first match, or null. An inactive object is skipped
// together with everything below it.
SceneObject* FindHero(const std::vector<SceneObject*>& among) {
  for (SceneObject* object : among) {
    if (!object->IsActive()) continue;
    if (object->tag == TagLayer::tag_Player) return object;
    if (SceneObject* below = FindHero(object->Children())) return below;
  }
  return nullptr;
}

}  // namespace

void View_Transitions::Describe(Type<View_Transitions>& type) {
  type.Fields<&View_Transitions::translateBlackUI, &View_Transitions::iris, &View_Transitions::TouchMask>();
}
DESCRIBED(View_Transitions);

View_Transitions* View_Transitions::Instance() {
  if (!*_instance) {
    UI::addView(kPath, UI::Layer::top);
    _instance = UI::getView<View_Transitions>();
  }
  return &**_instance;
}

void View_Transitions::ShowTranslateBlackUI(bool toBlack) {
  // Last among its siblings, so that it also covers the currency bar.
  Object()->SetIndex(Object()->Parent()->ChildCount() - 1);
  TouchMask->SetActive(true);
  Delay(kTouchMaskSeconds, [this] { TouchMask->SetActive(false); });

  translateBlackUI->SetActive(true);
  const Ref<engine::Image> black = translateBlackUI->NeedInChildren<engine::Image>();
  black->SetCatchesTouches(true);
  Delay(kBlackCatchesSeconds, [black] { black->SetCatchesTouches(false); });

  const Ref<engine::ClipPlayer> fade = translateBlackUI->NeedInChildren<engine::ClipPlayer>();
  fade->speed = toBlack ? 1 : -1;
  turnedFrame_ = Time::FrameCount();
  fade->Play("Fx_Transitions");
  // Two of these routines at once would both place the iris.
  keeping_.Stop();
  keeping_ = StartRoutine(KeepIrisOnHero());
}

void View_Transitions::OnLateFrame() {
  const engine::ClipPlayer* fade = translateBlackUI->GetInChildren<engine::ClipPlayer>();
  // Holds in both directions: the clip time climbs past this mark when closing, and falls below it
  // when opening.
  if (!fade || fade->ClipTime() < kWhollyDark) return;
  using enum engine::Graphics::Behind;
  // A new scene is first drawn in the frame after the one that built it.
  const bool isBuilt = fade->speed < 0 && Time::FrameCount() > turnedFrame_ + 1;
  // If the clip was turned in frame 100, frames 100 and 101 still count as Building, and
  // AboutToShow begins with 102.
  engine::Graphics::CoverWorld(isBuilt ? AboutToShow : Building);
}

// On the map, or if the player is out of view, the iris stays in the centre.
Routine View_Transitions::KeepIrisOnHero() {
  const Ref<engine::ClipPlayer> fade = translateBlackUI->NeedInChildren<engine::ClipPlayer>();
  Ref<SceneObject> hero;
  while (fade && fade->IsPlaying()) {
    // Searched again in each frame without a hero, because the old one goes with its scene and the
    // next may appear later.
    if (!hero) hero = FindHero(engine::SceneRoots());
    std::optional<Vec2> place;
    if (const engine::Camera* camera = engine::Camera::Main(); hero && camera) {
      const Vec3 seen = camera->WorldToScreen(hero->Position() + kChest);
      // A point behind the camera can also land inside the screen's rectangle, so its depth must
      // be positive.
      const bool isInPicture = seen.z > 0 && engine::Rect{{}, engine::Screen::Size()}.Contains(Vec2(seen));
      if (isInPicture) place = engine::ScreenToLocal(translateBlackUI, Vec2(seen));
    }
    iris->SetLocalPosition(place ? Vec3(*place, 0) : middle_);
    co_await NextFrame();
  }
}

void View_Transitions::Delay(float seconds, std::function<void()> action) {
  if (action) engine::Delay(this, seconds, std::move(action));
}
