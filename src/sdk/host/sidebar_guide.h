#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/interface/button.h"
#include "framework/engine_names.h"

namespace engine {
class Image;
class Sprite;
class Text;
}  // namespace engine

namespace Cloudmere {

// Tells how to find the game in the host's sidebar, and hides on a host without one. Any part may be none.
class SidebarGuide : public Component {
 public:
  void UpdateUI();
  void Show();
  void Close();  // only raises onClose: hiding it is the view's business
  void NavigateToSidebar();

  std::shared_ptr<engine::Sprite> gameIcon;
  bool showButton = true;
  bool gotoSidebar = false;
  std::vector<engine::ClickBinding> onClose;
  Ref<engine::Image> gameIconImage;
  Ref<engine::Text> gameNameText;
  Ref<SceneObject> gotoSidebarButton, gotItButton;

  static void Describe(Type<SidebarGuide>& type);

 private:
  void OnStart() override;
};

// The place of a host's button for message subscriptions. No host of ours has one, so it subscribes nothing.
class WxSubscribeButton : public Component {
 public:
  void SetSubscribeAction(std::function<void(bool)> success) { onSuccess = std::move(success); }

  std::vector<std::string> templateIds;
  bool hideOnOtherPlatforms = false;
  std::function<void(bool)> onSuccess;

  static void Describe(Type<WxSubscribeButton>& type);

 private:
  void OnStart() override;
};

}  // namespace Cloudmere
