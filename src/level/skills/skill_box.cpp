/*
 * Opens a skill box when the player's reach touches it, and shows a view for a skill that is new
 * to the player. The reach is a sphere on the player whose radius depends on whether the player is
 * working. OnTriggerEnter starts GiveSkills and the burst; GiveSkills then goes through the gifts,
 * writes a new one to GamePropData, opens the view and waits until it is closed. The view reads
 * that data on waking, so it must be written first.
 */
#include "level/skills/skill_box.h"

#include "engine/assets/describe.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/texture.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "framework/tessel/alive_duration.h"
#include "framework/tessel/res.h"
#include "framework/tessel/ui.h"
#include "framework/vela/tools.h"
#include "level/play_manager.h"
#include "level/props/game_prop_handler.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/src_base_role_control.h"
#include "sdk/analytics.h"
#include "state/feed_back_manager.h"
#include "state/global_data.h"
#include "state/tables/new_config.h"

namespace {

constexpr char kPlayersReach[] = "技能盒触发器";
constexpr char kPopupPath[] = "Assets/Game/UI/View_SkillBuffUnlock.prefab";
constexpr float kBurstSeconds = 0.3f;
constexpr float kLingerSeconds = 2;

}  // namespace

// The box

void PropCom_SkillItemBox::OnWake() {
  const engine::MeshRenderer* closed = NeedInChildren<engine::MeshRenderer>();
  _BoxObjTs = closed->Object();
  _BoxObjTs->SetLocalPosition(kZero);
  // Lifts the mesh so that its lowest point is level with this object. The bounds are measured
  // after the reset to zero: if the object is at height 0 and the mesh reaches down to -0.4, it
  // goes up by 0.4.
  _BoxObjTs->SetLocalPosition(kUp * (Object()->Position().y - closed->WorldBounds().min.y));
  _BoxObjTs->Add<engine::BoxCollider>()->SetTrigger(true);
  Add<engine::RigidBody>()->SetKinematic(true);
  _AnimateNodeTs = Object()->FindInChildren("Animate");
  _AnimateNodeTs->SetActive(false);
}

void PropCom_SkillItemBox::OnTriggerEnter(Collider* other) {
  // `_isTriggered` is never reset, so a box gives its gifts once, even if the reach enters it
  // again.
  if (_isTriggered || other->Object()->name != kPlayersReach) return;
  _isTriggered = true;
  CreateSkillBuffItem();
  CreateEffect();
}

void PropCom_SkillItemBox::CreateEffect() {
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().木箱爆开);
  _AnimateNodeTs->SetActive(true);
  _BoxObjTs->SetActive(false);
}

Routine PropCom_SkillItemBox::GiveSkills() {
  co_await Seconds(kBurstSeconds);
  for (const SSkillBuffData gift : SkillBuffManager::Instance()->GetGiftSkillIdList()) {
    if (gift.IsPopWindow && !PlayManager::instance->IsWorkOver()) {
      GamePropData::data_viewSkillBuffUnlock = gift;
      popup_ = UI::addView(kPopupPath, UI::Layer::top);  // null if another box has already opened it
      // Collect destroys the view, which empties `popup_` and ends the wait. If the work ends
      // first, Destroy closes the view, and the gifts are still handed out below.
      co_await Until([this] { return !popup_ || PlayManager::instance->IsWorkOver(); });
      Destroy(popup_);
    }
    co_await NextFrame();
    for (int i = 0; i < gift.count; ++i)
      SkillBuffManager::Instance()->CreateSkillBUff(Object()->Position(), {gift.ID});
  }
  ItemRealDestroy();
}

void PropCom_SkillItemBox::ItemRealDestroy() { Add<AliveDuration>()->setDuration(kLingerSeconds); }

// The player's reach

void PropCom_PlayerTriggerSkillBox::OnStart() {
  _op = OpenParams_GameProp::Cached();
  SceneObject* reach = Object()->FindInChildren(kPlayersReach);
  if (!reach || !_op) {
    Error(Object()->Path(), ": opening skill boxes takes ", kPlayersReach, " and OpenParams_GameProp");
    // Without the sphere or the parameters, OnFrame must not run, because it uses both unchecked.
    return SetEnabled(false);
  }
  _playerSkillBoxTriggerSC = reach->Get<engine::SphereCollider>();
  reach->SetActive(true);
}

void PropCom_PlayerTriggerSkillBox::OnFrame() {
  const bool isWorking = Need<Src_BaseRoleControl>()->playerMoveAndAnimatorController->isWorking;
  const float radius = isWorking ? _op->roleTriggerSkillBoxRadius_work : _op->roleTriggerSkillBoxRadius_move;
  // Touches the collider only when the wanted radius has changed, not in each frame.
  if (_playerSkillBoxTriggerSC->Radius() != radius) _playerSkillBoxTriggerSC->SetRadius(radius);
}

// The view

void View_SkillBuffUnlock::Describe(Type<View_SkillBuffUnlock>& type) {
  type.Fields<&View_SkillBuffUnlock::SkillAnimationObjList, &View_SkillBuffUnlock::img_skillBuffIcon,
              &View_SkillBuffUnlock::txt_num, &View_SkillBuffUnlock::txt_desc,
              &View_SkillBuffUnlock::btn_collectTs>();
}
DESCRIBED(View_SkillBuffUnlock);

void View_SkillBuffUnlock::OnWake() {
  const SSkillBuffData& gift = GamePropData::data_viewSkillBuffUnlock;
  const 道具表_Entity* item = &NewConfig::data_Items().Items.At(gift.ID);
  txt_num->Object()->Parent()->SetActive(gift.count > 1);
  txt_num->SetText(Concat("X", gift.count));
  txt_desc->SetText(item->ui_desc);
  img_skillBuffIcon->SetSprite(
      Res::getRes<engine::Sprite>(Concat(GlobalData::SkillBuffIconPath, item->url, ".png")));
  for (const Ref<SceneObject> picture : SkillAnimationObjList)
    picture->SetActive(picture->name == item->name);
  // `item` points into the config table rather than into this view, so the button can still use it
  // after OnWake returns.
  Tools::AddButtonEvent(btn_collectTs, [this, item] { Collect(item->name); });
}

void View_SkillBuffUnlock::Collect(std::string_view skillName) {
  if (skillName == "快速回收") Analytics::LogEvent("新手引导", {{"label", "获得出售道具"}, {"step", 3}});
  if (skillName == "属性提升") Analytics::LogEvent("新手引导", {{"label", "获取增幅道具"}, {"step", 7}});
  FeedBackManager::Instance()->ClickBtn();
  // Comes last because it destroys this view; GiveSkills then goes on.
  DestroyNow(Object());
}
