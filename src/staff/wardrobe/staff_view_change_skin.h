#pragma once

#include "staff/views/staff_view_main_ui.h"
#include "state/tables/enums.h"

class SkinCardList;
class StaffUI_ItemPopup;
class StaffUI_SkinNode;

// The wardrobe. It lists the skins that the role on the stage can wear, part by part.
class StaffView_ChangeSkin : public StaffPopup {
 public:
  Ref<SceneObject> btn_close;
  Ref<SceneObject> obj_skinExchange_lock, obj_skinExchange_unlock;  // the latter is the button itself
  Ref<SkinCardList> list;
  Ref<StaffUI_ItemPopup> staffUI_ItemPopup;
  int selected_btn_tops_index = 0;  // an ESkinPart
  int curRoleId = 0;                // the role on the stage

  void Init() override;
  void Show() override;
  void Hide() override;
  void Cover();  // hides controls and body; Show brings them back

  void ShowSkinPopup(int skinId, int sort);
  void ShowSkinPopup(int skinId);              // without buttons, only to look at
  void RefreshSkinItem(int skinId, int sort);  // dresses the role; `skinId` -1 takes the selected part off
  void RefreshListNotReorder(int skinId, int sort);
  void RefreshSkinItemList();
  void UpdateItemTopIcon();
  void ShowAttributeChange(std::string_view attribute, float value);

  static void Describe(Type<StaffView_ChangeSkin>& type);

 private:
  ESkinPart SelectedPart() const { return static_cast<ESkinPart>(selected_btn_tops_index); }
  void SelectTab(int index);
  void SelectMostInterestingTab();
  void RefreshTopBtn();
  void RefreshList();
  std::vector<int> CopiesToShow(int worn) const;

  void RefreshCurrentRole();
  void ShowNextRole();
  void ControlNextRole();
  void ShowExchangeEntrance(bool unlocked);

  Ref<SceneObject> controls;
  std::vector<Ref<SceneObject>> btn_tops;       // child 0 is the plain look, child 1 the selected one
  std::vector<Ref<StaffUI_SkinNode>> item_top;  // cards of the worn skins; empty in the current layout
  Ref<SceneObject> btn_friends, btn_self;
  Ref<SceneObject> obj_switchControlRole, btn_switchControlRoleMe, btn_switchControlRoleBot;
  Ref<SceneObject> obj_skinManual, obj_skinManualRewardTip;
  Ref<SceneObject> attributeChangeNode;

  int curSortIndex = 0;  // index of the card shown as worn, if several cards have that skin
  int selectedSkinId_ = -1;
  RoutineHandle unlocking_, albumMark_;
};
