#pragma once

#include <vector>

#include "framework/engine_names.h"

namespace engine {
class Rectangle;
class Sprite;
}  // namespace engine

// Preferences that are set once the player has taken the gift.
inline constexpr std::string_view kSideBarGiftKey = "isGotGiftFromSideBar";
inline constexpr std::string_view kCollectGiftKey = "isGotGiftFromCollect";

enum class MiniGameButtonType { SideBar, Collect, ToDeskTop };
DESCRIBED_ENUM(MiniGameButtonType, SideBar, Collect, ToDeskTop)

// A button for one of a mini-game host's gifts, or for recording a video. No host of this game has these, so
// the button hides itself before its first frame. If it is shown again, it works. Its first child is its red
// dot.
class MiniGameButtonController : public Component {
 public:
  void ButtonClick();
  void StartRecording();
  void EndRecording();
  void RefreshDot();  // shows the dot if the gift hasn't been taken; never hides it
  void HideDot();

  Ref<SceneObject> sidebarPanel, collectPanel, toDeskTopPanelWX, toDeskTopPanelDY;
  MiniGameButtonType _buttonType = MiniGameButtonType::SideBar;
  bool isShareButton = false;
  std::vector<std::shared_ptr<engine::Sprite>> _sprites;  // start recording, end it, share

  static void Describe(Type<MiniGameButtonController>& type);

 private:
  void OnStart() override;
  bool IsGiftTaken() const;
  void ShowShareState();

  Ref<SceneObject> dot;
  double startTime = 0;
};

// Marks elements that would have to make room for a host's menu button. No host of this game has one.
class AdaptMenuButton : public Component {
 public:
  void MovePosition() {}

  Ref<engine::Rectangle> parentCanvas, rect;

  static void Describe(Type<AdaptMenuButton>& type);

 private:
  void OnStart() override;
};
