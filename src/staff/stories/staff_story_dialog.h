#pragma once

#include <functional>

#include "staff/stories/staff_story_config.h"

// Lets actors say their lines. The camera turns to the speaker, who gestures and gets the speech bubble.
// `cbk` runs after the last line. Lines of a null actor are left out.
class StaffStoryDialog {
 public:
  using Action = std::function<void()>;

  static void Dialog(SceneObject* major, SceneObject* npc, StoryLines dialogList, int index, Action cbk);
  static void Dialog_3role(SceneObject* major, SceneObject* companion, SceneObject* npc,
                           StoryLines dialogList, int index, Action cbk);
  static void Dialog(SceneObject* role, std::string str, Action cbk);  // shows only the bubble
  static void HideDialog();
  static void KeepCamera();  // call it in `cbk` to keep the camera where it is

  static void CutTo(SceneObject* major, SceneObject* npc);  // cuts to a view of both characters
  static bool IsOutOfDoors(Vec3 point);                     // in front of the house
};
