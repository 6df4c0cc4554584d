#pragma once

#include "staff/shop/game_buff_handler.h"

// Multiplies the pay of every level that begins while the buff runs. It is shown on the house's Play button
// and beside the level's gold. While it can be started, the house has a button for its offer.
class GameGlobalBuff_MultiBenifitMoney : public GameGlobalBuffBase {
 public:
  void Start() override;
  void EnterGameDataHandle() override;
  void AddDuration(float seconds) override;
  bool AddThisBuffDataChange() override;
  void AddThisBuffPlayEffect() override;
  void DoUpdate() override;
  bool TimeIsUp() override;  // also sets the pay multiplier
  void OnSceneLoaded(std::string_view sceneName) override;
  void RefreshDurationAfterApplicationResume() override;

 private:
  MultiBenifitMoneyData& Data() const { return _handler->gameGlobalBuffStorageData.multiBenifitMoneyData; }
  int64_t SavedSecondsLeft();  // also corrects Data().Expire if the clock was ahead
  void ShowInHouse() const;

  Ref<GameBuffHandler> _handler;
  // Seconds until the buff ends, until its countdown appears, and until the effect with flying coins is over.
  double _leftDuration = 0, _delayShowTime = 0, _waitEffectEndTime = 0;
};
