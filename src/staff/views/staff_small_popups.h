// The small windows of the house.
#pragma once

#include <string>
#include <vector>

#include "staff/views/staff_view_main_ui.h"

struct Pet_ItemModel {
  int item_Id = 0;
  std::string item_Name;

  static void Describe(Type<Pet_ItemModel>& type);
};

class Pet_SlotView : public Component {
 public:
  void Init(const Pet_ItemModel& model);

 private:
  void Adopt(int petId);

  Ref<SceneObject> _selectObj, _selectedObj;
};

// The player picks one of three dogs. The window closes a second after the choice, and can't be closed
// without one.
class StaffView_PetsMenu : public Component {
 public:
  static constexpr char kPath[] = "Assets/GameStaff/Prefab/UI/StaffView_PetsMenu.prefab";

  void Init();
  void Show();
  void Hide(bool isNeedTransition);

  static void Describe(Type<StaffView_PetsMenu>& type);
  void OnWake() override { Init(); }

 private:
  Ref<SceneObject> petsRoot, antiMaskObj;
  std::vector<Pet_ItemModel> petItemModels;  // in the order of the slots
};

class StaffView_PhotoPop : public StaffPopup {
 public:
  void Init() override;
  void Show() override { Object()->SetActive(true); }
  void Hide() override { Object()->SetActive(false); }

  static void Describe(Type<StaffView_PhotoPop>& type);
  void OnWake() override;

 private:
  Ref<SceneObject> btn_close;
};

// Explains once what coupons are for.
class StaffView_SkipVideoAdsTips : public Component {
 public:
  static constexpr char kPath[] = "Assets/GameStaff/Prefab/UI/StaffView_SkipVideoAdsTips.prefab";

  void Hide();  // destroys the view

  static void Describe(Type<StaffView_SkipVideoAdsTips>& type);
  void OnStart() override;

 private:
  Ref<SceneObject> CloseButton1;
};
