#pragma once

#include <functional>

#include "framework/engine_names.h"
#include "state/tables/staff_excel_config.h"

namespace engine {
class Animator;
class Image;
class Slider;
class Text;
}  // namespace engine

// Shows the house's experience towards the next room.
class StaffUI_TopProgressBar : public Component {
 public:
  Ref<engine::Slider> slider_progressBar;
  Ref<SceneObject> slider_handleBar;  // at the end of the filled part; the stars of new experience fly there
  Ref<engine::Text> text;             // the house's level
  Ref<engine::Text> txt_exp;          // "10/40"
  Ref<engine::Image> img_nextRoomIcon;
  Ref<SceneObject> img_lock, img_unlock;
  Ref<engine::Animator> animator_iconHouse;

  // `roomId` is the next room to unlock, which takes `totalValue` experience, with `curExp` collected so far.
  // With `isInit` the bar jumps instead of sliding. `action` runs when the bar has stopped, or at the next
  // call.
  void Refresh(int roomId, const TableRows<Meta房间经验表_Entity>& dataList, float curExp, float totalValue,
               bool isInit, std::function<void()> action = {});
  void Stop();

  static void Describe(Type<StaffUI_TopProgressBar>& type);

 private:
  void SetValue(float value);
  void SlideTo(float value, std::function<void()> done);
  void Complete();

  std::function<void()> _cbk;  // shows the final state of the last refresh; null once it is shown
  int roomId_ = 0;             // `roomId` of the last refresh
  float total_ = 0;            // experience that the whole bar stands for
};
