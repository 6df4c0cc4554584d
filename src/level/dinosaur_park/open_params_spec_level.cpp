/*
 * Describes the fields of the park's tuning to the engine and gives access to the one loaded
 * asset, which is kept in SpecLevelHandle and shared by its users.
 */
#include "level/dinosaur_park/open_params_spec_level.h"

#include "engine/assets/describe.h"
#include "framework/tessel/res.h"
#include "state/spec_level_handle.h"

void DinosaurPropertyData::Describe(Type<DinosaurPropertyData>& type) {
  type.Fields<&DinosaurPropertyData::name, &DinosaurPropertyData::moveAniSpd, &DinosaurPropertyData::moveSpd,
              &DinosaurPropertyData::idleSec, &DinosaurPropertyData::runSec,
              &DinosaurPropertyData::isOpen_idleAfterImpact, &DinosaurPropertyData::stunDuration,
              &DinosaurPropertyData::isOpenChase, &DinosaurPropertyData::chaseDuration,
              &DinosaurPropertyData::chaseRadius>();
}
DESCRIBED(DinosaurPropertyData);

void OpenParams_SpecLevel::Describe(Type<OpenParams_SpecLevel>& type) {
  type.Fields<&OpenParams_SpecLevel::isOpen5SecCountDown, &OpenParams_SpecLevel::continueAddSeconds,
              &OpenParams_SpecLevel::continueNeedCoin, &OpenParams_SpecLevel::redLeftSec,
              &OpenParams_SpecLevel::list_dinosaurPropertyData, &OpenParams_SpecLevel::hitFlyDuration,
              &OpenParams_SpecLevel::hitBackHorizontalSpd, &OpenParams_SpecLevel::hitBackUpSpd,
              &OpenParams_SpecLevel::chaseInterval, &OpenParams_SpecLevel::grassStackDropSpeed,
              &OpenParams_SpecLevel::grassStackDropInterval, &OpenParams_SpecLevel::grassStackDropWave>();
}
DESCRIBED(OpenParams_SpecLevel);

// Loads while the caller waits if the slot is still empty. Later calls return the same asset as
// long as the slot holds it.
const OpenParams_SpecLevel& OpenParams_SpecLevel::Loaded() {
  // Must be a reference to the slot. With a copy the slot would stay empty, each call would load
  // again, and DinosaurAI::Wake, which watches the slot, would wait forever.
  std::shared_ptr<OpenParams_SpecLevel>& op = *SpecLevelHandle::op;
  if (!op) op = Res::Need<OpenParams_SpecLevel>("Assets/Game/OpenParams/OpenParams_SpecLevel.asset");
  return *op;
}
