#pragma once

#include <string>

#include "framework/engine_names.h"
#include "state/tables/enums.h"

// One offer of the shop, as picked from 商城表 and as saved.
struct Shop_ExcelModel {
  bool operator==(const Shop_ExcelModel&) const = default;

  std::string name;  // the icon's name
  int item_id = 0;
  int rv_get = 0;  // price in adverts; below 1, the offer costs coins
  int sale = 0;    // percentage shown on the card
  int cost = 0;
  float item_number = 0;
  bool storage_IsBought = false;
  ItemTypeEnum item_TypeEnum{};
  int item_day = 0;
  float item_params = 0;
  int index = 0;  // the shop's slot, from 1
  int weight = 0;

  static void Describe(Type<Shop_ExcelModel>& type);
};
