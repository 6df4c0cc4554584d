#pragma once

#include <map>
#include <vector>

#include "framework/vela/singleton.h"

// What came out of some packs, in order.
struct GiftHaul {
  std::vector<int> items;
  std::vector<bool> isNew;  // the player had none before

  void Open(int packId);  // takes one pack from the inventory and puts its items there
};

// On a box that lies in the house: walking into it opens its packs.
class StaffGiftTrigger : public Component {
 public:
  int id = 0;
  int count = 0;

  void OnTriggerStay(Collider* other) override;  // it waits for what he is shown already, and for a new house
};

// Every pack that the player owns lies near him as a box, one box for each kind of pack. The inventory is
// what counts: boxes are not saved, and none appears while a story plays.
class StaffGiftManager : public SingletonBehaviour<StaffGiftManager> {
 public:
  std::map<int, Ref<StaffGiftTrigger>> giftObjDic;  // by pack

  void Init();                                             // lays out all that is owned
  void CreateNewGift(int giftId, int count, float delay);  // after the packs were added to the inventory
  void SpawnGiftItem(int giftId, int count, Vec3 position);
  void RemoveGiftBox(int giftId);
  void RemoveAllGiftBox();

  void ShowGiftUIAfterGet(int giftBagId, int count, bool isFromGiftTrigger);  // opens the packs

  static std::optional<Vec3> GetGiftPos(int ring);  // free floor near him, the rings being numbered from 0
  static bool JudgePosition(int roomId, Vec3 position);  // true: not usable

  // Shows the model of this pack among the descendants of `models`, and gives it. None when it has none.
  static SceneObject* ShowModel(const SceneObject* models, int giftId);

 private:
  Routine LayOut(int giftId, int count);
};
