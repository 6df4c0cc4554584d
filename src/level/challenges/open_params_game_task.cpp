#include "level/challenges/open_params_game_task.h"

#include "engine/assets/describe.h"

void OpenParams_GameTask::Describe(Type<OpenParams_GameTask>& type) {
  type.Field("isOpen_failPopWindow", &OpenParams_GameTask::isOpen_failPopWindow);
  type.Field("flowerPopUpWindowText", &OpenParams_GameTask::flowerPopUpWindowText);
  type.Field("flowerFailedPercent", &OpenParams_GameTask::flowerFailedPercent);
  type.Field("faceChangeMiddlePercent", &OpenParams_GameTask::faceChangeMiddlePercent);
  type.Field("flowerTriggerByManRadius", &OpenParams_GameTask::flowerTriggerByManRadius);
  type.Field("sleepDogPopUpWindowText", &OpenParams_GameTask::sleepDogPopUpWindowText);
  type.Field("sleepManWakeRadius", &OpenParams_GameTask::sleepManWakeRadius);
  type.Field("sleepManWakeIncreaseRate", &OpenParams_GameTask::sleepManWakeIncreaseRate);
  type.Field("sleepManWakeDecreaseRate", &OpenParams_GameTask::sleepManWakeDecreaseRate);
  type.Field("sleepManAIStopWorkPercent", &OpenParams_GameTask::sleepManAIStopWorkPercent);
  type.Field("sleepDogBarkDuration", &OpenParams_GameTask::sleepDogBarkDuration);
  type.Field("sleepDogAfterBarkIdleDuration", &OpenParams_GameTask::sleepDogAfterBarkIdleDuration);
  type.Field("timeLimitPopUpWindowText", &OpenParams_GameTask::timeLimitPopUpWindowText);
  type.Field("timeLimitSmallPopUpWindowYellowFaceSec",
             &OpenParams_GameTask::timeLimitSmallPopUpWindowYellowFaceSec);
}
DESCRIBED(OpenParams_GameTask);
