/*
 * Works on whole groups of tool nodes at once and passes over null ones, so that incomplete sets
 * can share the same code.
 */
#include "level/roles/role_tools.h"

#include "engine/painting/paint_brush.h"
#include "level/work/crash_tile_fragment.h"

void RoleTools::Hide(std::initializer_list<SceneObject*> objects) {
  for (SceneObject* object : objects) {
    if (object) object->SetActive(false);
  }
}

void RoleTools::HideTools() const {
  Hide({RoleModel, RecycleTrashChecker, sphereTriggerTrans, CleanerChecker, MoveOpenChecker, bucketWaterObj,
        mopObj, vacuumPortObj, vacuumBagObj, scrubberObj, poolCleanerObj, bucketObj, hammerObj,
        dirtyWaterPackObj, poolDirtyWaterPackObj, handParentTrans, backParentTrans, ropeObj});
  for (const engine::PaintBrush* brush : {paintToolBucket, paintToolMop, paintToolPool}) {
    if (brush) brush->Object()->SetActive(false);
  }
  // Until now only the bucket around the cement was hidden. With the cement itself switched on, a
  // bucket that is shown later has its content again.
  if (cementInBucketObj) cementInBucketObj->SetActive(true);
}

void RoleTools::AddRecycleTrigger() const {
  for (SceneObject* probe : {sphereTriggerTrans, RecycleTrashChecker}) {
    if (probe) probe->GetOrAdd<RecycleTrigger>();
  }
}
