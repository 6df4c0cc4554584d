#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "framework/engine_names.h"

namespace engine {
class Animator;
class Button;
class Text;
}  // namespace engine

// The speech bubble of the stories. One tap completes its text, the next closes it.
class StaffView_Dialog : public Component {
 public:
  float speed = 1;  // a text of any length takes 1 / speed seconds to appear
  Ref<SceneObject> rectTrans;
  Ref<engine::Text> _text;
  Ref<engine::Button> _btn;  // covers the whole screen

  static Ref<StaffView_Dialog> Instance();  // created on first use
  static Ref<StaffView_Dialog> Shown();     // null between lines

  // `cbk` runs when the player has closed the line, but not if another line replaces it or Hide is called.
  void Show(std::string text, SceneObject* target, Vec3 offset, std::function<void()> cbk);
  void ShowContent(std::string text, SceneObject* target, Vec3 offset);  // whole text at once, takes no taps
  void Hide();
  void HideFromAni();
  void OnClickNext();
  Ref<SceneObject> Speaker() const { return _targetTrans; }

  static void Describe(Type<StaffView_Dialog>& type);
  void OnLateFrame() override { FollowSpeaker(); }

 private:
  static inline PerRun<Ref<StaffView_Dialog>> _instance;

  void Open(std::string_view text, SceneObject* target, Vec3 offset, bool takesTaps);
  void FollowSpeaker();
  void PlayAni(std::string_view aniName);
  Routine TypeAndWait();
  Routine Speak();

  Ref<engine::Animator> _ani;
  Ref<SceneObject> hint_;  // tells the player to tap
  std::function<void()> _cbk;
  Ref<SceneObject> _targetTrans;
  Vec3 _offset{};
  RoutineHandle textRoutine, hideRoutine;
  bool _isClickNext = false;
  std::string_view lastAniName;
};
