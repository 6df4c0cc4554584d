#pragma once

#include "framework/engine_names.h"

namespace engine {
class Animator;
class Image;
class Text;
}  // namespace engine

// The colour game's controls.
class View_ColorMix : public Component {
 public:
  Ref<SceneObject> pots;  // each child has an image "paint" in its colour and a badge "drops"
  Ref<engine::Image> wanted, mix;
  Ref<SceneObject> emptyMix;
  Ref<engine::Text> clientName, speech;
  Ref<SceneObject> btnPaint, btnNoPaint, btnClear;

  static void Describe(Type<View_ColorMix>& type);
};

// The colour game: the player mixes a colour from the pots and paints a piece of furniture with it. The
// client judges the result.
class MiniGame_ColorMix : public Component {
 public:
  static float Closeness(Color a, Color b);  // 1 for equal colours, 0 for black and white

  Color wanted;
  Ref<engine::Animator> client;
  Ref<SceneObject> cheer;

  static void Describe(Type<MiniGame_ColorMix>& type);
  void OnStart() override;
  void OnDestroy() override;

 private:
  void AddDrop(int pot);
  void StartAgain();
  std::optional<Color> Mix() const;  // empty if there are no drops
  void ShowMix();
  Routine Paint();
  Routine Win();

  Ref<View_ColorMix> view_;
  std::vector<int> drops_;  // the number of drops from each pot
  bool isPainting_ = false;
};
