#pragma once

#include <functional>
#include <map>
#include <memory>

#include "framework/vela/singleton.h"

namespace engine {
class Camera;
class NavSurface;
}  // namespace engine

class StaffChangeSkinStage;
class StaffFriendCtr;
class StaffPetCtr;
class StaffRoleBase;
class StaffRoleLogic;
class StaffRoom;
class StaffScene;

// The hub of the scene at home: it builds the houses, shows one at a time and puts the family into it.
class StaffManager : public SingletonBehaviour<StaffManager> {
 public:
  Ref<SceneObject> TempLayer;  // parent of the houses, people and props created at runtime
  Ref<engine::Camera> main_camera;
  Ref<engine::Camera> UI_3D_Camera;  // may be null: the main camera also shows the signs in the house
  Ref<StaffRoleLogic> roleLogic;
  Ref<StaffChangeSkinStage> changeSkinStage;  // null in a scene without a wardrobe

  int houseId = 1;
  Ref<StaffScene> curStaffScene;  // null until the first house is shown
  Ref<StaffFriendCtr> friendCtr;
  Ref<StaffPetCtr> petCtr;
  Ref<engine::NavSurface> navSurface;  // the nav mesh of the house built last
  bool isConvertEnd = false;  // false from the start of a house change until a second after the arrival

  // Called by the scene's entry object once the house's files are loaded. When it returns, the family is in
  // the house.
  void Init();

  // Houses

  // Does nothing if that house is already shown. `action` runs on arrival.
  void ConvertScene(int targetHouseId, std::function<void()> action = {});
  void ConvertScene();  // to the next unlocked house
  void CreateHouse(int id);

  // The family

  void CreateFriends();
  void RefreshFriendPos(bool isInit);
  void CreatePets(Vec3 position);                  // kZero means the house's own spot for the pet
  void RefreshPetPos(bool isInit, Vec3 position);  // `position` only matters with `isInit`
  void RefreshAI();
  void RefreshRoleSkin();                    // call it when the wardrobe has closed
  Ref<StaffRoleBase> GetMasterRole() const;  // the body that looks like the main character
  Ref<StaffRoleBase> GetFriendRole() const;

  // Buy tips

  void RefreshBuyTip();
  void ShowHideAllBuyTip(bool show);    // shows or hides the tips of groups already bought
  std::shared_ptr<void> HoldBuyTips();  // hides the tips of bought groups while the result is kept
  void ForceShowAllBuyTip();
  void ForceHideAllBuyTip();
  bool IsShowBuyTip() const { return isShowBuyTip && tipHold_.expired(); }
  bool IsShowBuyTipByPop() const { return isShowBuyTipByPop; }

  // Rooms of the current house; -1 means no room

  int PlayerInRoomId() const { return _playerInRoomId; }
  void SetPlayerInRoomId(int roomId) { _playerInRoomId = roomId; }
  int GetInRoomId(Vec3 position, float offset) const;
  int GetRoomIndexByRoomId(int roomId) const;
  StaffRoom* GetRoomByRoomId(int roomId) const;

  void TryRefreshTask() {}  // tasks refresh themselves

  static void Describe(Type<StaffManager>& type);
  void OnWake() override;
  void OnDestroy() override;
  void OnFrame() override;

 private:
  Routine IEConvertScene(int targetHouseId, std::function<void()> action);
  void BuildHouse(int id);
  void Arrive(int targetHouseId, Vec3 playerPos);  // kZero means the house's own spot for the player
  void DressRoles();
  void RefreshBuyTipSoon();
  void SwapBodies();

  std::map<int, Ref<StaffScene>> _staffSceneDic;  // null for a house whose template is missing
  int switches_ = 0;  // number of house changes; only the latest may set isConvertEnd
  int _playerInRoomId = -1;
  bool isShowBuyTip = true;
  std::weak_ptr<void> tipHold_;
  bool areTipsHeld_ = false;
  bool isShowBuyTipByPop = true;
  Vec3 lastPos{};  // the player's position in the last frame
  bool tipsAreStale_ = false;
};
