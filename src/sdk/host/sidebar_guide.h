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

// Explains how to find the game in the host's sidebar; hidden on hosts without one. All references may be
// null.
class SidebarGuide : public Component {
 public:
  void UpdateUI();
  void Show();
  void Close();  // only runs onClose, which must hide the view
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

// A placeholder for a host's message subscription button. None of our hosts has one, so it does nothing.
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
