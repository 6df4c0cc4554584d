#include "level/dinosaur_park/open_params_spec_level.h"

#include "engine/assets/describe.h"
#include "framework/tessel/res.h"
#include "state/spec_level_handle.h"

void DinosaurPropertyData::Describe(Type<DinosaurPropertyData>& type) {
  type.Field("name", &DinosaurPropertyData::name);
  type.Field("moveAniSpd", &DinosaurPropertyData::moveAniSpd);
  type.Field("moveSpd", &DinosaurPropertyData::moveSpd);
  type.Field("idleSec", &DinosaurPropertyData::idleSec);
  type.Field("runSec", &DinosaurPropertyData::runSec);
  type.Field("isOpen_idleAfterImpact", &DinosaurPropertyData::isOpen_idleAfterImpact);
  type.Field("stunDuration", &DinosaurPropertyData::stunDuration);
  type.Field("isOpenChase", &DinosaurPropertyData::isOpenChase);
  type.Field("chaseDuration", &DinosaurPropertyData::chaseDuration);
  type.Field("chaseRadius", &DinosaurPropertyData::chaseRadius);
}
DESCRIBED(DinosaurPropertyData);

void OpenParams_SpecLevel::Describe(Type<OpenParams_SpecLevel>& type) {
  type.Field("isOpen5SecCountDown", &OpenParams_SpecLevel::isOpen5SecCountDown);
  type.Field("continueAddSeconds", &OpenParams_SpecLevel::continueAddSeconds);
  type.Field("continueNeedCoin", &OpenParams_SpecLevel::continueNeedCoin);
  type.Field("redLeftSec", &OpenParams_SpecLevel::redLeftSec);
  type.Field("list_dinosaurPropertyData", &OpenParams_SpecLevel::list_dinosaurPropertyData);
  type.Field("hitFlyDuration", &OpenParams_SpecLevel::hitFlyDuration);
  type.Field("hitBackHorizontalSpd", &OpenParams_SpecLevel::hitBackHorizontalSpd);
  type.Field("hitBackUpSpd", &OpenParams_SpecLevel::hitBackUpSpd);
  type.Field("chaseInterval", &OpenParams_SpecLevel::chaseInterval);
  type.Field("grassStackDropSpeed", &OpenParams_SpecLevel::grassStackDropSpeed);
  type.Field("grassStackDropInterval", &OpenParams_SpecLevel::grassStackDropInterval);
  type.Field("grassStackDropWave", &OpenParams_SpecLevel::grassStackDropWave);
}
DESCRIBED(OpenParams_SpecLevel);

const OpenParams_SpecLevel& OpenParams_SpecLevel::Loaded() {
  std::shared_ptr<OpenParams_SpecLevel>& op = *SpecLevelHandle::op;
  if (!op) op = Res::Need<OpenParams_SpecLevel>("Assets/Game/OpenParams/OpenParams_SpecLevel.asset");
  return *op;
}
