/*
 * Takes one kind of skill through payment, use and rest. Using pays from the stock, with coins or
 * with an advert, and Begin then enters the Using state. ChangeStatus starts a timer for the Using
 * and LockUse states. When a use runs out, RefreshProgress goes through SkillBuffManager to
 * Release, which returns the item to rest and lets the manager update the player. Changes to the
 * stock stay in memory until TakeGained reports them for saving.
 */
#include "level/skills/skill_buff_item.h"

#include "bridges/msg_staff_to_greenhold.h"
#include "level/game_manager.h"
#include "level/play_manager.h"
#include "level/props/prop_buff_manager.h"
#include "level/skills/skill_buff_manager.h"
#include "level/skills/ui_skill_side_btn.h"
#include "state/feed_back_manager.h"
#include "state/global_data.h"
#include "state/instance_manager.h"
#include "state/save/game_data.h"
#include "state/save/item_data_system.h"
#include "state/tables/new_config.h"
#include "views/currency_tools.h"
#include "views/fly_to_interface.h"
#include "views/payment.h"

using Live = ESkillItemLiveState;

namespace {

constexpr float kLockSeconds = 2;
constexpr float kFlySeconds = 0.4f;
constexpr float kArrivalSeconds = 1.4f;  // includes a second in which the icon stays in the air

const BaseSkillData& DataOf(ESkillBuffType kind) {
  const 技能道具配置& config = NewConfig::data_SkillBuffConfig();
  if (kind == ESkillBuffType::快速补给) return config.skill_1_data;
  return kind == ESkillBuffType::快速回收 ? config.skill_2_data : config.skill_3_data;
}

}  // namespace

std::unique_ptr<SkillBuffItem> SkillBuffItem::Create(ESkillBuffType type, bool stepCanUse) {
  const BaseSkillData& data = DataOf(type);
  auto item = std::make_unique<SkillBuffItem>();
  item->_skillType = type;
  item->_StepCanUse = stepCanUse;
  item->_skillId = data.ID;
  item->_weight = data.weight;
  item->_costCoins = data.coins;
  // Both counts start from the save, so TakeGained reports only what this level changed.
  item->_totalCount = item->_savedCount = ItemDataSystem::GetStackCount(data.ID);
  item->uI_SkillSideBtn = UI_SkillSidePool::Instance()->PopSideButton();
  item->uI_SkillSideBtn->Object()->SetActive(true);
  item->uI_SkillSideBtn->Init(type, data.ID, data.coins);
  // Comes last, because the resting state depends on the kind, the stock and the step, and the
  // button shows it.
  item->InitState(true);
  return item;
}

void SkillBuffItem::Fly(Vec3 originPosition) {
  if (!uI_SkillSideBtn) return;
  const Ref<SkillBuffManager> skills = SkillBuffManager::Instance();
  SceneObject* model =
      InstanceManager::CreateObj(Concat(GlobalData::SkillBuff3DPath, EnumName(_skillType), ".prefab"));
  FlyToInterface(model, originPosition, uI_SkillSideBtn->Object(), kFlySeconds, [skills, kind = _skillType] {
    if (skills) skills->Receive(kind);
  });
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().道具生成);
  Delay(skills, kArrivalSeconds,
        [] { FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().道具上飘); });
}

int SkillBuffItem::TakeGained() {
  // With 3 saved, two used and one found, this gives 2 - 3 = -1. The next call gives 0, so nothing
  // is saved twice.
  const int gained = _totalCount - _savedCount;
  _savedCount = _totalCount;
  return gained;
}

// Paying

bool SkillBuffItem::NeedsAdvert(ESkillBuffType kind, uint64_t price) {
  // CoinsConsume takes no coins. It only says whether the player has enough.
  return kind == ESkillBuffType::属性提升 || !CurrencyTools::CoinsConsume(price);
}

Task<bool> SkillBuffItem::Using(bool isPopup) {
  if (_totalCount >= 1 && !isPopup) {
    --_totalCount;
    Begin(false);
    return Task<bool>::Done(true);
  }
  if (NeedsAdvert(_skillType, _costCoins)) {
    const Task<bool> paid;
    PayWithAdvert(_skillType, paid, isPopup);
    return paid;
  }
  Msg_StaffToGreenhold::CoinsConsumeIgnoreData(_costCoins);
  *GameData::UsedCoins += static_cast<int>(_costCoins);
  Begin(true);
  return Task<bool>::Done(true);
}

