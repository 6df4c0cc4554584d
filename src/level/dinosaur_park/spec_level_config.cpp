#include "level/dinosaur_park/spec_level_config.h"

#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"

void SpecLevelGamePlayTipsData::Describe(Type<SpecLevelGamePlayTipsData>& type) {
  type.Field("icon", &SpecLevelGamePlayTipsData::icon);
  type.Field("desc", &SpecLevelGamePlayTipsData::desc);
}
DESCRIBED(SpecLevelGamePlayTipsData);

void SpecLevelConfig::Describe(Type<SpecLevelConfig>& type) {
  type.Field("gameplayTipsDataList", &SpecLevelConfig::gameplayTipsDataList);
}
DESCRIBED(SpecLevelConfig);
