/*
 * On waking, creates an object for the skin exchange and keeps a reference to it.
 */
#include "staff/activities/staff_activity_manager.h"

#include "staff/wardrobe/staff_activity_skin_exchange.h"

void StaffActivityManager::OnWake() {
  SingletonBehaviour::OnWake();
  activitySkinExchange = SceneObject::Create("活动管理器节点", Object())->Add<StaffActivity_SkinExchange>();
}
