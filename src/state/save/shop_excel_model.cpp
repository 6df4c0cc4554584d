/*
 * Lists the fields of a shop offer for the engine's type description. It names all twelve data
 * members, so a new one must be added here to be described.
 */
#include "state/save/shop_excel_model.h"

#include "engine/assets/describe.h"

void Shop_ExcelModel::Describe(Type<Shop_ExcelModel>& type) {
  using Offer = Shop_ExcelModel;
  type.Fields<&Offer::name, &Offer::item_id, &Offer::rv_get, &Offer::sale, &Offer::cost, &Offer::item_number,
              &Offer::storage_IsBought, &Offer::item_TypeEnum, &Offer::item_day, &Offer::item_params,
              &Offer::index, &Offer::weight>();
}
DESCRIBED(Shop_ExcelModel);
