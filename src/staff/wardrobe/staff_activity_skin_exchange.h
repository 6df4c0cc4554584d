#pragma once

#include "framework/delegate.h"
#include "framework/engine_names.h"

// The current offers of the skin exchange: a green and a blue row of 皮肤兑换表, picked anew at fixed times
// of the local day. If no house is open at such a time, they change when the player next comes home.
class StaffActivity_SkinExchange : public Component {
 public:
  static constexpr int kGreenPack = 1, kBluePack = 2;
  static constexpr int SSkinExchangeQuality = 2, SSkinExchangeQuality2 = 3;

  struct EventArgs {
    double remainTime = 0;  // seconds to the next offers
    std::string showTime;
  };

  DelegateChain<Component*, const EventArgs&> refreshEvent;  // called twice a second
  DelegateChain<Component*, bool> resetEvent;                // called when the red dot is shown or hidden

  int SSkinExchangeId = 1, SSkinExchangeId2 = 1;  // the green row and the blue one

  bool isOpen() const { return _isOpen; }
  bool redPoint() const { return _redPoint; }
  double remainTime() const { return countdown_.remainTime; }
  const std::string& showTime() const { return countdown_.showTime; }

  void Init(bool open);  // false only resumes an exchange that was opened before
  void Open() { Init(true); }
  void InitData();
  void SetRedPoint(bool shown);
  void RefreshActivity();

  static int GetRandomExchangeID(int previous, int pack);  // not `previous`, unless the pack has no other
  static double getCurrentTimestampInSeconds() { return static_cast<double>(Time::UtcSeconds()); }
  static double getTimestampInSeconds(const engine::Date& utc) { return static_cast<double>(SecondsOf(utc)); }

  void OnStart() override;

 private:
  Routine Heart();
  void AimAtNextRefresh();

  bool _isOpen = false;
  bool _redPoint = false;
  int64_t _refreshTimeStamp = 0;  // UTC seconds
  int _refreshCount = 0;
  EventArgs countdown_;
  RoutineHandle heart_;
};
