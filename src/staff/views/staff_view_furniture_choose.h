#pragma once

#include <string>
#include <vector>

#include "framework/engine_names.h"
#include "staff/views/hud_hold.h"

namespace engine {
class Animator;
class Button;
class Text;
}  // namespace engine
class Staff_IFurnitureNode;
class StaffRoom;
struct meta家具表_Entity;

// The view in which the player previews, buys and selects the variants of one furniture group.
class StaffView_FurnitureChoose : public Component {
 public:
  std::vector<Ref<SceneObject>> chooseList;  // the cards; the first shows variant 1
  Ref<engine::Button> btn_close;
  Ref<SceneObject> bg;
  Ref<SceneObject> shield;  // blocks taps while this view closes
  Ref<engine::Text> txt_title;
  int expState = 0;  // the result of StaffRoom::Buy for the last purchase

  void Init();
  void Show(int roomId, int furnitureGroupIndex, int count, const std::string& groupName,
            const std::vector<std::string>& furnitureNameList);
  void Close();  // does nothing if this view is already closing
  void DelayHide(float t);
  // During a choice, also undoes the preview and restores the camera and the HUD.
  void Hide();
  bool IsChoosing() const { return isChoosing_; }  // from Show until this view begins to close
  bool IsChoosing(int roomId, int furnitureGroupIndex) const {
    return isChoosing_ && _roomId == roomId && _furnitureGroupIndex == furnitureGroupIndex;
  }

  void RefreshPreviewBg(int curPreviewIndex);
  void RefreshBtn();

  std::vector<Staff_IFurnitureNode*> chooseListInterface() const;
  const meta家具表_Entity* FurnitureData() const { return _furnitureData; }

  static void Describe(Type<StaffView_FurnitureChoose>& type);
  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<StaffRoom> Room() const;
  void DealCards(int count, const std::vector<std::string>& furnitureNameList);

  const meta家具表_Entity* _furnitureData = nullptr;
  Ref<engine::Animator> _animator;
  int _houseId = 0, _roomId = 0, _furnitureGroupIndex = 0;
  bool isChoosing_ = false;
  HudHold hud_;  // held while choosing; then released, either at once or when the camera is back
  RoutineHandle pendingHide_;
};
