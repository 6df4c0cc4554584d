#pragma once

#include "framework/engine_names.h"

class StaffScene;

// The roof that a house wears in a story: from low down one sees a house, from above its rooms. It comes and
// goes as the lens passes from one to the other, also when the story has ended meanwhile. Its front door
// swings with the real one.
class StoryRoof : public Component {
 public:
  static Ref<StoryRoof> Of(Ref<StaffScene> house);

  void Close();        // until a story or a door opens it
  void CloseAtOnce();  // where the camera cuts
  void Open() { isClosed_ = false; }
  bool IsClosed() const { return isClosed_; }

  void OnWake() override;
  void OnFrame() override;      // before the animators of the signs that it shows
  void OnLateFrame() override;  // after the door's

 private:
  void Show(float opacity);

  Ref<SceneObject> leaf_, door_;  // of the closed house, and the real one
  bool isClosed_ = false;
  float opacity_ = 0;
};
