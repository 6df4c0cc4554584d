/*
 * Loads the settings of the buffs, restores their saved data, then counts them down and saves
 * their progress. Run does the setup in a fixed order and afterwards only watches for a new day.
 * Update is a second routine that ends once all buffs are up, and BeginUpdate starts it again when
 * there is something to do. Other code comes in through GameGlobalBuffSender, whose calls do
 * nothing if the handler isn't found.
 */
#include "staff/shop/game_buff_handler.h"

#include "engine/assets/describe.h"
#include "engine/scene/scenes.h"
#include "engine/storage/saves.h"
#include "framework/const_strings.h"
#include "framework/tessel/launch_coms.h"
#include "framework/tessel/res.h"
#include "staff/shop/game_global_buff_multi_benifit_money.h"
#include "state/save/saved_time.h"

namespace {

using MoneyBuff = GameGlobalBuff_MultiBenifitMoney;

constexpr char kSettings[] = "Assets/Game/OpenParams/OpenParams_GameGlobalBuff.asset";

// Zeros pass, since they are what a buff that has never run has.
bool IsValid(const GameGlobalBuffStorageData& data) {
  const MultiBenifitMoneyData& money = data.multiBenifitMoneyData;
  return money.Expire >= 0 && money.leftSec >= 0 && money.leftBuyNum >= 0;
}

}  // namespace

void MultiBenifitMoneyData::Describe(Type<MultiBenifitMoneyData>& type) {
  type.Fields<&MultiBenifitMoneyData::Expire, &MultiBenifitMoneyData::leftSec,
              &MultiBenifitMoneyData::leftBuyNum>();
}
DESCRIBED(MultiBenifitMoneyData);

void GameGlobalBuffStorageData::Describe(Type<GameGlobalBuffStorageData>& type) {
  type.Fields<&GameGlobalBuffStorageData::lastLoginTime, &GameGlobalBuffStorageData::multiBenifitMoneyData>();
}
DESCRIBED(GameGlobalBuffStorageData);

// Start comes first: the money buff fetches its handler there, and EnterGameDataHandle already
// reads the saved data through it.
void GameGlobalBuffBase::Init() {
  Start();
  EnterGameDataHandle();
}

void GameBuffHandler::Describe(Type<GameBuffHandler>& type) { type.LaunchAlways(); }
DESCRIBED(GameBuffHandler);

Routine GameBuffHandler::Run() {
  Res::loadAddressableRes({kSettings}, [] {});
  do {
    // Waits at least one frame: MoneyBuff::Start looks this component up, which works only once the component
    // has woken.
    co_await NextFrame();
    op = Res::getRes<OpenParams_GameGlobalBuff>(kSettings);
  } while (!op);
  GameGlobalBuffOpenData::openParams_GameGlobalBuff = op;

  engine::SaveDocument& file = engine::Saves::Player();
  file.Require<GameGlobalBuffStorageData>(ConstStrings::GameGlobalBuffStorageData, "nothing below 0",
                                          IsValid);
  // Without a save, the player begins with no running buff and the full number of starts.
  gameGlobalBuffStorageData = file.Get(
      ConstStrings::GameGlobalBuffStorageData,
      GameGlobalBuffStorageData{.multiBenifitMoneyData = {.leftBuyNum = op->multiBenifitMoney_buyNumLimit}});
  // The list of buffs is still empty, so the BeginUpdate inside does nothing yet.
  TomorrowHandle();
  SaveStorageData();

  // The buff must be in the list before Init, which adds the saved time through
  // AddDurationToGlobalBuff, and that searches the list.
  _list_gameGlobalBuff.push_back(std::make_unique<MoneyBuff>());
  for (const auto& buff : _list_gameGlobalBuff) buff->Init();
  sceneListener_ = engine::AddSceneLoadedListener([this](const std::string& name) {
    for (const auto& buff : _list_gameGlobalBuff) buff->OnSceneLoaded(name);
  });
  // Needed even if no time was saved: the first pass sets the multiplier and the house's buttons.
  BeginUpdate();

  while (true) {
    co_await NextFrame();
    TomorrowHandle();
  }
}

