/*
 * Fills the money buff's popup and grants the buff, either free once or in return for an advert.
 * OnEnable picks one of the two offers from the save and writes the texts whenever the popup is
 * shown; OnStart wires the buttons. Both offers grant the buff through
 * GameGlobalBuffSender::AddMultiBenifityMoney. The popup is then switched off, not destroyed, so
 * the next showing reads the state afresh.
 */
#include "staff/shop/staff_view_multi_benifit_money.h"

#include "engine/assets/describe.h"
#include "engine/interface/button.h"
#include "engine/interface/text.h"
#include "framework/vela/tools.h"
#include "staff/shop/game_buff_handler.h"
#include "state/feed_back_manager.h"
#include "state/save/staff_save_data.h"
#include "views/payment.h"

namespace {
constexpr float kSecondsPerMinute = 60;
}

void StaffView_MultiBenifitMoney::Describe(Type<StaffView_MultiBenifitMoney>& type) {
  using View = StaffView_MultiBenifitMoney;
  type.Fields<&View::Obj_FreeGet, &View::Obj_CoinsConsume, &View::close_Mask, &View::close_Button,
              &View::txt_ViewDesc, &View::txt_MultiplierRate, &View::txt_BuyTimeLimit>();
}
DESCRIBED(StaffView_MultiBenifitMoney);

void StaffView_MultiBenifitMoney::OnEnable() {
  if (StaffSaveData::IsFunctionUnlock(EFunction::钞票翻倍增益系统)) {
    const bool isFree = !StaffSaveData::isOpenMultiBenefitMoneyAfterUnlock();
    Obj_FreeGet->SetActive(isFree);
    Obj_CoinsConsume->SetActive(!isFree);
  }
  if (const std::shared_ptr<const OpenParams_GameGlobalBuff> op =
          *GameGlobalBuffOpenData::openParams_GameGlobalBuff) {
    // The duration follows the offer chosen above, so this must come after the SetActive calls. A
    // duration of 300 seconds is shown as 5 minutes.
    const float seconds = Obj_FreeGet->IsActiveSelf() ? op->multiBenifitMoney_FirstFreeduration
                                                      : op->multiBenifitMoney_duration;
    txt_ViewDesc->SetText(FormatText("激活后将在 {0} 分钟内获得双倍钞票奖励！", seconds / kSecondsPerMinute));
    txt_MultiplierRate->SetText(FormatText("x{0}", op->multiBenifitMoney_multiplier));
    txt_BuyTimeLimit->SetText(FormatText("今日剩余：{0}/{1} 次",
                                         *GameGlobalBuffOpenData::multiBenifitMoney_leftBuyNum,
                                         op->multiBenifitMoney_buyNumLimit));
  }
}

void StaffView_MultiBenifitMoney::OnStart() {
  Obj_FreeGet->NeedInChildren<engine::Button>(true)->AddListener([this] {
    // Saved before the popup closes, so the next OnEnable finds the flag set and offers the advert
    // instead.
    StaffSaveData::SaveOpenMultiBenefitMoneyAfterUnlock();
    Function_GetReward(true);
  });
  Obj_CoinsConsume->NeedInChildren<engine::Button>(true)->AddListener([this] {
    FeedBackManager::Instance()->ClickBtn();
    // The advert may outlast the view, hence the check of self. An outcome other than Paid leaves
    // the popup open for another try.
    const auto close = [self = Ref(this)](const Payment& payment) {
      if (self && payment.outcome == Payment::Outcome::Paid) self->Function_CloseView();
    };
    Payment::ByAdvert("开启双倍收益", [] { GameGlobalBuffSender::AddMultiBenifityMoney(false); }, close);
  });
  for (SceneObject* control : {close_Mask, close_Button})
    Tools::AddButtonEvent(control, [this] { Function_CloseView(); });
}

void StaffView_MultiBenifitMoney::Function_GetReward(bool isFirstFree) {
  GameGlobalBuffSender::AddMultiBenifityMoney(isFirstFree);
  Function_CloseView();
}

void StaffView_MultiBenifitMoney::Function_CloseView() {
  FeedBackManager::Instance()->ClickBtn();
  Object()->SetActive(false);
}
