#pragma once

#include <functional>
#include <string>

#include "framework/engine_names.h"

class StaffStoryBase;

// Finds out where an automatic player must tap in the house's stories, and reports each story that has ended.
class StoryBot : public Component {
 public:
  static bool WantsAttention();  // a story plays, and it isn't just waiting for the Play button
  // The control to tap next: the speech bubble, the control that the guiding finger points at, or a button in
  // a view that the story opened. Null while there is nothing to tap.
  static SceneObject* NextTap();

  std::function<void(const std::string& name)> onStory;  // called when a story has ended: "1", "AdoptOnePet"

  void OnLateFrame() override;

 private:
  Ref<StaffStoryBase> watched_;
  std::string name_;  // empty once it has been reported
};
