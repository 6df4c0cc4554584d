#include "sdk/host/sidebar_guide.h"

#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "engine/interface/bindings.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "sdk/analytics.h"
#include "sdk/orb.h"
#include "sdk/remote_config.h"

namespace Cloudmere {

void SidebarGuide::OnStart() { Orb::Host() == RuntimeHost::Stark ? UpdateUI() : Object()->SetActive(false); }

void SidebarGuide::UpdateUI() {
  if (gameIconImage) {
    gameIconImage->SetSprite(gameIcon);
    gameIconImage->SetColour(gameIcon ? Color{1, 1, 1, 1} : Color{0, 0, 0, 1});
  }
  if (gameNameText) gameNameText->SetText(RemoteConfig::Instance()->appName);
  if (gotoSidebarButton) gotoSidebarButton->SetActive(showButton && gotoSidebar);
  if (gotItButton) gotItButton->SetActive(showButton && !gotoSidebar);
}

void SidebarGuide::Show() {
  Analytics::LogSidebarShow();
  Object()->SetActive(true);
}

void SidebarGuide::Close() { engine::RunBindings(Object(), onClose); }

void SidebarGuide::NavigateToSidebar() {
  Orb::NavigateToSideBar();
  Close();
}

void SidebarGuide::Describe(Type<SidebarGuide>& type) {
  type.Field("gameIcon", &SidebarGuide::gameIcon);
  type.Field("showButton", &SidebarGuide::showButton);
  type.Field("gotoSidebar", &SidebarGuide::gotoSidebar);
  type.Field("onClose", &SidebarGuide::onClose);
  type.Field("gameIconImage", &SidebarGuide::gameIconImage);
  type.Field("gameNameText", &SidebarGuide::gameNameText);
  type.Field("gotoSidebarButton", &SidebarGuide::gotoSidebarButton);
  type.Field("gotItButton", &SidebarGuide::gotItButton);
  type.Call("Show", &SidebarGuide::Show);
  type.Call("Close", &SidebarGuide::Close);
  type.Call("NavigateToSidebar", &SidebarGuide::NavigateToSidebar);
}

void WxSubscribeButton::OnStart() {
  if (hideOnOtherPlatforms) Object()->SetActive(false);
}

void WxSubscribeButton::Describe(Type<WxSubscribeButton>& type) {
  type.Field("templateIds", &WxSubscribeButton::templateIds);
  type.Field("hideOnOtherPlatforms", &WxSubscribeButton::hideOnOtherPlatforms);
}

}  // namespace Cloudmere

DESCRIBED(Cloudmere::SidebarGuide);
DESCRIBED(Cloudmere::WxSubscribeButton);
