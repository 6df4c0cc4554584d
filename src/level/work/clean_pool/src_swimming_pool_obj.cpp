/*
 * Lists the scene references of a pool room for the engine's type descriptions; a reference added
 * to the class must be added here too.
 */
#include "level/work/clean_pool/src_swimming_pool_obj.h"

#include "engine/assets/describe.h"

void Src_SwimmingPoolObj::Describe(Type<Src_SwimmingPoolObj>& type) {
  type.Fields<&Src_SwimmingPoolObj::floor, &Src_SwimmingPoolObj::pool_dirtyPlane,
              &Src_SwimmingPoolObj::pool_cleanPlane, &Src_SwimmingPoolObj::front, &Src_SwimmingPoolObj::back,
              &Src_SwimmingPoolObj::left, &Src_SwimmingPoolObj::right, &Src_SwimmingPoolObj::trigger_tips>();
}
DESCRIBED(Src_SwimmingPoolObj);
