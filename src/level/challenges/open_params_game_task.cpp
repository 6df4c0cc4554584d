/*
 * Hands the engine the list of fields that make up the challenges' tuning, so that the asset can
 * be described by type.
 */
#include "level/challenges/open_params_game_task.h"

#include "engine/assets/describe.h"

void OpenParams_GameTask::Describe(Type<OpenParams_GameTask>& type) {
  // The list names all the data members of the struct, in the order of their declaration. A member
  // added to the header stays undescribed until it is named here too.
  type.Fields<&OpenParams_GameTask::isOpen_failPopWindow, &OpenParams_GameTask::flowerPopUpWindowText,
              &OpenParams_GameTask::flowerFailedPercent, &OpenParams_GameTask::faceChangeMiddlePercent,
              &OpenParams_GameTask::flowerTriggerByManRadius, &OpenParams_GameTask::sleepDogPopUpWindowText,
              &OpenParams_GameTask::sleepManWakeRadius, &OpenParams_GameTask::sleepManWakeIncreaseRate,
              &OpenParams_GameTask::sleepManWakeDecreaseRate, &OpenParams_GameTask::sleepManAIStopWorkPercent,
              &OpenParams_GameTask::sleepDogBarkDuration, &OpenParams_GameTask::sleepDogAfterBarkIdleDuration,
              &OpenParams_GameTask::timeLimitPopUpWindowText,
              &OpenParams_GameTask::timeLimitSmallPopUpWindowYellowFaceSec>();
}
DESCRIBED(OpenParams_GameTask);
