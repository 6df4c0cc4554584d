// Tuning values for the work on grass and ground.
#pragma once

#include "framework/engine_names.h"

namespace engine {
class Texture;
}

struct OpenParams_CutGrass : engine::Asset {
  static std::shared_ptr<OpenParams_CutGrass> Cached();  // throws until a level's files are loaded

  // The push that a new stack gets, as an acceleration for one physics step. Turns and angles are in degrees.
  float grassStackDropUpForce_land = 0, grassStackDropHorForce_land = 0;
  float grassStackDropUpForce_wall = 0, grassStackDropHorForce_wall = 0;
  float grassStackDropUpForce_bush = 0, grassStackDropHorForce_bush = 0;
  Vec3 grassStackDropRandomRotationArea{};  // the largest turn to either side
  float grassStackFlyAngleArea = 0;         // stacks fly off within this angle, half of it to either side
  float grassStackUpDistance = 0;
  float pickUpGrassStackDelaySec = 0;

  // The widths of the tools' cuts.
  float grassCutLandParticleSize = 0;
  float grassCutWallParticleSize = 0;
  float grassCutBushParticleSize = 0;
  float shovelGrassParticleSize = 0;
  float shovelGrassParticleSize_dog = 0;
  float addGrassParticleSize = 0;
  float grassCutDistanceArea = 0;  // how far the shrub trimmer looks for work
  float grassCutTimeInterval = 0;  // seconds between two bursts of clippings

  // The tools' full charges, and their use per second of work.
  float electricity_land = 0;
  float electricity_wall = 0;
  float electricity_wall_friend = 0;
  float electricity_bush = 0;
  float electricity_addGrassLand = 0;
  float electricityConsume = 0;
  float electricityConsume_addGrassLand = 0;
  bool isOpenElectricityFunc_land = false;
  bool isOpenElectricityFunc_wall = false;
  bool isOpenElectricityFunc_bush = false;

  // The hedge
  float returnToPlayerSpd_wall = 0;
  float grassCheckBeforeWallSec = 0;  // seconds to stand still before cutting begins
  // If set, a player who has used a skill can cut again without moving away first.
  bool afterUseSkillBuffImmediatelyCut = false;

  float furnitureColliderSizeMultiply = 0;
  std::shared_ptr<engine::Texture> noGrassBlackTexture;
  float stopCanMaintainTime = 0;  // an unfinished turf roll drops once the worker has paused this long
  int addGrassGetGoldPercentInterval = 0;  // percent of growth between two payments

  static void Describe(Type<OpenParams_CutGrass>& type);
};

struct OpenParams_NotGrass : engine::Asset {
  static std::shared_ptr<OpenParams_NotGrass> Cached();  // throws until a level's files are loaded

  int breakGround_affectTileNum = 0;  // how many times a hit spreads from plate to plate
  float breakGround_delaySecCollectGarbage = 0;
  float hitFurnitureRadius = 0;

  static void Describe(Type<OpenParams_NotGrass>& type);
};
