#include "state/save/shop_excel_model.h"

#include "engine/assets/describe.h"

void Shop_ExcelModel::Describe(Type<Shop_ExcelModel>& type) {
  using Offer = Shop_ExcelModel;
  type.Field("name", &Offer::name);
  type.Field("item_id", &Offer::item_id);
  type.Field("rv_get", &Offer::rv_get);
  type.Field("sale", &Offer::sale);
  type.Field("cost", &Offer::cost);
  type.Field("item_number", &Offer::item_number);
  type.Field("storage_IsBought", &Offer::storage_IsBought);
  type.Field("item_TypeEnum", &Offer::item_TypeEnum);
  type.Field("item_day", &Offer::item_day);
  type.Field("item_params", &Offer::item_params);
  type.Field("index", &Offer::index);
  type.Field("weight", &Offer::weight);
}
DESCRIBED(Shop_ExcelModel);
