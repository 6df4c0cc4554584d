/*
 * Publishes the designers' data when the first NewConfig wakes, and answers the few questions that
 * need more than one row lookup. The first component survives scene changes, and later ones remove
 * themselves, so the data is set once. The lookups below go through the static accessors and
 * therefore throw before that first wake.
 */
#include "state/tables/new_config.h"

#include <limits>
#include <stdexcept>

#include "engine/assets/describe.h"

void NewConfig::Describe(Type<NewConfig>& type) {
  type.Fields<&NewConfig::excel_Prop, &NewConfig::excel_Step, &NewConfig::excel_Tools,
              &NewConfig::excel_Tools_Cost, &NewConfig::excel_Skin_AD, &NewConfig::excel_Base_New,
              &NewConfig::excel_Common, &NewConfig::excel_Level, &NewConfig::excel_Hire,
              &NewConfig::excel_MiniGame, &NewConfig::excel_Controller, &NewConfig::excel_Items,
              &NewConfig::excel_ItemSkins, &NewConfig::excel_ItemGifts, &NewConfig::excel_SkinCollections,
              &NewConfig::append_GamePlayAudios, &NewConfig::skillBuffConfig, &NewConfig::commonConfig,
              &NewConfig::rvNameConfig, &NewConfig::activityLevel, &NewConfig::excel_taskAchieve,
              &NewConfig::excel_gameShop, &NewConfig::audioDisConfig, &NewConfig::shopConfig,
              &NewConfig::skinExchangeConfig, &NewConfig::lowDeviceConfig>();
}
DESCRIBED(NewConfig);

void NewConfig::OnWake() {
  // A scene loaded later may bring its own NewConfig. Its object is destroyed and must not touch
  // `instance` or the published data.
  if (!isOriginal_) {
    Destroy(Object());
    return;
  }
  isOriginal_ = false;
  Object()->KeepAcrossScenes();
  // The assignment below copies only the DesignerData part. The copy shares ownership of the
  // tables, so readers do not depend on this component.
  instance = this;
  *published_ = *this;
}

float NewConfig::CommonValue(std::string_view key) { return data_Common().Common.AtKey(key).value; }

int NewConfig::GetSystemUnlockTaskId(std::string_view key) {
  // Rows are searched in file order, so if two tasks unlock the same feature, the earlier row
  // wins, whatever its id.
  for (const 任务表_Entity& task : data_taskAchieve().task) {
    if (task.system_unlock == key) return task.id;
  }
  return std::numeric_limits<int>::max();
}

void NewConfig::SetTaskIdListByLockSort(std::vector<int>& list, int entryId) {
  const TableRows<任务表_Entity>& tasks = data_taskAchieve().task;
  int id = entryId;
  // A chain without a loop visits each row at most once, so it returns within tasks.size() steps.
  // One step more proves that a task has repeated.
  for (int steps = 0; steps <= tasks.size(); ++steps) {
    // The id is added before its row is looked up, so after an exception the list keeps what was
    // appended, even the id of a missing task. With tasks 1 -> 2 -> 0, entry 1 appends 1 and 2;
    // the final 0 only marks the end.
    list.push_back(id);
    id = tasks.At(id).next;
    if (id == 0) return;
  }
  throw std::runtime_error(Concat("the chain of tasks from ", entryId, " never ends"));
}

void NewConfig::ThrowNotLoaded(const std::type_info& type) {
  throw std::runtime_error(Concat(engine::NameOfClass(type), " is not loaded"));
}
