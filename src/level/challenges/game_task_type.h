#pragma once

#include "engine/assets/type.h"

// The challenge that a house's owner may set. The level table names it in `task_type`.
enum class GameTaskType { 无, 花花点位, 瞌睡点位, 限时 };
DESCRIBED_ENUM(GameTaskType, 无, 花花点位, 瞌睡点位, 限时)

struct Constants_GameTaskType {
  static constexpr std::string_view 花花点位 = "花花点位", 瞌睡点位 = "瞌睡点位", 限时 = "限时";
};
