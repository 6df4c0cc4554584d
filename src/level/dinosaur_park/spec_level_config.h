#pragma once

#include "framework/engine_names.h"

namespace engine {
class Sprite;
}

struct SpecLevelGamePlayTipsData {
  std::shared_ptr<engine::Sprite> icon;
  std::string desc;

  static void Describe(Type<SpecLevelGamePlayTipsData>& type);
};

// The pages with tips at the start of a special order.
struct SpecLevelConfig : engine::Asset {
  std::vector<SpecLevelGamePlayTipsData> gameplayTipsDataList;

  static void Describe(Type<SpecLevelConfig>& type);
};
