/*
 * Lists the fields of a special order's tip pages for the engine's asset descriptions: each page's
 * icon and text, and the list of pages.
 */
#include "level/dinosaur_park/spec_level_config.h"

#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"

void SpecLevelGamePlayTipsData::Describe(Type<SpecLevelGamePlayTipsData>& type) {
  type.Fields<&SpecLevelGamePlayTipsData::icon, &SpecLevelGamePlayTipsData::desc>();
}
DESCRIBED(SpecLevelGamePlayTipsData);

void SpecLevelConfig::Describe(Type<SpecLevelConfig>& type) {
  type.Fields<&SpecLevelConfig::gameplayTipsDataList>();
}
DESCRIBED(SpecLevelConfig);
