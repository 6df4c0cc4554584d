#pragma once

#include "framework/engine_names.h"

class MiniGameButtonController;
class View_GoldAndDiamondUI;

enum class OperationType { SideBar, ToDeskDY, ToDeskWX, Collect };
DESCRIBED_ENUM(OperationType, SideBar, ToDeskDY, ToDeskWX, Collect)

// The panel where the player collects a host's gift. Below its second child are "Text" (already collected),
// "GotoBtn" and "GetBtn", whose first child is its locked cover.
class OperationPanelController : public Component {
 public:
  void RefreshUI();
  void Hide() { Object()->SetActive(false); }

  void SideBarGet();
  void SideBarGOTest() {}
  void CollectGo();
  void CollectGet();
  void AddToDesk() { Hide(); }
  void AddToDeskGet();
  void GetSkillItem(int type, int count);

  OperationType operationType = OperationType::SideBar;
  Ref<MiniGameButtonController> controller;

  static void Describe(Type<OperationPanelController>& type);

 private:
  void OnWake() override { bg = Object()->NeedChild(1); }
  void OnEnable() override { RefreshUI(); }
  void OnStart() override { RefreshUI(); }
  void OnDisable() override;

  void ShowGift(bool isTaken, bool& hasEntered, bool entersNow);
  void TakeGoldGift(std::string_view key);
  Routine GetMoney(int value);
  Routine TextNumberUpdate(Ref<SceneObject> startPoint, int endNum);

  Ref<SceneObject> bg;
  Ref<View_GoldAndDiamondUI> fadedBar_;
};
