#pragma once

#include "sdk/ga_wrap.h"
#include "staff/shop/shop_slot_model.h"

class StaffView_GameShop;

// One card of the shop (Assets/Greenhold/shop/slot.prefab). It finds its parts by name.
class StaffSlot_GameShop : public Component {
 public:
  bool isStoryView = false;  // this card is a copy of slot 1 whose offer is free

  void Init(int index);
  void RefreshSlotModel(bool isStorageData);  // false picks a new offer
  void CanGetReward();                        // takes the price and hands out the offer
  void FreshViewAfterBuy();

  void OnDisable() override;

 private:
  SceneObject* Part(std::string_view name) const { return Object()->NeedInChildren(name); }
  const Shop_ExcelModel& Offer() const { return _shopSlotModel.shop_ExcelModel; }
  void ShowGoods();
  void ShowCoinPrice();
  void ShowAdvertPrice();
  void ShowAdvertReady(bool ready);
  void OnBuyTap();
  void PayCoins();
  void PayCoupons();
  void PayAdvert();
  void Grant(GAItemId payment);
  void ShowGranted(const Shop_ExcelModel& offer);

  int _index = 0;
  Shop_SlotModel _shopSlotModel;
  Ref<StaffView_GameShop> shop_;
};
