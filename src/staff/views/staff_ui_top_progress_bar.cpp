/*
 * Moves the experience bar to a new value and then shows the final state of the refresh. Refresh
 * stores that final state as a step in _cbk, and Complete runs it once, either when the slide ends
 * or when the next Refresh cuts it short. An interrupted refresh therefore still delivers its
 * `action`.
 */
#include "staff/views/staff_ui_top_progress_bar.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "engine/interface/image.h"
#include "engine/interface/slider.h"
#include "engine/interface/text.h"
#include "engine/routines/tween.h"
#include "framework/tessel/res.h"
#include "state/staff_global_data.h"

namespace {
constexpr float kSlideSeconds = 0.5f;
}

void StaffUI_TopProgressBar::Describe(Type<StaffUI_TopProgressBar>& type) {
  using Bar = StaffUI_TopProgressBar;
  type.Fields<&Bar::slider_progressBar, &Bar::slider_handleBar, &Bar::text, &Bar::txt_exp,
              &Bar::img_nextRoomIcon, &Bar::img_lock, &Bar::img_unlock, &Bar::animator_iconHouse>();
}
DESCRIBED(StaffUI_TopProgressBar);

void StaffUI_TopProgressBar::Refresh(int roomId, const TableRows<Meta房间经验表_Entity>& dataList,
                                     float curExp, float totalValue, bool isInit,
                                     std::function<void()> action) {
  // Past the last room the index is capped: with 8 rows and room 9 it is 8, and roomToCome is
  // false, which hides the icon and the lock.
  const Meta房间经验表_Entity* data = dataList.Get(std::min(dataList.size(), roomId));
  const bool roomToCome = dataList.size() >= roomId;
  // A total of zero gives a full bar instead of a division by zero.
  const float ratio = totalValue > 0 ? curExp / totalValue : 1;
  // The old slide is stopped before its pending step runs, so it can't go on moving the bar
  // afterwards.
  Stop();
  Complete();

  _cbk = [=, this] {
    text->SetText(Concat(roomId - 1));
    total_ = totalValue;
    SetValue(ratio);
    if (data) {
      const std::string icon = Concat(StaffGlobalData::ResPath().RoomIconPath, "/Icon", data->roomId, ".png");
      img_nextRoomIcon->SetSprite(Res::getRes<engine::Sprite>(icon));
    }
    img_nextRoomIcon->Object()->Parent()->SetActive(roomToCome);
    img_lock->SetActive(roomToCome);
    img_unlock->SetActive(false);
    if (action) action();
  };

  if (isInit) {
    Complete();
  } else if (roomId == roomId_) {
    SlideTo(ratio, [this] { Complete(); });
  } else {
    // For a new room the bar first fills up with the old total and then starts again from zero.
    // Going from 30/40 to 5/60, it slides to 40/40, raises the level, jumps to 0/60 and slides to
    // 5/60.
    SlideTo(1, [=, this] {
      text->SetText(Concat(roomId - 1));
      total_ = totalValue;
      SetValue(0);
      animator_iconHouse->Play("houseLvUP");
      SlideTo(ratio, [this] { Complete(); });
    });
  }
  roomId_ = roomId;
}

void StaffUI_TopProgressBar::Stop() { engine::KillTweens(this); }

void StaffUI_TopProgressBar::Complete() {
  // _cbk is emptied before the step runs. If the step's `action` calls Refresh, the same step
  // isn't repeated and the new one isn't lost.
  if (const std::function<void()> step = std::exchange(_cbk, nullptr)) step();
}

void StaffUI_TopProgressBar::SlideTo(float value, std::function<void()> done) {
  engine::Tween::Float(
      this, [this] { return slider_progressBar->Value(); }, [this](float now) { SetValue(now); }, value,
      kSlideSeconds)
      .SetEase(engine::Ease::Linear)
      .OnComplete(std::move(done));
}

void StaffUI_TopProgressBar::SetValue(float value) {
  slider_progressBar->SetValue(value);
  // The text uses the value the slider really took, so the two agree. A value of 0.25 with a total
  // of 40 reads "10/40".
  const float shown = slider_progressBar->Value();
  txt_exp->SetText(Concat(RoundToInt(shown * total_), "/", RoundToInt(total_)));
}
