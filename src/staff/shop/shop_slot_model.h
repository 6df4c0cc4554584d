#pragma once

#include "state/save/shop_excel_model.h"

// A row's weight in a random pick. Not used: the shop stores complete offers.
struct Shop_BaseModel {
  int excel_Id = 0;
  int excel_Weight = 0;
  bool storage_IsBought = false;
};

// The offer of one slot of the shop.
class Shop_SlotModel {
 public:
  Shop_ExcelModel shop_ExcelModel;

  void InitSlot(bool isStorageData, int slotIndex);  // takes the saved offer, or picks and saves a new one
  Shop_ExcelModel GetExcelModelByWeight() const;     // throws for a slot without a row in the table
  static float CalculateNumberByTypeEnum(float itemParams, ItemTypeEnum type);

 private:
  int _slotIndex = 0;
};
