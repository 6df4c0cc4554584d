#include "level/work/clean_pool/src_swimming_pool_obj.h"

#include "engine/assets/describe.h"

void Src_SwimmingPoolObj::Describe(Type<Src_SwimmingPoolObj>& type) {
  type.Field("floor", &Src_SwimmingPoolObj::floor);
  type.Field("pool_dirtyPlane", &Src_SwimmingPoolObj::pool_dirtyPlane);
  type.Field("pool_cleanPlane", &Src_SwimmingPoolObj::pool_cleanPlane);
  type.Field("front", &Src_SwimmingPoolObj::front);
  type.Field("back", &Src_SwimmingPoolObj::back);
  type.Field("left", &Src_SwimmingPoolObj::left);
  type.Field("right", &Src_SwimmingPoolObj::right);
  type.Field("trigger_tips", &Src_SwimmingPoolObj::trigger_tips);
}
DESCRIBED(Src_SwimmingPoolObj);
