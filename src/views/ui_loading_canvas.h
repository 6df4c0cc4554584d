#pragma once

#include "framework/engine_names.h"

namespace engine {
class Image;
}

// The loading screen, created once and kept across scenes. The code that loads a scene fills its bar.
class UI_LoadingCanvas : public Component {
 public:
  static void Describe(Type<UI_LoadingCanvas>& type);
  static UI_LoadingCanvas* Instance();  // creates it if there is none

  void Show();  // with an empty bar
  void Hide() { Object()->SetActive(false); }

  void OnWake() override;

  Ref<engine::Image> loadingBar;
};
