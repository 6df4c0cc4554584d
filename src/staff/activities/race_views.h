// The race's pop-ups, except for the prize (race_gift_reward.h). Their layouts are in Assets/Greenhold/race/.
#pragma once

#include "staff/views/staff_view_main_ui.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

class StaffView_RaceEvent_Start : public RecordView {
 public:
  Ref<SceneObject> btn_close, btn_start;
  Ref<engine::Text> txt_CD;

  void StartMiniGame();

  static void Describe(Type<StaffView_RaceEvent_Start>& type);
  void OnWake() override;

 private:
  void Show() override;
  void ShowRules();
  Routine CountDown();
};

// Shows the race while it is running. When the race ends, the pop-up with the result opens instead.
class StaffView_RaceEvent_MiniGame : public RecordView {
 public:
  Ref<SceneObject> btn_close;
  Ref<engine::Text> txt_CD;
  Ref<engine::Image> image_miniGameRenderImage;

  void ShowVenue();

  static void Describe(Type<StaffView_RaceEvent_MiniGame>& type);
  void OnWake() override;

 private:
  void Show() override;
  void Hide() override;
  void Close();
  Routine CountDown();
};

class StaffView_RaceEvent_MiniGame_Finish : public RecordView {
 public:
  Ref<SceneObject> btn_close, btn_continue, obj_win, obj_fail;
  Ref<engine::Image> image_miniGameRenderImage;
  Ref<engine::Text> txt_playerRank;

  void ClickBtnClose();  // a winner can still claim the prize later
  void ClickBtnContinue();

  static void Describe(Type<StaffView_RaceEvent_MiniGame_Finish>& type);
  void OnWake() override;

 private:
  void Show() override;
  void Hide() override;
};

// The rules. Their text is in the view's file.
class StaffView_RaceEvent_Details : public RecordView {
 public:
  static void Describe(Type<StaffView_RaceEvent_Details>& type);

 private:
  void Show() override {}
  void Close() { BaseHide(); }
};

// Runs `action` on a tap, with the sound of a click.
void OnRaceButton(SceneObject* button, std::function<void()> action);
