/*
 * Fills one reward slot with an icon, an amount and a tick or cross. Init and InitSystemUnlock set
 * up the whole slot for an item or for an unlocked system, and RefreshCount can then animate the
 * amount with a routine. A row of slots is prepared by HideSlots, after which Show reveals those
 * that are needed.
 */
#include "views/staff_ui_achieve_task_reward_node.h"

#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "framework/tessel/format.h"
#include "framework/tessel/res.h"
#include "state/save/item_data_system.h"

namespace {

constexpr char kSystemIcons[] = "Assets/Arts/房间装扮/GreenholdMataUI/Texture/ShopUI/ItemShop/";
constexpr float kCountSeconds = 0.3f;
constexpr int kMinCounted = 10;

}  // namespace

void StaffUI_AchieveTaskRewardNode::Describe(Type<StaffUI_AchieveTaskRewardNode>& type) {
  using Slot = StaffUI_AchieveTaskRewardNode;
  type.Fields<&Slot::img_icon, &Slot::txt_amount, &Slot::txt_new, &Slot::img_get, &Slot::spr_failed,
              &Slot::spr_success>();
}
DESCRIBED(StaffUI_AchieveTaskRewardNode);

std::vector<Ref<StaffUI_AchieveTaskRewardNode>> StaffUI_AchieveTaskRewardNode::HideSlots(Ref<SceneObject> row,
                                                                                         int count) {
  // The row needs at least one child to copy. With 3 slots and a count of 5 it adds 2; with 6
  // slots it removes none, so the result can be longer than the count.
  for (int missing = count - row->ChildCount(); missing > 0; --missing) Copy(row->NeedChild(0), row);
  std::vector<Ref<StaffUI_AchieveTaskRewardNode>> slots;
  for (SceneObject* slot : row->Children()) {
    slot->SetActive(false);
    slots.push_back(slot->Need<StaffUI_AchieveTaskRewardNode>());
  }
  return slots;
}

void StaffUI_AchieveTaskRewardNode::Init(int rewardId, uint64_t count, bool isGet) {
  // A count still running from an earlier reward would overwrite the new amount.
  counting_.Stop();
  ShowIcon(rewardId);
  txt_amount->Object()->SetActive(true);
  txt_amount->SetText("X" + Format::numToKMB(count));
  txt_new->SetActive(false);
  ShowGetState(0, isGet ? kSuccess : kOpen);
}

void StaffUI_AchieveTaskRewardNode::Show(int rewardId, uint64_t count) {
  Object()->SetActive(true);
  Init(rewardId, count, false);
}

void StaffUI_AchieveTaskRewardNode::InitSystemUnlock(std::string_view system, bool isUnlock) {
  // A system is no currency, and a reused slot may still hold one.
  _currencyType = ECurrencyType::None;
  img_icon->SetSprite(Res::getRes<engine::Sprite>(Concat(kSystemIcons, system, ".png")));
  txt_amount->Object()->SetActive(false);
  txt_new->SetActive(true);
  ShowGetState(0, isUnlock ? kSuccess : kOpen);
}

void StaffUI_AchieveTaskRewardNode::ShowIcon(int rewardId) {
  using enum ECurrencyType;
  const auto currency = static_cast<ECurrencyType>(rewardId);
  // Ids of other items are stored as None, so currencyType reports only these three currencies.
  _currencyType = currency == Gold || currency == Diamond || currency == Coins ? currency : None;
  img_icon->SetSprite(IconHandle::GetSprite(rewardId));
}

void StaffUI_AchieveTaskRewardNode::ShowGetState(int, int getState) {
  // For kOpen the sprite doesn't matter, as the next line hides the image.
  img_get->SetSprite(getState == kFailed ? spr_failed : spr_success);
  img_get->Object()->SetActive(getState == kSuccess || getState == kFailed);
}

// Counts up from 0, unless the amount is small or the slot is hidden.
float StaffUI_AchieveTaskRewardNode::RefreshCount(int targetCount) {
  counting_.Stop();
  if (targetCount < kMinCounted || !Object()->IsActive()) {
    txt_amount->SetText(Concat("X", targetCount));
    // Zero tells the caller that there is nothing to wait for.
    return 0;
  }
  counting_ = StartRoutine(CountTo(targetCount));
  return kCountSeconds;
}

Routine StaffUI_AchieveTaskRewardNode::CountTo(int amount) {
  for (float t = 0; t < kCountSeconds; t += Time::FrameSeconds()) {
    // For an amount of 50, half of the time (0.15 seconds) shows X25.
    txt_amount->SetText(Concat("X", ToInt(static_cast<float>(amount) * t / kCountSeconds)));
    co_await NextFrame();
  }
  // The loop ends before it shows the full amount, so the exact number is written here.
  txt_amount->SetText(Concat("X", amount));
}
