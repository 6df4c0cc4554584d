#pragma once

#include "framework/engine_names.h"

class View_GameUI;

// Counts today's pay: the step's gold, in proportion to the goods delivered. The result view pays it out.
class GoldManager : public Component {
 public:
  static inline Ref<GoldManager> instance;

  int levelGetGold = 0;
  int currAmount = 0;    // goods delivered so far
  uint64_t midDrop = 0;  // unused

  GoldManager* Init();                    // each step calls it in its set-up
  GoldManager* SetStepAmount(int value);  // for a step whose total isn't LevelGoods()

  void EarnGoldByDrop(int count);                // `count` more goods were delivered
  void EarnGoldByPaint(float fraction);          // `fraction` of the work is done so far
  void EarnGoldByPut(int countSoFar, int step);  // pays after every `step` goods, and after the last
  int levelLeftGold() const { return _stepGold - levelGetGold; }

  // Purchases inside a level are paid from the saved gold.
  bool CanEmploy(uint64_t price) const;
  void Consume(uint64_t price);
  void Consume(int price) { Consume(static_cast<uint64_t>(price)); }

  void OnWake() override { instance = this; }

 private:
  int GoldFor(int amount);
  void Earn(int total, float countSeconds);

  Ref<View_GameUI> gameUI_;
  int _stepGold = 0;
  int _stepAmount = 0;
  bool toldOfNoGoods_ = false;
};
