#pragma once

#include <vector>

#include "staff/views/staff_view_main_ui.h"

namespace engine {
class Rectangle;
class ScrollView;
class Text;
}  // namespace engine
class StaffSlot_GameShop;

// The shop. Each slot sells once. When the refresh time has passed and the shop is open, all slots get new
// offers.
class StaffView_GameShop : public StaffPopup {
 public:
  Ref<SceneObject> storyGuideObj;  // a copy of slot 1 that covers it, with a free offer

  void Init() override;
  void Show() override;
  void Hide() override;
  void RefreshWindow();
  void ShowAttributeChange(std::string_view text, float value);

  Routine ShowStoryGuide();  // scrolls to the slots and points the finger at storyGuideObj
  void EndStoryGuide();

  static void SetFresh(bool fresh);  // shows or hides the red dot on the shop's button

  static void Describe(Type<StaffView_GameShop>& type);

 private:
  void InitRedDotByHeart();
  void RefreshView();
  void RefreshSlots(bool isStorageData);
  Routine Heartbeat();
  Routine ScrollTo(Ref<engine::Rectangle> block);

  Ref<engine::ScrollView> StoreScrollRect;
  Ref<engine::Rectangle> viewport_Content, timeLimitGiftTs;
  Ref<engine::Text> timeStamp_Text;
  Ref<SceneObject> _closeMaskObj, closeButton, itemsRoot, attributeChangeNode, storyAntiMask;
  std::vector<Ref<StaffSlot_GameShop>> _shopSlotViews;
  Ref<StaffSlot_GameShop> firstSlotView;
  RoutineHandle heartbeat_;
};
