// The views that all kinds of challenge share.
#pragma once

#include "engine/animation/animator.h"
#include "framework/engine_names.h"

namespace engine {
class Image;
class Sprite;
class Text;
}  // namespace engine
struct OpenParams_GameTask;

// Shows the task and its gift: in a large window at first and after a tap, else in a small one.
class View_GameTaskPopup : public Component {
 public:
  enum class Face { Calm, Worried, Failed };

  void ShowSmallWindowBG(std::string_view kind);
  void ShowGiftIcon(int giftId);
  void ShowFace(Face face);

  void DoAnimation_PopFirstBigWindow();
  void DoAnimation_PopBigWindow();
  void DoAnimation_PopSmallWindow();
  void RaiseCard();  // moves the large window up, because the player is below it during the work
  bool IsCardLarge() const { return secondsOpen_ > 0; }
  void CloseCardIn(float seconds) { secondsOpen_ = std::min(secondsOpen_, seconds); }
  void CloseCard() { CloseCardIn(0); }  // for the finale, where the card would cover faces
  void DoAnimation_SmallWindowSuccessOrFail(bool success);
  void DoAnimation_BigWindowSuccessOrFail(bool success);

  Ref<engine::Text> txt_tasking, txt_taskFinished, txt_taskMissed;
  Ref<engine::Text> txt_timeCountDown_big, txt_timeCountDown_small;
  Ref<SceneObject> clockTs;
  Ref<engine::Text> txt_giftNum;
  Ref<SceneObject> boxIconTs;
  Ref<SceneObject> clickArea_small;
  Ref<SceneObject> card;  // the large window's parent; lower on the screen during the greeting
  Ref<engine::Animator> animator_PopWindow, animator_intOrSuccessOrFail;
  Ref<SceneObject> flowerIconContainerTs;  // its children are the icons for the values of Face
  Ref<engine::Animator> animator_bigWindowSuccessOrFail;
  Ref<engine::Image> img_smallWindowBG, img_bigWindowIcon;
  std::shared_ptr<engine::Sprite> sprite_timeLimit, sprite_flower, sprite_sleepDog;

  static void Describe(Type<View_GameTaskPopup>& type);
  void OnStart() override;

 private:
  static constexpr float kUntilTold = INFINITY;

  Routine CheckPopUpOnOff();
  void OpenCard();
  float Height() const;

  float secondsOpen_ = kUntilTold;  // seconds until the card shrinks
};

// Opens when the player loses a challenge, and offers to start the day again.
class View_GameTaskChallengeFail : public Component {
 public:
  void ShowGiftIcon(int giftId);
  void RetryCurrentLevel();

  Ref<SceneObject> btn_continue, btn_retry;
  Ref<engine::Text> txt_giftNum;
  Ref<SceneObject> boxIconTs;  // "box1" to "box3", by the gift's quality
  Ref<engine::Image> picture;  // the player, looking sad

  static void Describe(Type<View_GameTaskChallengeFail>& type);
  void OnStart() override;

 private:
  std::unique_ptr<engine::HeldFace> heroIsSad_;
};

// Shows the popup, and waits until the challenge is won or lost. Each kind of challenge has a subclass, which
// calls Init when it starts.
class GameTaskBaseViewCom : public Component {
 public:
  void ViewLogicBegin();  // call it once the player has control

  virtual bool isSuccess() { return _isSuccess; }
  virtual bool isFail() { return _isFail; }
  virtual void AfterResultHandle();

  Ref<View_GameTaskPopup> view;

 protected:
  static constexpr float kLastFaceSeconds = 0.7f;  // how long the face stays after a win or a loss

  void Init(std::string_view kind);
  void ShowClock(bool shown);  // the clock's icon and both countdowns
  void ChangeFlowerFace(View_GameTaskPopup::Face face) { view->ShowFace(face); }
  void Fail();  // also takes the gift away

  bool _isFail = false, _isSuccess = false;
  const OpenParams_GameTask* op_gameTask = nullptr;  // owned by GameTaskHandler, which outlives this

 private:
  void InitHideUIElement();
  Routine CheckCompleteUI();
  Routine CheckSuccessOrFail();
  Routine SmallWindownEndAni(bool success);
  Routine BigWindownEndAni(bool success);
};
