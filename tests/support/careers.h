#pragma once

#include "state/tables/staff_excel_config.h"
#include "support/tables.h"
#include "support/task_test.h"

// For each task: the morning by which a player who follows the task book has finished it.
inline constexpr int kDayOfTask[] = {5,  5,  6,  6,  7,  8,  8,  11, 11, 11, 13, 13, 17, 18,
                                     18, 20, 22, 25, 27, 27, 32, 35, 35, 37, 40, 43, 45, 47};

// Buys this share of a house's furniture, in the order of its table.
inline void SaveFurniture(int house, float share) {
  const std::string table = Concat("meta家具表_", house),
                    rows = engine::ReadContent(TableAddress(table)).value();
  const int count = FloorToInt(share * static_cast<float>(std::ranges::count(rows, '\n') - 1));
  StaffSaveData::SaveCurrentHouseId(house);
  for (int row = 1; row <= count; ++row) {
    const int group = StaffExcelConfig::GetLocalFurnitureID(house, row);
    StaffSaveData::SetFurnitureStatue(group, 0, EFurnitureStatue::UnLock);
    StaffSaveData::SetFurnitureStatue(group, 1, EFurnitureStatue::Using);
    StaffSaveData::AddExp(ToInt(TableNumber(table, row, "exp")));
  }
}

// Writes the save of a player who follows the task book, as it is on the morning of this day: features,
// companions, houses, furniture and, if one is due, a finished task. Relaunch before playing it.
inline void SaveCareerOn(int day) {
  engine::Saves::Player().Set("chapter", day);
  SceneCommon::Init();
  StaffSaveData::InitFurniture();
  const int task = 1 + static_cast<int>(std::ranges::lower_bound(kDayOfTask, day) - std::begin(kDayOfTask));
  const bool isDone = task <= std::ssize(kDayOfTask) && kDayOfTask[task - 1] == day;
  SaveCareerUpTo(task);
  if (isDone) {
    constexpr int kEnough = 100;
    StaffTaskData::SaveTaskData(task, {task, StaffTaskStatusEnum::进行中, kEnough});
  }

  const int home = StaffSaveData::UnlockHouseList().back();
  const auto isOfHome = [&](int id) { return StaffTaskData::Row(id).house == home; };
  int first = task, end = task;
  while (first > 1 && isOfHome(first - 1)) --first;
  while (end <= std::ssize(kDayOfTask) && isOfHome(end)) ++end;
  for (int house = 1; house < home; ++house) SaveFurniture(house, 1);
  SaveFurniture(home, std::min(ShareOf(task - first + isDone, std::max(end - first, 1)), 1.f));
}
