#pragma once

#include "engine/assets/type.h"

// The challenges that a house's owner may set: none, flowers, sleeping dog, time limit. The level table names
// them in `task_type`.
enum class GameTaskType { 无, 花花点位, 瞌睡点位, 限时 };
DESCRIBED_ENUM(GameTaskType, 无, 花花点位, 瞌睡点位, 限时)

struct Constants_GameTaskType {
  static constexpr std::string_view 花花点位 = "花花点位", 瞌睡点位 = "瞌睡点位", 限时 = "限时";
};