void SkillBuffItem::PayWithAdvert(ESkillBuffType kind, Task<bool> paid, bool isPopup) {
  Log("激励视频点击: ");
  const auto give = [skills = SkillBuffManager::Instance(), kind, paid, isPopup] {
    // If the item can't start now, `paid` stays open and the callback below completes it with
    // false. SkillBuffManager::Use then skips the effects, though the skill is kept.
    SkillBuffItem* item = skills ? skills->Item(kind) : nullptr;
    if (item && (isPopup || !item->IsUsing()) && !PlayManager::instance->IsWorkOver()) {
      item->Begin(true);
      return paid.Complete(true);
    }
    // The skill can't be used now, so it is kept for later.
    ItemDataSystem::AddStackableItem(static_cast<int>(kind), 1);
  };
  Payment::ByAdvert(std::string(EnumName(kind)), give, [paid](const Payment& payment) {
    Log("激励视频回调: ", payment.outcome == Payment::Outcome::Paid);
    paid.Complete(false);  // no effect if `give` has completed it
  });
}

void SkillBuffItem::Begin(bool bought) {
  // A bought skill never enters `_totalCount`, so it is recorded as gained before it is recorded
  // as used.
  if (bought) GameData::AddSkillBuff(_skillId, 1);
  GameData::UseSkillBuff(_skillId, 1);
  ChangeStatus(Live::Using);
}

// States

Live SkillBuffItem::RestingState(bool isInit) const {
  if (SkillBuffManager::Instance()->IsFirstPopSkillType(_skillType)) return Live::Nothing;
  const bool canPay = _totalCount > 0 || Msg_StaffToGreenhold::IsHavingCoins();
  if (!canPay || !CanUse || !_StepCanUse) return Live::NotUse;
  // After a use, 快速补给 and 快速回收 are locked for 2 seconds, while 属性提升 is ready at once.
  return isInit || _skillType == ESkillBuffType::属性提升 ? Live::Wait : Live::LockUse;
}

void SkillBuffItem::InitState(bool isInit) { ChangeStatus(RestingState(isInit)); }

void SkillBuffItem::ChangeStatus(Live state) {
  // Stops the old countdown, so at most one runs; a second use during the first starts again with
  // the full time.
  _timer.Stop();
  _status = state;
  if (state == Live::Using || state == Live::LockUse) {
    const bool lasts = _skillType == ESkillBuffType::属性提升;
    // Only 属性提升 lasts. The other kinds get 0 seconds and end in the next frame without a pause.
    const float useSeconds = lasts ? NewConfig::data_SkillBuffConfig().skill_3_duration_time : 0;
    _totalTime = _remainTime = state == Live::Using ? useSeconds : kLockSeconds;
    _timer = PropBuffManager::Instance()->StartRoutine(Timer(this));
  }
  ShowState();
}

void SkillBuffItem::ShowState() {
  if (uI_SkillSideBtn) uI_SkillSideBtn->ChangeStatus(_status, _totalCount);
}

void SkillBuffItem::Refresh() {
  if (IsUsing()) {
    ShowState();
  } else {
    // This would end a running use, hence the check above. It also ends a lock, because `true`
    // never gives LockUse.
    InitState(true);
  }
}

void SkillBuffItem::Release() {
  // Read before InitState changes the state. UsingTimeEnd comes after it, so that IsUsing is
  // already false when the manager decides about the looping sound.
  const bool wasUsing = IsUsing();
  InitState(false);
  if (wasUsing) SkillBuffManager::Instance()->UsingTimeEnd(_skillType);
}

Routine SkillBuffItem::Timer(SkillBuffItem* item) {
  while (true) {
    // The loop has no end of its own: ChangeStatus and the destructor stop it through `_timer`, or
    // it would go on with a destroyed item.
    co_await NextFrame();
    if (!GameManager::gamePause()) item->RefreshProgress();
  }
}

void SkillBuffItem::RefreshProgress() {
  _remainTime = std::max(_remainTime - Time::FrameSeconds(), 0.0f);
  if (_totalTime > 0 && uI_SkillSideBtn) uI_SkillSideBtn->RefreshTime(_remainTime, _totalTime);
  if (_remainTime > 0) return;
  if (IsUsing()) {
    SkillBuffManager::Instance()->Release(_skillType);
  } else {
    ChangeStatus(Live::Wait);
  }
}
