#pragma once

#include "engine/cameras/virtual_camera.h"
#include "framework/engine_names.h"

// The stage on which the wardrobe shows the roles.
class StaffChangeSkinStage : public Component {
 public:
  Ref<engine::VirtualCamera> skinVirtualCamera;
  int initSkinRoleID = 0;  // whose skins the player's body wore when the wardrobe opened

  void Show() { Object()->SetActive(true); }
  void Hide() { Object()->SetActive(false); }
};
