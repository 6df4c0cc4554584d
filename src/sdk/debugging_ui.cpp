/*
 * Shows one overlay whose controls set the debug switches. Enable creates it on first use and
 * afterwards only activates it again; Disable hides it without destroying it. Text typed on the
 * host's keyboard returns through the handler set in OnEnable, and DebugIaaTracking then passes
 * the field's text on.
 */
#include "sdk/debugging_ui.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/interface/text.h"
#include "engine/interface/text_field.h"
#include "sdk/adverts/iaa.h"
#include "sdk/debugging_features.h"
#include "sdk/dev_log.h"
#include "sdk/orb.h"

namespace Cloudmere {
namespace {
PerRun<Ref<DebuggingUI>> instance;
}

void DebuggingUI::Enable() {
  DevLog::Log("[DebuggingUI] Enable");
  if (!*instance) {
    const Ref<SceneObject> overlay = Copy(engine::BuiltIn("DebuggingUI"));
    if (!overlay) return;  // the loader has logged why
    *instance = overlay->Need<DebuggingUI>();
    // Without this, a scene change would take the overlay away while the game goes on.
    overlay->KeepAcrossScenes();
  }
  (*instance)->Object()->SetActive(true);
}

void DebuggingUI::Disable() {
  DevLog::Log("[DebuggingUI] Disable");
  if (*instance) (*instance)->Object()->SetActive(false);
}

void DebuggingUI::OnEnable() {
  ShowFakeAdState();
  // Captures the field instead of this component, and checks it, because the keyboard may complete
  // after the overlay has gone.
  Orb::OnKeyboardComplete([field = keelId](const std::string& text) {
    if (field) field->SetText(text);
  });
}

void DebuggingUI::DebugIaaTracking() { DebuggingFeatures::DebugIaaTracking(keelId->GetText()); }
void DebuggingUI::ClearData() { DebuggingFeatures::ClearData(); }

void DebuggingUI::FakeAd() {
  if (IAA::IAA::IsDebugging()) {
    IAA::IAA::DisableDebugging();
  } else {
    IAA::IAA::EnableDebugging();
  }
  // Reads the state back from IAA, so the label shows what is really set: from "Off", a click
  // enables debugging and shows "On".
  ShowFakeAdState();
}

void DebuggingUI::ShowFakeAdState() { fakeAdState->SetText(IAA::IAA::IsDebugging() ? "On" : "Off"); }

void DebuggingUI::OnInputSelect() { Orb::ShowKeyboard(); }
void DebuggingUI::OnInputDeselect() { Orb::HideKeyboard(); }

void DebuggingUI::Describe(Type<DebuggingUI>& type) {
  // The class itself assigns none of these references and mostly uses them unchecked, so the
  // prefab has to fill them.
  type.Fields<&DebuggingUI::container, &DebuggingUI::keelId, &DebuggingUI::fakeAdState>();
  type.Calls<&DebuggingUI::ToggleShowHide, &DebuggingUI::DebugIaaTracking, &DebuggingUI::ClearData,
             &DebuggingUI::FakeAd, &DebuggingUI::OnInputSelect, &DebuggingUI::OnInputDeselect>();
}

}  // namespace Cloudmere

DESCRIBED(Cloudmere::DebuggingUI);
