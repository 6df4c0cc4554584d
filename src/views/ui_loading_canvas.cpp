/*
 * Keeps one loading screen alive: Instance creates it on demand and OnWake registers it.
 */
#include "views/ui_loading_canvas.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "framework/vela/tools.h"

namespace {
PerRun<Ref<UI_LoadingCanvas>> _instance;
}

void UI_LoadingCanvas::Describe(Type<UI_LoadingCanvas>& type) {
  type.Fields<&UI_LoadingCanvas::loadingBar>();
}
DESCRIBED(UI_LoadingCanvas);

UI_LoadingCanvas* UI_LoadingCanvas::Instance() {
  // The next line relies on the copy's OnWake having set _instance.
  if (!*_instance) Copy(engine::BuiltIn("LoadingCanvas"));
  return &**_instance;
}

void UI_LoadingCanvas::OnWake() {
  // A second canvas, such as one placed in a scene, removes itself and leaves the first in use.
  if (*_instance) return DestroyNow(Object());
  _instance = this;
  Tools::adaptScreen(Get<engine::Canvas>());
  Object()->KeepAcrossScenes();
}

void UI_LoadingCanvas::Show() {
  Object()->SetActive(true);
  loadingBar->SetFill(0);
}
