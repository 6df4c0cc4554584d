#pragma once

#include <map>
#include <vector>

#include "framework/vela/singleton.h"

// The items from the packs opened so far, in order.
struct GiftHaul {
  std::vector<int> items;
  std::vector<bool> isNew;  // whether the player had no such item before

  void Open(int packId);  // replaces one pack in the inventory with its items
};

// Belongs on a box of packs in the house. Walking into the box opens them.
class StaffGiftTrigger : public Component {
 public:
  int id = 0;
  int count = 0;

  void OnTriggerStay(Collider* other) override;  // Stay, not Enter: the box waits until the HUD shows
};

// Shows the player's packs as boxes near him, one box for each kind of pack. The boxes are not saved, but
// made anew from the inventory. None appears while a story plays.
class StaffGiftManager : public SingletonBehaviour<StaffGiftManager> {
 public:
  std::map<int, Ref<StaffGiftTrigger>> giftObjDic;  // by id of the pack

  void Init();                                             // makes boxes for all packs owned
  void CreateNewGift(int giftId, int count, float delay);  // call it after adding the packs to the inventory
  void SpawnGiftItem(int giftId, int count, Vec3 position);
  void RemoveGiftBox(int giftId);
  void RemoveAllGiftBox();

  void ShowGiftUIAfterGet(int giftBagId, int count, bool isFromGiftTrigger);  // opens the packs

  static std::optional<Vec3> GetGiftPos(int ring);       // a free spot in the given ring around the player
  static bool JudgePosition(int roomId, Vec3 position);  // true if NOT usable

  // Shows this pack's model among the descendants of `models` and returns it; null if there is none.
  static SceneObject* ShowModel(const SceneObject* models, int giftId);

 private:
  Routine LayOut(int giftId, int count);
};
