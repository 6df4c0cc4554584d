/*
 * Lists the fields of the story data types under Describe, so that the engine can handle them as
 * described assets. The data nests: a StaffStoryConfig holds StaffStoryOne entries, and these hold
 * SStoryPosition walks and SStoryDialog lines, so the inner types are described as well.
 */
#include "staff/stories/staff_story_config.h"

#include "engine/assets/describe.h"

void SStoryDialog::Describe(Type<SStoryDialog>& type) {
  type.Fields<&SStoryDialog::role, &SStoryDialog::Content>();
}
DESCRIBED(SStoryDialog);

void SStoryPosition::Describe(Type<SStoryPosition>& type) {
  type.Fields<&SStoryPosition::startPosition, &SStoryPosition::endPositions>();
}
DESCRIBED(SStoryPosition);

void StaffStoryOne::Describe(Type<StaffStoryOne>& type) {
  type.Fields<&StaffStoryOne::positionA, &StaffStoryOne::positionB, &StaffStoryOne::dialogsBefore,
              &StaffStoryOne::guideType, &StaffStoryOne::guideForceType, &StaffStoryOne::dialogsAfter>();
}
DESCRIBED(StaffStoryOne);

void StaffStoryConfig::Describe(Type<StaffStoryConfig>& type) {
  type.Fields<&StaffStoryConfig::startCondition, &StaffStoryConfig::endCondition, &StaffStoryConfig::trigger,
              &StaffStoryConfig::stores>();
}
DESCRIBED(StaffStoryConfig);
