#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/engine_names.h"

// One purchase: its price, its goods and its outcome. It is independent of the window that starts it: a
// watched advert pays even if that window has closed, its page has turned or the scene has changed.
struct Payment {
  enum class Price { 免费, 广告券, 广告, 代币 };
  enum class Outcome { Open, Refused, Paid };

  Price price = Price::免费;
  uint64_t amount = 0;                       // coupons or coins
  std::string advert;                        // the label of its placement
  std::function<void()> giveGoods;           // saves the goods; must not depend on the window
  std::function<void(const Payment&)> show;  // called after each outcome; its window may be gone
  Outcome outcome = Outcome::Open;

  // If an advert takes too long to appear, the player can request another. Only the first one watched counts.
  static void Begin(const std::shared_ptr<Payment>& payment);
  static void ByAdvert(std::string advert, std::function<void()> giveGoods,
                       std::function<void(const Payment&)> show = {});

 private:
  static Routine WatchAdvert(std::shared_ptr<Payment> payment);
  void Settle(bool isPaid);
};
