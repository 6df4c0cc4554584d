#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/engine_names.h"

// One purchase: its price, its goods and what became of it. It belongs to no window. A window begins it and
// shows it; an advert that was watched pays also when that window has been closed, its page turned or its
// scene left by then.
struct Payment {
  enum class Price { 免费, 广告券, 广告, 代币 };
  enum class Outcome { Open, Refused, Paid };

  Price price = Price::免费;
  uint64_t amount = 0;                       // coupons or coins
  std::string advert;                        // the label of its place
  std::function<void()> giveGoods;           // saves them; whatever it needs, it brings along
  std::function<void(const Payment&)> show;  // after each outcome; it asks whether its window is still there
  Outcome outcome = Outcome::Open;

  // While an advert is overdue the player may try again: the first that is watched pays, and only once.
  static void Begin(const std::shared_ptr<Payment>& payment);
  static void ByAdvert(std::string advert, std::function<void()> giveGoods,
                       std::function<void(const Payment&)> show = {});

 private:
  static Routine WatchAdvert(std::shared_ptr<Payment> payment);
  void Settle(bool isPaid);
};
