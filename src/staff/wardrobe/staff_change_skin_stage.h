#pragma once

#include <map>

#include "engine/cameras/virtual_camera.h"
#include "framework/engine_names.h"
#include "state/tables/enums.h"

class StaffRoleGenerator;

// The stage behind the wardrobe. While it shows, it has a body for each role of the player. The one being
// dressed stands in front of the camera, strikes poses and turns with the finger.
class StaffChangeSkinStage : public Component {
 public:
  Ref<SceneObject> generatorTemplate;
  float rotateAngleSpeed = 1;  // degrees per second, for each canvas unit that the finger moves in a frame
  float attenuationSpeed = 1;  // how soon the body stops turning after a flick
  Ref<engine::VirtualCamera> skinVirtualCamera;
  int curRoleId = 0;
  int initSkinRoleID = 0;  // the role whose skins the player's body wore when the wardrobe opened

  void Show();
  void Hide();
  void Init();
  void Clear();

  Ref<StaffRoleGenerator> Body() const { return _generatorDic.at(curRoleId); }
  void ShowBody();
  void HideBody();  // the body shrinks away
  void ChangeNextRole();
  void ChangeEquipment(ESkinPart part, int itemId);  // saves the change and dresses the body
  void ChangeControlRole(int roleId);  // only saves it; the bodies swap when the wardrobe closes
  void AutoRotate() {}                 // only the finger turns a body

  static void Describe(Type<StaffChangeSkinStage>& type);
  void OnFrame() override;

 private:
  void CreateBody(int roleId);
  void FollowFinger();
  void Coast();
  void Turn();
  void Pose();

  std::map<int, Ref<StaffRoleGenerator>> _generatorDic;
  float changeIdleTime = 0;  // seconds to the next pose
  std::string lastAniName;

  Vec2 lastOperatePos{};
  float horizontalValue = 0;  // canvas units per frame, positive to the left
  float dirFloat = 0;         // sign of horizontalValue while the body coasts, else 0
  float curAttenuationSpeed = 0;
  float originAngle = 0;  // yaw at which the coasting began
};
