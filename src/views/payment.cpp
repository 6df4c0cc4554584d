/*
 * Settles a purchase by its price. Free goods, coupons and coins are decided at once inside Begin,
 * while an advert is settled later by a routine.
 */
#include "views/payment.h"

#include "bridges/msg_staff_to_greenhold.h"
#include "sdk/adverts/iaa.h"
#include "sdk/routine_runner.h"
#include "state/save/game_data.h"

void Payment::Begin(const std::shared_ptr<Payment>& payment) {
  switch (payment->price) {
    case Price::免费:
      return payment->Settle(true);
    case Price::广告券:
      return payment->Settle(GameData::AdCouponConsume(payment->amount));
    case Price::代币:
      return payment->Settle(Msg_StaffToGreenhold::CoinsConsume(payment->amount));
    case Price::广告:
      RoutineRunner::StartRoutine(WatchAdvert(payment));
  }
}

void Payment::ByAdvert(std::string advert, std::function<void()> giveGoods,
                       std::function<void(const Payment&)> show) {
  Begin(std::make_shared<Payment>(Payment{.price = Price::广告,
                                          .advert = std::move(advert),
                                          .giveGoods = std::move(giveGoods),
                                          .show = std::move(show)}));
}

// The shared pointer is taken by value, so the routine itself keeps the payment alive while the
// advert plays.
Routine Payment::WatchAdvert(std::shared_ptr<Payment> payment) {
  const bool earned = co_await IAA::RewardedVideo(payment->advert);
  Log(earned ? "广告播放成功 : " : "广告播放失败 : ", payment->advert);
  payment->Settle(earned);
}

void Payment::Settle(bool isPaid) {
  // A refused payment can still be paid by a later advert, but a paid one is final.
  if (outcome == Outcome::Paid) return;
  // Set before the callbacks, so that show can read it.
  outcome = isPaid ? Outcome::Paid : Outcome::Refused;
  if (isPaid) giveGoods();
  if (show) show(*this);
}
