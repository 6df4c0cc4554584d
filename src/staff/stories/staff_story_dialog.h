#pragma once

#include <functional>

#include "staff/stories/staff_story_config.h"

// Lets actors say their lines: who speaks moves, has the camera and the bubble. `cbk` runs after the last
// line. The lines of an actor who is none are left out.
class StaffStoryDialog {
 public:
  using Action = std::function<void()>;

  static void Dialog(SceneObject* major, SceneObject* npc, StoryLines dialogList, int index, Action cbk);
  static void Dialog_3role(SceneObject* major, SceneObject* companion, SceneObject* npc,
                           StoryLines dialogList, int index, Action cbk);
  static void Dialog(SceneObject* role, std::string str, Action cbk);  // only the bubble
  static void HideDialog();
  static void KeepCamera();  // in `cbk`, before it has moved

  static void CutTo(SceneObject* major, SceneObject* npc);  // who have just been put there, to talk
  static bool IsOutOfDoors(Vec3 point);                     // before the house
};
