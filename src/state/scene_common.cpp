/*
 * Creates the shared object unless one exists, keeps it across scenes, and destroys any further
 * copy as it wakes.
 */
#include "state/scene_common.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "state/global_data.h"

DESCRIBED(SceneCommon);

void SceneCommon::Init() {
  if (instance) return;
  Copy(engine::BuiltIn("SceneCommon"));
  GlobalData::Init();
}

void SceneCommon::OnWake() {
  if (instance) {
    DestroyNow(Object());
    return;
  }
  instance = this;
  Object()->KeepAcrossScenes();
}
