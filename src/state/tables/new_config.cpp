#include "state/tables/new_config.h"

#include <limits>
#include <stdexcept>

#include "engine/assets/describe.h"

void NewConfig::Describe(Type<NewConfig>& type) {
  type.Field("excel_Prop", &NewConfig::excel_Prop);
  type.Field("excel_Step", &NewConfig::excel_Step);
  type.Field("excel_Tools", &NewConfig::excel_Tools);
  type.Field("excel_Tools_Cost", &NewConfig::excel_Tools_Cost);
  type.Field("excel_Skin_AD", &NewConfig::excel_Skin_AD);
  type.Field("excel_Base_New", &NewConfig::excel_Base_New);
  type.Field("excel_Common", &NewConfig::excel_Common);
  type.Field("excel_Level", &NewConfig::excel_Level);
  type.Field("excel_Hire", &NewConfig::excel_Hire);
  type.Field("excel_MiniGame", &NewConfig::excel_MiniGame);
  type.Field("excel_Controller", &NewConfig::excel_Controller);
  type.Field("excel_Items", &NewConfig::excel_Items);
  type.Field("excel_ItemSkins", &NewConfig::excel_ItemSkins);
  type.Field("excel_ItemGifts", &NewConfig::excel_ItemGifts);
  type.Field("excel_SkinCollections", &NewConfig::excel_SkinCollections);
  type.Field("append_GamePlayAudios", &NewConfig::append_GamePlayAudios);
  type.Field("skillBuffConfig", &NewConfig::skillBuffConfig);
  type.Field("commonConfig", &NewConfig::commonConfig);
  type.Field("rvNameConfig", &NewConfig::rvNameConfig);
  type.Field("activityLevel", &NewConfig::activityLevel);
  type.Field("excel_taskAchieve", &NewConfig::excel_taskAchieve);
  type.Field("excel_gameShop", &NewConfig::excel_gameShop);
  type.Field("audioDisConfig", &NewConfig::audioDisConfig);
  type.Field("shopConfig", &NewConfig::shopConfig);
  type.Field("skinExchangeConfig", &NewConfig::skinExchangeConfig);
  type.Field("lowDeviceConfig", &NewConfig::lowDeviceConfig);
}
DESCRIBED(NewConfig);

void NewConfig::OnWake() {
  if (!isOriginal_) {
    Destroy(Object());
    return;
  }
  isOriginal_ = false;
  Object()->KeepAcrossScenes();
  instance = this;
  *published_ = *this;
}

float NewConfig::CommonValue(std::string_view key) { return data_Common().Common.AtKey(key).value; }

int NewConfig::GetSystemUnlockTaskId(std::string_view key) {
  for (const 任务表_Entity& task : data_taskAchieve().task) {
    if (task.system_unlock == key) return task.id;
  }
  return std::numeric_limits<int>::max();
}

void NewConfig::SetTaskIdListByLockSort(std::vector<int>& list, int entryId) {
  const TableRows<任务表_Entity>& tasks = data_taskAchieve().task;
  int id = entryId;
  for (int steps = 0; steps <= tasks.size(); ++steps) {
    list.push_back(id);
    id = tasks.At(id).next;
    if (id == 0) return;
  }
  throw std::runtime_error(Concat("the chain of tasks from ", entryId, " never ends"));
}

void NewConfig::ThrowNotLoaded(const std::type_info& type) {
  throw std::runtime_error(Concat(engine::NameOfClass(type), " is not loaded"));
}
