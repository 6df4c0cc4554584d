#pragma once

#include "framework/engine_names.h"
#include "sdk/handler_list.h"

// The fake adverts on the debug canvas.
namespace Cloudmere::DebugCanvas {

// A fake rewarded video, which a developer finishes or cancels by hand.
class RewardedVideoAdDebugDisplay : public Component {
 public:
  void Show(std::function<void(bool)> onClose);
  void Complete() { Close(true); }
  void Cancel() { Close(false); }

  static void Describe(Type<RewardedVideoAdDebugDisplay>& type);

 private:
  void Close(bool isEnded);

  std::function<void(bool)> onClose_;
};

class InterstitialAdDebugDisplay : public Component {
 public:
  void Show(Action onClose);
  void Close();

  static void Describe(Type<InterstitialAdDebugDisplay>& type);

 private:
  Action onCloseAction;
};

// A fake banner. Its position is in advert units from the screen's top left corner, the template's anchor.
class BannerAdDebugDisplay : public Component {
 public:
  static constexpr float MinWidth = 300;
  static constexpr float Aspect = 0.347f;

  int Width() const { return width; }
  int Height() const { return height; }
  int Left() const { return left; }
  int Top() const { return top; }
  void SetWidth(int value);   // also sets the height
  void SetHeight(int value);  // only logs that it does nothing
  void SetLeft(int value) { SetStyle(value, top, width, height); }
  void SetTop(int value) { SetStyle(left, value, width, height); }
  void SetStyle(int newLeft, int newTop, int newWidth, int newHeight);

 private:
  void UpdateSizeAndPosition();

  int width = 0, height = 0, left = 0, top = 0;
};

class CustomAdDebugDisplay : public Component {
 public:
  void ShowCloseButton() { closeButton->SetActive(true); }
  void HideCloseButton() { closeButton->SetActive(false); }
  void SetPositionAndSize(Vec2 p, Vec2 size);  // canvas units, from the lower left
  void Hide() { Object()->SetActive(false); }

  Ref<SceneObject> closeButton;

  static void Describe(Type<CustomAdDebugDisplay>& type);
};

}  // namespace Cloudmere::DebugCanvas
