#pragma once

#include <memory>
#include <vector>

#include "framework/engine_names.h"
#include "state/tables/game_global_buff_open_data.h"

// Times are UTC seconds.
struct MultiBenifitMoneyData {
  bool operator==(const MultiBenifitMoneyData&) const = default;

  int64_t Expire = 0;
  int64_t leftSec = 0;  // seconds left; setting the device's clock back can't add to them
  int leftBuyNum = 0;

  static void Describe(Type<MultiBenifitMoneyData>& type);
};

struct GameGlobalBuffStorageData {
  bool operator==(const GameGlobalBuffStorageData&) const = default;

  int64_t lastLoginTime = 0;
  MultiBenifitMoneyData multiBenifitMoneyData;

  static void Describe(Type<GameGlobalBuffStorageData>& type);
};

// A bonus with a time limit. Its time also runs while the game is paused or closed.
class GameGlobalBuffBase {
 public:
  virtual ~GameGlobalBuffBase() = default;

  void Init();
  void SetBuffLock(bool locked) { isBuffLocked = locked; }  // a locked buff stays in force after its time

  virtual void EnterGameDataHandle() = 0;  // continues the buff that was saved
  virtual void AddDuration(float seconds) = 0;
  virtual void DoUpdate() = 0;
  virtual bool TimeIsUp() = 0;
  virtual void RefreshDurationAfterApplicationResume() = 0;
  virtual void Start() {}
  virtual void OnSceneLoaded(std::string_view sceneName) {}
  virtual bool AddThisBuffDataChange() { return true; }  // counts one start; false if no more are allowed
  virtual void AddThisBuffPlayEffect() {}

 protected:
  bool isBuffLocked = false;
};

// Runs and saves the buffs. There are no buffs until the settings have loaded.
class GameBuffHandler : public Component {
 public:
  GameGlobalBuffStorageData gameGlobalBuffStorageData;
  std::shared_ptr<const OpenParams_GameGlobalBuff> op;

  template <class T>
  T* GetGameGlobalBuff() const {
    for (const auto& buff : _list_gameGlobalBuff) {
      if (T* found = dynamic_cast<T*>(buff.get())) return found;
    }
    return nullptr;
  }
  template <class T>
  void AddDurationToGlobalBuff(float seconds, bool needMinusNum, bool needPlayEffect) {
    if (T* buff = GetGameGlobalBuff<T>()) AddDuration(*buff, seconds, needMinusNum, needPlayEffect);
  }
  template <class T>
  void SetGameGlobalBuffLocked(bool locked) {
    if (T* buff = GetGameGlobalBuff<T>()) buff->SetBuffLock(locked);
  }

  void BeginUpdate();  // updates the buffs until all of them have run out
  void SaveStorageData();

  static void Describe(Type<GameBuffHandler>& type);
  void OnWake() override { StartRoutine(Run()); }
  void OnPause(bool paused) override;
  void OnDestroy() override;

 private:
  Routine Run();
  Routine Update();
  void TomorrowHandle();
  void AddDuration(GameGlobalBuffBase& buff, float seconds, bool needMinusNum, bool needPlayEffect);

  std::vector<std::unique_ptr<GameGlobalBuffBase>> _list_gameGlobalBuff;
  RoutineHandle _coro_Update;
  int sceneListener_ = 0;
};

// The functions through which the rest of the game controls the money buff.
class GameGlobalBuffSender {
 public:
  static void AddMultiBenifityMoney(bool isFirstFree);
  static void SetGameGlobalBuffLockOrNot(bool locked);
  static void CheckUpdate();  // keeps the buffs and their buttons up to date until all buffs are over
};
