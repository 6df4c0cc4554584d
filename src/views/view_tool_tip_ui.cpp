#include "views/view_tool_tip_ui.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/interface/text.h"
#include "framework/tessel/alive_duration.h"
#include "framework/tessel/ui.h"

namespace {
constexpr char kPath[] = "Assets/Game/UI/View_ToolTipUI.prefab";
constexpr float kLifeSeconds = 1.5f;

// Canvas units. The message starts above its subject's speech bubble. If there is no room, it starts so far
// below the subject that it disappears before it reaches the subject.
constexpr float kAboveSubject = 200;
constexpr float kBelowSubject = 240;
constexpr float kHighSubject = 400;  // above the screen's centre; there is no room over higher subjects
}  // namespace

void View_ToolTipUI::Describe(Type<View_ToolTipUI>& type) {
  type.Fields<&View_ToolTipUI::txt_Tooltip, &View_ToolTipUI::animator_Tooltip>();
}
DESCRIBED(View_ToolTipUI);

SceneObject* View_ToolTipUI::Create(std::string_view content) {
  SceneObject* view = UI::addViewCanRepeat(kPath, UI::Layer::top);
  if (view) view->Need<View_ToolTipUI>()->ShowToolTipText(content);
  return view;
}

void View_ToolTipUI::Open(std::string_view content) { Create(content); }

void View_ToolTipUI::Open(std::string_view content, Vec3 subject) {
  SceneObject* view = Create(content);
  if (!view) return;
  const float height = view->ToLocal(UI::WorldPosConvertToScreenPos(subject)).y;
  const float wanted = height + (height < kHighSubject ? kAboveSubject : -kBelowSubject);
  const float own = view->NeedChild(0)->LocalPosition().y;
  view->SetLocalPosition(view->LocalPosition() + kUp * (wanted - own));
}

void View_ToolTipUI::ShowToolTipText(std::string_view content) {
  txt_Tooltip->SetText(content);
  animator_Tooltip->Play("Tips_up");
  Add<AliveDuration>()->setDuration(kLifeSeconds);
}