void GameBuffHandler::OnDestroy() {
  // It is still 0 if the component goes before the settings have loaded.
  if (sceneListener_ != 0) engine::RemoveSceneLoadedListener(sceneListener_);
}

void GameBuffHandler::TomorrowHandle() {
  // Compared before the next line overwrites the time, or no day would ever count as new.
  const bool isNewDay = SavedTime::IsBeforeToday(gameGlobalBuffStorageData.lastLoginTime);
  gameGlobalBuffStorageData.lastLoginTime = Time::UtcSeconds();
  if (!isNewDay) return;
  gameGlobalBuffStorageData.multiBenifitMoneyData.leftBuyNum = op->multiBenifitMoney_buyNumLimit;
  SaveStorageData();
  BeginUpdate();  // the offer's button may have to appear again
}

void GameBuffHandler::SaveStorageData() {
  engine::Saves::Player().Set(ConstStrings::GameGlobalBuffStorageData, gameGlobalBuffStorageData);
  // Published with each save, so the number that other code reads follows the saved one.
  GameGlobalBuffOpenData::multiBenifitMoney_leftBuyNum =
      static_cast<float>(gameGlobalBuffStorageData.multiBenifitMoneyData.leftBuyNum);
}

void GameBuffHandler::BeginUpdate() {
  // A running Update is left alone. Two at once would take each frame's time off the buffs twice.
  if (!_list_gameGlobalBuff.empty() && !_coro_Update.IsRunning()) _coro_Update = StartRoutine(Update());
}

Routine GameBuffHandler::Update() {
  float unsaved = 0;
  while (true) {
    // The loop has no early exit, because each buff needs its DoUpdate and because TimeIsUp does
    // work of its own, such as setting the pay multiplier. One full pass runs before the routine
    // can end.
    bool allAreUp = true;
    for (const auto& buff : _list_gameGlobalBuff) {
      buff->DoUpdate();
      if (!buff->TimeIsUp()) allAreUp = false;
    }
    if (allAreUp) co_return;
    co_await NextFrame();
    unsaved += Time::UnscaledFrameSeconds();
    // With saveIntervalSec at 10, frames add up until 10 seconds have passed, then the data is
    // saved and the sum starts from 0.
    if (unsaved < op->saveIntervalSec) continue;
    unsaved = 0;
    SaveStorageData();
  }
}

void GameBuffHandler::AddDuration(GameGlobalBuffBase& buff, float seconds, bool needMinusNum,
                                  bool needPlayEffect) {
  // Without a start left, nothing is added, played or saved. Time restored from the save comes
  // with needMinusNum false and so costs no start.
  if (needMinusNum && !buff.AddThisBuffDataChange()) return;
  buff.AddDuration(seconds);
  if (needPlayEffect) buff.AddThisBuffPlayEffect();
  SaveStorageData();
  BeginUpdate();
}

void GameBuffHandler::OnPause(bool paused) {
  if (paused) return Log("Application paused");
  // The frames stood still during the pause, so each buff takes its time from the saved data
  // again.
  for (const auto& buff : _list_gameGlobalBuff) buff->RefreshDurationAfterApplicationResume();
  Log("Application resumed");
}

void GameGlobalBuffSender::AddMultiBenifityMoney(bool isFirstFree) {
  const Ref<GameBuffHandler> handler = LaunchComs::GetCom<GameBuffHandler>();
  // op is null until Run has loaded the settings.
  if (!handler || !handler->op) return;
  const OpenParams_GameGlobalBuff& op = *handler->op;
  handler->AddDurationToGlobalBuff<MoneyBuff>(
      isFirstFree ? op.multiBenifitMoney_FirstFreeduration : op.multiBenifitMoney_duration,
      /*needMinusNum=*/true, /*needPlayEffect=*/true);
}

void GameGlobalBuffSender::SetGameGlobalBuffLockOrNot(bool locked) {
  if (const Ref<GameBuffHandler> handler = LaunchComs::GetCom<GameBuffHandler>())
    handler->SetGameGlobalBuffLocked<MoneyBuff>(locked);
}

void GameGlobalBuffSender::CheckUpdate() {
  if (const Ref<GameBuffHandler> handler = LaunchComs::GetCom<GameBuffHandler>()) handler->BeginUpdate();
}
