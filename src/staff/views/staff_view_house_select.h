#pragma once

#include <vector>

#include "framework/engine_names.h"

namespace engine {
class GridLayout;
class Rectangle;
class ScrollView;
class Text;
}  // namespace engine

// One house of the list. A tap selects it. Its button then takes the player there.
class HouseSlotView : public Component {
 public:
  void Init(int index);  // `index` is the house's id
  void RefreshSlotView();

 private:
  bool IsUnlocked() const;
  void Select();
  void Travel();

  int _houseId = 0;
  Ref<SceneObject> _unlockRoot, _notUnlockRoot, _hereObj, _selectBtnObj, _lockObj, _clickMaskObj,
      _lightCircleObj;
  Ref<engine::Text> _TitleText, countText_;
};

// The list of the houses.
class StaffView_HouseSelect : public Component {
 public:
  static constexpr char kPath[] = "Assets/GameStaff/Prefab/UI/StaffView_HouseSelect.prefab";

  Ref<engine::Rectangle> scrollArea;  // the slots, and an empty row for future houses
  Ref<engine::GridLayout> listContent;
  Ref<SceneObject> slotsRoot;  // its children are the houses, in order from 1
  Ref<engine::ScrollView> scrollRect_Component;

  void RefreshView(bool first);  // `first` also sets the size of the list

  static void Describe(Type<StaffView_HouseSelect>& type);
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<SceneObject> _closeMaskObj, closeButton_;
  std::vector<Ref<HouseSlotView>> _houseSlotViews;
  Vec2 _originPos{};
};
