#include "views/view_transitions.h"

#include "engine/animation/clip_player.h"
#include "engine/assets/describe.h"
#include "engine/interface/image.h"
#include "framework/tessel/ui.h"

namespace {

constexpr char kPath[] = "Assets/Game/UI/View_Transitions.prefab";
constexpr float kTouchMaskSeconds = 2.4f;
constexpr float kBlackCatchesSeconds = 0.6f;

PerRun<Ref<View_Transitions>> _instance;

}  // namespace

void View_Transitions::Describe(Type<View_Transitions>& type) {
  type.Fields<&View_Transitions::translateBlackUI, &View_Transitions::TouchMask>();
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
  Object()->SetIndex(Object()->Parent()->ChildCount() - 1);
  TouchMask->SetActive(true);
  Delay(kTouchMaskSeconds, [this] { TouchMask->SetActive(false); });

  translateBlackUI->SetActive(true);
  const Ref<engine::Image> black = translateBlackUI->NeedInChildren<engine::Image>();
  black->SetCatchesTouches(true);
  Delay(kBlackCatchesSeconds, [black] { black->SetCatchesTouches(false); });

  const Ref<engine::ClipPlayer> fade = translateBlackUI->NeedInChildren<engine::ClipPlayer>();
  fade->speed = toBlack ? 1 : -1;
  fade->Play("Fx_Transitions");
}

void View_Transitions::Delay(float seconds, std::function<void()> action) {
  if (action) engine::Delay(this, seconds, std::move(action));
}
