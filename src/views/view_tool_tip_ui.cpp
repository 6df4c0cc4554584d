#include "views/view_tool_tip_ui.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/interface/text.h"
#include "framework/tessel/alive_duration.h"
#include "framework/tessel/ui.h"

namespace {
constexpr char kPath[] = "Assets/Game/UI/View_ToolTipUI.prefab";
constexpr float kLifeSeconds = 1.5f;
}  // namespace

void View_ToolTipUI::Describe(Type<View_ToolTipUI>& type) {
  type.Field("txt_Tooltip", &View_ToolTipUI::txt_Tooltip);
  type.Field("animator_Tooltip", &View_ToolTipUI::animator_Tooltip);
}
DESCRIBED(View_ToolTipUI);

void View_ToolTipUI::Open(std::string_view content) {
  if (SceneObject* view = UI::addViewCanRepeat(kPath, UI::Layer::top)) {
    view->Need<View_ToolTipUI>()->ShowToolTipText(content);
  }
}

void View_ToolTipUI::ShowToolTipText(std::string_view content) {
  txt_Tooltip->SetText(content);
  animator_Tooltip->Play("Tips_up");
  Add<AliveDuration>()->setDuration(kLifeSeconds);
}
