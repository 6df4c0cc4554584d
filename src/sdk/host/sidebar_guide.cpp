/*
 * Fills the sidebar view from its fields and decides whether it is shown. OnStart either calls
 * UpdateUI or switches the object off; Close leaves the hiding to the onClose bindings, and
 * NavigateToSidebar ends in the same Close. The subscription button only has to decide whether to
 * hide.
 */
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

void SidebarGuide::OnStart() {
  // Stark is the one host that keeps the view. The debugging host reports another value, so there
  // the object switches itself off.
  if (Orb::Host() == RuntimeHost::Stark) {
    UpdateUI();
  } else {
    Object()->SetActive(false);
  }
}

// Copies the current fields into the view, so it must be called again after a field has changed.
void SidebarGuide::UpdateUI() {
  if (gameIconImage) {
    gameIconImage->SetSprite(gameIcon);
    // Without an icon the image becomes an opaque black area.
    gameIconImage->SetColour(gameIcon ? Color{1, 1, 1, 1} : Color{0, 0, 0, 1});
  }
  if (gameNameText) gameNameText->SetText(RemoteConfig::Instance()->appName);
  // At most one of the two buttons is visible: `gotoSidebar` picks which, and with `showButton`
  // false both are hidden.
  if (gotoSidebarButton) gotoSidebarButton->SetActive(showButton && gotoSidebar);
  if (gotItButton) gotItButton->SetActive(showButton && !gotoSidebar);
}

void SidebarGuide::Show() {
  Analytics::LogSidebarShow();
  Object()->SetActive(true);
}

void SidebarGuide::Close() { engine::RunBindings(Object(), onClose); }

void SidebarGuide::NavigateToSidebar() {
  // Close follows at once, without waiting for an answer from the host.
  Orb::NavigateToSideBar();
  Close();
}

void SidebarGuide::Describe(Type<SidebarGuide>& type) {
  type.Fields<&SidebarGuide::gameIcon, &SidebarGuide::showButton, &SidebarGuide::gotoSidebar,
              &SidebarGuide::onClose, &SidebarGuide::gameIconImage, &SidebarGuide::gameNameText,
              &SidebarGuide::gotoSidebarButton, &SidebarGuide::gotItButton>();
  type.Calls<&SidebarGuide::Show, &SidebarGuide::Close, &SidebarGuide::NavigateToSidebar>();
}

void WxSubscribeButton::OnStart() {
  // No host is checked here: the flag alone hides the button, on every host.
  if (hideOnOtherPlatforms) Object()->SetActive(false);
}

void WxSubscribeButton::Describe(Type<WxSubscribeButton>& type) {
  type.Fields<&WxSubscribeButton::templateIds, &WxSubscribeButton::hideOnOtherPlatforms>();
}

}  // namespace Cloudmere

DESCRIBED(Cloudmere::SidebarGuide);
DESCRIBED(Cloudmere::WxSubscribeButton);
