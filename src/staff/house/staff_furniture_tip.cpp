// The buy tip: the bubble over a furniture group, the arrow that points to the bubble, and the payment.

#include "engine/animation/animator.h"
#include "engine/graphics/camera.h"
#include "engine/host/screen.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/interface/pointer.h"
#include "engine/interface/text.h"
#include "engine/physics/collider.h"
#include "engine/routines/tween.h"
#include "framework/tessel/format.h"
#include "framework/tessel/res.h"
#include "framework/tessel/ui.h"
#include "framework/vela/object_pool.h"
#include "framework/vela/tools.h"
#include "sdk/ga_wrap.h"
#include "staff/house/staff_behaviours.h"
#include "staff/house/staff_furniture_node.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_room.h"
#include "staff/house/staff_scene.h"
#include "staff/house/staff_tools.h"
#include "staff/people/staff_role_logic.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/feed_back_manager.h"
#include "state/game_config.h"
#include "state/save/game_data.h"
#include "state/save/saved_amount.h"
#include "state/tables/new_config.h"
#include "state/tables/staff_excel_config.h"
#include "views/currency_tools.h"
#include "views/screen_claim.h"
#include "views/view_gold_and_diamond_ui.h"
#include "views/view_tool_tip_ui.h"

namespace {

using engine::Animator;
using engine::Tween;

constexpr char kTemplates[] = "Assets/Arts/房间装扮/GreenholdMataUI/Prefab/通用预制体/";
constexpr char kBanknote[] = "Assets/Arts/Prefabs/钞票.prefab";
constexpr Vec3 kTouchBox{100, 100, 1};
constexpr float kArrowLength = 92;  // canvas units, from the arrow's point to the middle of its body
constexpr float kArrowRoom = 170;   // the HUD must leave a square of this size free around the body
constexpr int kPaymentSteps = 10;
constexpr float kPriceCountSeconds = 0.2f;
constexpr float kBanknoteStartHeight = 2;
constexpr float kBanknoteArc = 2;

// The parameters of the tip's animators: one set for a price that the player can afford, one for a price that
// he can't.
struct Look {
  // The code also searches these names for "near", "mid" and "can_not" to learn what the tip
  // shows, so a renamed trigger has to keep those words.
  std::string_view near, nearToMid, hiddenToMid, hide;
};
constexpr Look kCanBuy{"can_buy_near", "can_buy_near_mid", "can_buy_hide_mid", "int_can_buy_hide"};
constexpr Look kCanNotBuy{"can_not_buy_near", "can_not_buy_near_mid", "can_not_buy_hide_mid",
                          "int_can_not_buy_hide"};

bool Has(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

// Gives null if the object can't be made, which the callers check.
Ref<SceneObject> Create(std::string_view name, SceneObject* parent) {
  return Res::createObj(Concat(kTemplates, name, ".prefab"), parent);
}

void CountGoldBar(int amount, bool isAdd) {
  CurrencyTools::RefreshGold(View_GoldAndDiamondUI::Instance()->gold, amount, isAdd, {});
}

// Moves an arrow's point from the edge towards the middle of its layer until no button or counter covers the
// arrow.
Vec2 ClearOfHud(const SceneObject* layer, Vec2 point) {
  // Canvas units become screen pixels here, because the body's position below is in pixels too.
  const Vec2 room(kArrowRoom * Ref(UI::canvas())->ScaleFactor());
  // A share of 1 is the edge and 0 the middle of the layer. The body lies behind the point, nearer
  // to the middle, and a body without a screen position counts as free.
  const auto isFree = [&](float share) {
    const std::optional<Vec2> body =
        engine::LocalToScreen(layer, point * share - Normalise(point) * kArrowLength);
    return !body || !ScreenClaim::IsUnderHud(engine::Rect::Around(*body, room));
  };
  if (isFree(1)) return point;
  float share = 0;
  // Halves the step until it moves the point by at most one unit: with a point 500 units out, it
  // tries eight steps, from 250 units down to about 2. If no tried place is free, the share stays
  // 0 and the arrow ends up in the middle.
  for (float step = 0.5f; step * Length(point) > 1; step /= 2) {
    if (isFree(share + step)) share += step;
  }
  return point * share;
}

}  // namespace

// The tip

void StaffFurnitureNode::ShowTip(int groupIndex, int playerRoomId, Vec3 playerPos, float innerRadius,
                                 float outerRadius, uint64_t gold) {
  // If creation fails, btnTip stays null and the next call tries again.
  const bool first = !btnTip;
  if (first) CreateBuyTip(groupIndex);
  if (!btnTip) return;
  RefreshTip(playerPos, innerRadius, outerRadius, gold, first);
  // Chooses between bubble and arrow at once, without waiting for the next OnLateFrame.
  RefreshBuyTipGuide();
}

void StaffFurnitureNode::CreateBuyTip(int groupIndex) {
  const StaffScene* house = StaffManager::Instance()->curStaffScene;
  if (!UI3DBuyTrans || !house) return;
  btnTipsAniState = {};
  uiTipsPos3D = UI3DBuyTrans->Position();
  btnTip =
      Create(*ABTestSetting::IsHotelMode ? "ButtonShopping_B" : "ButtonShopping_A", house->btnTipsParent);
  if (!btnTip) return;
  btnTip->name = "Tip_" + _groupName;
  StaffTools::MakeWorldSign(btnTip);
  btnTip->SetPosition(uiTipsPos3D);

  // Both faces get the handler, since either may be the one on show. The group index is fixed
  // here: a later ShowTip with another index doesn't change what a tap opens.
  for (const char* face : {"ButtonShopcart", "ButtonBrush"}) {
    SceneObject* bubble = btnTip->NeedChild(face)->NeedChild(0);
    bubble->GetOrAdd<engine::BoxCollider>()->SetSize(kTouchBox);
    Tools::RemoveButton(bubble);
    bubble->GetOrAdd<engine::PointerEntries>()->Add(
        engine::PointerEventKind::Click, [self = Ref(this), groupIndex](const engine::PointerEvent&) {
          if (self) self->OnClickTip(groupIndex);
        });
  }
  btnTip->SetActive(true);

  const SceneObject* price = btnTip->FindInChildren("RemainCostMoney");
  // Without a price label the text references stay unset, and RefreshRemainCost then does nothing.
  if (!price) return;
  text_remainCostMoney = price->Get<engine::Text>();
  text_shortCostMoney = btnTip->NeedInChildren("ShortCostMoney")->Get<engine::Text>();
  imgProgress = btnTip->NeedInChildren("imgProgress")->Get<engine::Image>();
  // Counts earlier payments: with a price of 1000 and 300 already saved, the tip starts at 700.
  RefreshRemainCost(true, StaffSaveData::GetCostForFurniture(_groupId));
}

void StaffFurnitureNode::RefreshTip(Vec3 playerPos, float innerRadius, float outerRadius, uint64_t gold,
                                    bool first) {
  // A lent tip belongs to the guide. Neither the player's distance nor his gold may change it
  // until RevertTipBtn.
  if (tipPresence_ == TipPresence::Lent) return;
  const bool neverBought = GetPurchasedCount() == 0;
  const bool offered = (neverBought || staffRoom->isShowPurchased()) && staffRoom->isShowBuyTipByPop() &&
                       _furnitureData->item_unlockgroup <= staffRoom->unlockIndex();
  if (!offered) return HideTip(first);

  const uint64_t price = GetFirstUnBuyCost();
  const Look& look = price != 0 && price <= gold ? kCanBuy : kCanNotBuy;
  const float distance = Length(Flat(playerPos - uiTipsPos3D));
  // Before the first purchase the tip is near at every distance. Afterwards, with radii 2 and 5
  // and a price to show, distance 1 gives near, 3 gives mid and 6 hides it. With price 0, distance
  // 1 gives mid and 3 hides it.
  if (neverBought || (price != 0 && distance < innerRadius)) {
    ShowTipAs(look.near);
  } else if (distance < (price == 0 ? innerRadius : outerRadius)) {
    // The mid state is entered from near or from hidden, each with its own trigger. nearToMid
    // contains "near" itself, so the next refresh picks the same trigger again and ShowTipAs
    // ignores it.
    ShowTipAs(Has(btnTipsAniState, "near") && !isBtnTipHide() ? look.nearToMid : look.hiddenToMid);
  } else {
    HideTip(first);
  }
}

void StaffFurnitureNode::ShowTipAs(std::string_view trigger) {
  const bool neverBought = GetPurchasedCount() == 0;
  const bool rightFaceShows =
      btnTip->IsActiveSelf() && btnTip->NeedChild(neverBought ? 0 : 1)->IsActiveSelf();
  // Keeps repeated refreshes from restarting the animation. A tip behind its arrow doesn't count
  // as hidden, so the arrow stays too. After the first purchase the other face is due, and the
  // test fails even for the same trigger.
  if (rightFaceShows && !isBtnTipHide() && trigger == btnTipsAniState) return;

  btnTip->SetActive(true);
  Tools::PlayTriggerAni(SwitchFace()->Need<Animator>(), trigger);
  // Has to be set before SetTipPresence, which reads from it whether the price is affordable.
  btnTipsAniState = trigger;
  if (!neverBought) {
    // Clearing the reference also makes IsOffered false from now on.
    Destroy(std::exchange(buyTipGuide, nullptr));
  } else if (!buyTipGuide) {
    CreateBuyTipGuide();
  }
  SetTipPresence(TipPresence::Shown);
}

void StaffFurnitureNode::HideTip(bool first) {
  // A tip that was just created disappears at once, with no animation to play out.
  if (first) {
    btnTip->SetActive(false);
    SwitchFace();
  }
  if (isBtnTipHide()) return;
  // A tip still at near goes to mid first, in the same look: can_not_buy_near becomes
  // can_not_buy_near_mid. SetTipPresence then sets the hide parameter that matches this state.
  if (!Has(btnTipsAniState, "mid")) {
    btnTipsAniState = (Has(btnTipsAniState, "can_not") ? kCanNotBuy : kCanBuy).nearToMid;
    if (auto* animator = btnTip->GetInChildren<Animator>()) Tools::PlayTriggerAni(animator, btnTipsAniState);
  }
  SetTipPresence(TipPresence::Away);
}

// Shows the tip, its arrow or neither. Only a visible tip takes taps.
void StaffFurnitureNode::SetTipPresence(TipPresence presence) {
  using enum TipPresence;
  tipPresence_ = presence;
  // Behind the arrow, the tip's object stays active but is transparent and ignores taps.
  const bool takesTaps = presence == Shown || presence == Lent;
  const bool isPoor = Has(btnTipsAniState, "can_not");
  for (const SceneObject* face : btnTip->Children()) {
    Animator* animator = face->Need<Animator>();
    // At most one of the two hide parameters is set, and both are cleared as soon as the tip is no
    // longer away.
    animator->SetInt(kCanBuy.hide, presence == Away && !isPoor);
    animator->SetInt(kCanNotBuy.hide, presence == Away && isPoor);
    face->NeedChild(0)->Need<engine::BoxCollider>()->SetEnabled(takesTaps);
  }
  auto* group = btnTip->GetOrAdd<engine::CanvasGroup>();
  group->SetCatchesTouches(takesTaps);
  if (presence != Away) group->SetAlpha(presence == BehindArrow ? 0 : 1);  // for Away, an animation hides it
  if (buyTipGuide) buyTipGuide->SetActive(presence == BehindArrow);
}

// Runs in every frame, because the camera still moves after the player has stopped.
void StaffFurnitureNode::OnLateFrame() { RefreshBuyTipGuide(); }

SceneObject* StaffFurnitureNode::LendTip() {
  // The room may not have shown its tips yet. The tip can still be null afterwards, so callers
  // have to check the result.
  if (!btnTip) staffRoom->ShowTip();
  if (!btnTip) return nullptr;
  // Comes before Lent, because ShowTipAs may itself set the presence to Shown. The guide gets the
  // affordable look whatever the price.
  ShowTipAs(kCanBuy.near);
  SetTipPresence(TipPresence::Lent);
  btnTip->Need<TestObj>()->SetEnabled(false);
  btnTip->SetRotation(Euler(0, 0, 0));
  return btnTip;
}

void StaffFurnitureNode::RevertTipBtn() {
  if (tipPresence_ != TipPresence::Lent) return;
  btnTip->Need<TestObj>()->SetEnabled(true);
  // Ends the loan before the room refreshes its tips, because RefreshTip leaves a lent tip alone.
  HideTip(false);
  staffRoom->ShowTip();
}

// Shows one of the tip's two faces: the price until the group's first purchase, then the brush. This restarts
// the animator.
SceneObject* StaffFurnitureNode::SwitchFace() {
  btnTip->NeedChild(0)->SetActive(false);
  btnTip->NeedChild(1)->SetActive(false);
  SceneObject* face = btnTip->Child(GetPurchasedCount() == 0 ? 0 : 1);
  face->SetActive(true);
  return face;
}

void StaffFurnitureNode::OnClickTip(int groupIndex) {
  FeedBackManager::Instance()->ClickBtn();
  if (!*ABTestSetting::IsHotelMode) return OpenChoice(groupIndex);
  // Taps during this group's own payment are ignored, so the call below concerns payments at other
  // groups.
  if (c_CostFurnitureRoutine.IsRunning()) return;
  StaffManager::Instance()->curStaffScene->TryEndCost();
  c_CostFurnitureRoutine = StartRoutine(IEStartCost(groupIndex));
}

void StaffFurnitureNode::OpenChoice(int groupIndex) {
  // The count includes variant 0 but the names don't: four variants give a count of 4 and three
  // names.
  StaffView_MainUI::Instance()->ShowFurnitureChoose(staffRoom->RoomId(), groupIndex, SubFurnitureCount(),
                                                    _groupName, GetBuyFurnitureNameArray());
}

// The arrow at the screen's edge

void StaffFurnitureNode::CreateBuyTipGuide() {
  SceneObject* layer = StaffView_MainUI::TempBuyFurnitureGuideUILayer;
  // Without an arrow, RefreshBuyTipGuide does nothing and the bubble stays on show, even off the
  // screen.
  if (!layer) return;
  buyTipGuide = Create(*ABTestSetting::IsHotelMode ? "tips_money_position" : "tips_shop_position", layer);
  if (buyTipGuide) buyTipGuideIcon = buyTipGuide->FindContaining("IconShopCart");
}

void StaffFurnitureNode::RefreshBuyTipGuide() {
  if (!buyTipGuide || isBtnTipHide() || tipPresence_ == TipPresence::Lent) return;
  const Ref<engine::Camera> camera = StaffManager::Instance()->main_camera;
  const Vec3 seen = camera->WorldToScreen(btnTip->Position());
  // A point behind the camera is projected mirrored through the screen's middle. On a screen of
  // 1000 by 2000, (200, 500) is turned back into (800, 1500).
  const Vec2 onScreen = seen.z > 0 ? Vec2(seen) : engine::Screen::Size() - Vec2(seen);
  const SceneObject* layer = buyTipGuide->Parent();
  const Vec2 towards = Tools::ScreenPositionConvertToUINode(UI::canvas(), onScreen, layer);
  std::optional<Vec2> edge = Tools::GetRayIntersectWithRectangle(towards, layer);
  // No edge means that the tip lies within the layer. If the HUD covers it there, the arrow points
  // at the tip's own place instead of the border.
  if (!edge && btnTip->NeedChild(0)->NeedChild(0)->Need<ScreenClaim>()->IsCovered()) edge = towards;

  // Shows either the bubble or the arrow. A bubble half hidden by the arrow or the HUD would be clutter.
  const TipPresence presence = edge ? TipPresence::BehindArrow : TipPresence::Shown;
  // This runs in every frame, so the animators and colliders are touched on a change alone.
  if (presence != tipPresence_) SetTipPresence(presence);
  if (!edge) return;

  const Vec3 place{ClearOfHud(layer, *edge), 0};
  if (buyTipGuide->LocalPosition() == place) return;
  buyTipGuide->SetLocalPosition(place);
  // The unturned arrow points down: a target to the right gives a turn of 90 degrees. The icon
  // turns back by the same angle to stay upright.
  const float turn = engine::SignedAngle(kDown, Vec3(towards, 0), kForward);
  buyTipGuide->SetLocalEuler({0, 0, turn});
  buyTipGuideIcon->SetLocalEuler({0, 0, -turn});
}

// The payment

int StaffFurnitureNode::GroupPrice() const {
  // The payment counts in int, so a price of 3,000,000,000 is capped at 2,147,483,647.
  return static_cast<int>(std::min<uint64_t>(ParseAmount(_furnitureData->unlockAll_cost), INT32_MAX));
}

Routine StaffFurnitureNode::IEStartCost(int groupIndex) {
  // Sets tempUsedMoney to the amount in the save, so that the payment resumes there: with 300 of
  // 1000 paid, seven steps of 100 remain.
  ReturnUnchargedGold();
  const int needMoney = GroupPrice();
  if (GetPurchasedCount() > 0 || tempUsedMoney >= needMoney) co_return OpenChoice(groupIndex);

  // A price of 1005 takes ten steps of 100 and one of 5. The minimum of 1 is for prices below 10,
  // whose step of 0 would look like running out of gold.
  const int onceCostMoney = std::max(needMoney / kPaymentSteps, 1);
  if (GameData::CurrGold() == 0) View_ToolTipUI::Open("钞票不足", uiTipsPos3D);
  while (true) {
    const uint64_t due = std::min(needMoney - tempUsedMoney, onceCostMoney);
    // Limited by the bar's count, because the gold in the save still includes the steps not
    // charged yet.
    const int step = static_cast<int>(std::min(due, *CurrencyTools::targetGoldCount));
    if (step == 0) {
      Warn("金币不足!");
      // Keeps the part paid so far, and the next payment continues from it.
      co_return SaveCosted(tempUsedMoney);
    }
    CountGoldBar(step, false);
    tempUsedMoney += step;
    Fly();
    RefreshRemainCost(false, tempUsedMoney);
    if (tempUsedMoney >= needMoney) break;
    co_await Seconds(CreateInterval);
  }
  // The gold is still uncharged here. As the routine ends now, TryEndCost won't charge it: that is
  // left to SaveCosted, or ReturnUnchargedGold puts it back on the bar.
  OpenChoice(groupIndex);
}

void StaffFurnitureNode::TryEndCost() {
  if (!c_CostFurnitureRoutine.IsRunning()) return;
  // Stops the routine first, so that no further step is counted after the charge.
  std::exchange(c_CostFurnitureRoutine, {}).Stop();
  SaveCosted(tempUsedMoney);
}

void StaffFurnitureNode::SaveCosted() {
  if (*ABTestSetting::IsHotelMode) SaveCosted(GroupPrice());
}

void StaffFurnitureNode::SaveCosted(int used) {
  // The argument is a total, not an increment: with 300 saved, a total of 500 charges 200, and a
  // second call with 500 charges nothing.
  const int due = used - StaffSaveData::GetCostForFurniture(_groupId);
  if (due <= 0) return;
  // The payment is recorded only after the gold has been taken. If that fails, the bar gets its
  // count back.
  if (!GameData::GoldConsume(due)) return ReturnUnchargedGold();
  GAWrap::SubtractResource(GAItemType::meta, GAItemId::buy, GACurrency::money, due);
  StaffSaveData::AddCostForFurniture(_groupId, due);
}

int StaffFurnitureNode::UnchargedGold() const {
  // The save can be ahead of tempUsedMoney, which is 0 until the first payment even if 300 were
  // paid earlier.
  return std::max(tempUsedMoney - StaffSaveData::GetCostForFurniture(_groupId), 0);
}

void StaffFurnitureNode::ReturnUnchargedGold() {
  // Has to be computed before the next line makes both amounts equal.
  const int uncharged = UnchargedGold();
  tempUsedMoney = StaffSaveData::GetCostForFurniture(_groupId);
  if (uncharged == 0) return;
  CountGoldBar(uncharged, true);
  RefreshRemainCost(true, tempUsedMoney);
}

void StaffFurnitureNode::RefreshRemainCost(bool isInit, int paid) {
  if (!text_remainCostMoney) return;
  // Payment steps come every 0.1 seconds but a count lasts 0.2, so the previous count is usually
  // still running and would overwrite the new one.
  engine::KillTweens(text_remainCostMoney.Get());
  const int remaining = std::max(GroupPrice() - paid, 0);
  if (isInit) return ShowRemainCost(remaining);
  const Ref<StaffFurnitureNode> self = this;
  // Starts from the number on display, so an interrupted count goes on without a jump.
  Tween::Int(
      text_remainCostMoney, [self] { return self ? self->showMoneyValue : 0; },
      [self](int value) {
        if (self) self->ShowRemainCost(value);
      },
      remaining, kPriceCountSeconds);
}

void StaffFurnitureNode::ShowRemainCost(int remaining) {
  showMoneyValue = remaining;
  const std::string amount = Format::numToKMB(remaining);
  text_remainCostMoney->SetText(amount);
  text_shortCostMoney->SetText(amount);
  const int need = GroupPrice();
  imgProgress->SetFill(ShareOf(need - remaining, need));
}

void StaffFurnitureNode::Fly() {
  const Ref<StaffManager> hub = StaffManager::Instance();
  // Reuses a note that has landed. A flight lasts 0.17 seconds and steps come every 0.1, so two
  // notes can be in the air at once.
  SceneObject* note = ObjectPool<>::GetObject(Key_FlyMoneyForFurniture);
  if (!note) note = Res::createObj(kBanknote, hub->TempLayer);
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().钞票增加);
  if (!note) return;
  note->SetActive(true);
  note->SetPosition(hub->roleLogic->Object()->Position() + kUp * kBanknoteStartHeight);
  Tween::Jump(note, uiTipsPos3D, kBanknoteArc, FlyTime).OnComplete([note] {
    note->SetActive(false);
    ObjectPool<>::PushObject(Key_FlyMoneyForFurniture, note);
  });
}
