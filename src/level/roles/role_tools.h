// The nodes of a role that work steps use. Any of them may be null: a dog has no hands.
#pragma once

#include "framework/engine_names.h"

namespace engine {
class Animator;
class PaintBrush;
class SkinnedMeshRenderer;
}  // namespace engine

// While a character rides the cart, these parts are still the character's. All others are the cart's.
struct RoleBodyParts {
  Ref<SceneObject> RoleModel;
  Ref<engine::SkinnedMeshRenderer> RoleModelRender;
  Ref<SceneObject> bagGroupTrans;  // on the back; the parent of the packs
  Ref<SceneObject> vacuumBagObj;
  Ref<SceneObject> dirtyWaterPackObj, dirtyWaterObj;
  Ref<SceneObject> poolDirtyWaterPackObj, poolDirtyWaterObj;
};

// The tools in the hands, each with its effect.
struct RoleHandTools {
  Ref<SceneObject> mopObj, mopParticleObj;  // the shovel
  Ref<SceneObject> vacuumPortObj, vacuumParticleObj;
  Ref<SceneObject> scrubberObj, scrubberParticleObj;
  Ref<SceneObject> poolCleanerObj, poolCleanerParticleObj;
  Ref<SceneObject> poolCleanerHeadObj, poolCleanerBodyObj, poolCleanerBodyLine;
  Ref<engine::Animator> poolCleanerHeadLightAni;
  Ref<SceneObject> cutGrassLandArtObj, cutGrassLandParticleObj;
  Ref<SceneObject> cutGrassWallArtObj, cutGrassWallParticleObj;
  Ref<SceneObject> cutGrassBushArtObj, cutGrassBushParticleObj;
  Ref<SceneObject> shovelGrassLandArtObj, addGrassLandArtObj, breakGroundArtObj;
  Ref<SceneObject> bucketObj, cementInBucketObj;
  Ref<SceneObject> hammerObj, hammerParticleObj;
};

// Parts that do the work. Most of them are invisible.
struct RoleWorkParts {
  Ref<engine::PaintBrush> paintToolBucket, paintToolMop, paintToolPool;
  Ref<SceneObject> bucketWaterObj;       // the pouring stream
  Ref<SceneObject> RecycleTrashChecker;  // the vacuum's pick-up trigger
  Ref<SceneObject> sphereTriggerTrans;   // picks up loose pieces
  Ref<SceneObject> CleanerChecker;       // the shovel's edge
  Ref<SceneObject> MoveOpenChecker;
  Ref<SceneObject> handParentTrans, backParentTrans;  // the parents of carried pieces
  Ref<SceneObject> cutGrassLand, cutGrassWall, cutGrassBush;
  Ref<SceneObject> ropeObj, ropeCursor, ropeEnd, ropeStart;
};

struct RoleTools : RoleBodyParts, RoleHandTools, RoleWorkParts {
 protected:
  static void Hide(std::initializer_list<SceneObject*> objects);
  void HideTools() const;
  void AddRecycleTrigger() const;
};
