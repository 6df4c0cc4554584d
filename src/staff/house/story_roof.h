#pragma once

#include "framework/engine_names.h"

class StaffScene;

// Puts a roof on the house during stories: a low camera shows the house from outside, a high one shows its
// rooms. The roof fades in or out as the camera moves, even after the story has ended. The roof's model has a
// front door of its own, which swings with the real one.
class StoryRoof : public Component {
 public:
  static Ref<StoryRoof> Of(Ref<StaffScene> house);

  void Close();        // stays closed until a story or a door opens it
  void CloseAtOnce();  // without fading, for camera cuts
  void Open() { isClosed_ = false; }
  bool IsClosed() const { return isClosed_; }

  void OnWake() override;
  void OnFrame() override;      // may show the buy tips again, so it must run before their animators
  void OnLateFrame() override;  // runs after the door's animator

 private:
  void Show(float opacity);

  Ref<SceneObject> leaf_, door_;  // the roof model's door leaf, and the house's real one
  bool isClosed_ = false;
  float opacity_ = 0;
};
