#pragma once

#include <optional>

#include "framework/delegate.h"
#include "framework/engine_names.h"
#include "framework/vela/singleton.h"
#include "state/tables/enums.h"

// The item ids that a role wears. A suit's id is in JumpsuitID, Cloth and Pants at once.
struct RoleSkinData {
  static constexpr int kNothing = -1;

  bool isWearing(int skinId) const;
  bool operator==(const RoleSkinData&) const = default;

  bool isJumpsuit = false;
  int JumpsuitID = kNothing;
  int Hat = kNothing;
  int Cloth = kNothing;
  int Pants = kNothing;
  int Shoes = kNothing;

  static void Describe(Type<RoleSkinData>& type);
};

// The skins that each role wears. While the player controls a companion, the main character and the companion
// show each other's skins.
class EquipmentManager : public SingleTemplate<EquipmentManager> {
 public:
  static constexpr char RoleSkinEquipment[] = "RoleSkinEquipment";

  void Init();
  void SaveCurrentControlRoleID(int roleId);
  int GetUsingSkinRoleID(int roleId) const;  // the role whose skins this role shows

  RoleSkinData GetRoleSkinData(int roleId);  // a role without a record gets an empty one
  void AddFriendEquipData(int roleId);
  int GetEquipedSkinID(int roleId, ESkinPart part) const;
  bool IsJumpSuit(int roleId) const;

  // `itemId` -1 takes the part off. To take off a suit, pass 上衣 or 裤子, not 上下装.
  void EquipmenetSkin(int roleId, int itemId, ESkinPart part);

  // These list an id once for each role that wears it.
  std::vector<int> GetOtherRoleUsedEquip(int roleId) const;
  std::vector<int> GetAllRoleUsedEquip() const;
  std::vector<int> GetAllRoleUsedEquip(ESkinPart part, int quality) const;

  // Tells the player how a change of clothes affects an attribute, in percent. The wardrobe sets this to one
  // of its own methods. Once the wardrobe is destroyed, calling it does nothing.
  std::optional<Delegate<std::string_view, float>> showAttributeChange;
  static Routine DelayShowAttritube(std::string attribute, float value, float delay);

 private:
  void RemoveSkin(RoleSkinData& worn, ESkinPart part);
  void ReplaceSkin(RoleSkinData& worn, int itemId);
  void ShowTip(std::string_view attribute, float value);
  void ShowCapacityThenSpeed(float capacity, float speed);
  void Save();

  OrderedMap<int, RoleSkinData> _skinDataDic;
  int controlledRole_ = 0;
};
