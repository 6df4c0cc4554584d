#include "staff/stories/staff_story_config.h"

#include "engine/assets/describe.h"

void SStoryDialog::Describe(Type<SStoryDialog>& type) {
  type.Field("role", &SStoryDialog::role);
  type.Field("Content", &SStoryDialog::Content);
}
DESCRIBED(SStoryDialog);

void SStoryPosition::Describe(Type<SStoryPosition>& type) {
  type.Field("startPosition", &SStoryPosition::startPosition);
  type.Field("endPositions", &SStoryPosition::endPositions);
}
DESCRIBED(SStoryPosition);

void StaffStoryOne::Describe(Type<StaffStoryOne>& type) {
  type.Field("positionA", &StaffStoryOne::positionA);
  type.Field("positionB", &StaffStoryOne::positionB);
  type.Field("dialogsBefore", &StaffStoryOne::dialogsBefore);
  type.Field("guideType", &StaffStoryOne::guideType);
  type.Field("guideForceType", &StaffStoryOne::guideForceType);
  type.Field("dialogsAfter", &StaffStoryOne::dialogsAfter);
}
DESCRIBED(StaffStoryOne);

void StaffStoryConfig::Describe(Type<StaffStoryConfig>& type) {
  type.Field("startCondition", &StaffStoryConfig::startCondition);
  type.Field("endCondition", &StaffStoryConfig::endCondition);
  type.Field("trigger", &StaffStoryConfig::trigger);
  type.Field("stores", &StaffStoryConfig::stores);
}
DESCRIBED(StaffStoryConfig);
