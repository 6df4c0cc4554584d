#pragma once

#include "framework/engine_names.h"

namespace engine {
class Text;
class TextField;
}  // namespace engine

namespace Cloudmere {

// The overlay that sets the debug switches: builtin/DebuggingUI.prefab. Created once per run.
class DebuggingUI : public Component {
 public:
  static void Enable();
  static void Disable();

  void ToggleShowHide() { container->SetActive(!container->IsActiveSelf()); }
  void DebugIaaTracking();
  void ClearData();
  void FakeAd();
  void OnInputSelect();
  void OnInputDeselect();

  Ref<SceneObject> container;
  Ref<engine::TextField> keelId;
  Ref<engine::Text> fakeAdState;

  static void Describe(Type<DebuggingUI>& type);

 private:
  void OnWake() override { container->SetActive(false); }
  void OnEnable() override;
  void ShowFakeAdState();
};

}  // namespace Cloudmere
