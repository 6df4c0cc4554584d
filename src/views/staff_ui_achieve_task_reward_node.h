#pragma once

#include "framework/engine_names.h"
#include "state/tables/enums.h"

namespace engine {
class Image;
class Sprite;
class Text;
}  // namespace engine

// One reward of a task or a special order: Assets/Greenhold/base/RewardSlot.prefab. Its icon must be loaded.
class StaffUI_AchieveTaskRewardNode : public Component {
 public:
  enum GetState { kOpen, kSuccess, kFailed };

  // Hides the slots below `row` and returns them. If there are fewer than `count`, adds copies of the first.
  static std::vector<Ref<StaffUI_AchieveTaskRewardNode>> HideSlots(Ref<SceneObject> row, int count);

  void Init(int rewardId, uint64_t count, bool isGet);
  void Show(int rewardId, uint64_t count);  // shows a hidden slot, without a tick or cross
  void InitSystemUnlock(std::string_view system, bool isUnlock);
  void ShowIcon(int rewardId);
  void ShowGetState(int index, int getState);  // `index` isn't used
  float RefreshCount(int targetCount);         // returns how many seconds the counting takes
  ECurrencyType currencyType() const { return _currencyType; }

  Ref<engine::Image> img_icon;
  Ref<engine::Text> txt_amount;
  Ref<SceneObject> txt_new;
  Ref<engine::Image> img_get;
  std::shared_ptr<engine::Sprite> spr_failed, spr_success;

  static void Describe(Type<StaffUI_AchieveTaskRewardNode>& type);

 private:
  Routine CountTo(int amount);

  ECurrencyType _currencyType = ECurrencyType::None;
  RoutineHandle counting_;
};
