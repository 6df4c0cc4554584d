/*
 * Runs the skin exchange, which offers one skin of the green pack and one of the blue pack and
 * draws new ones at set hours of the day. OnStart repairs the saved values and opens the exchange
 * if it was open before. Init then loads them into the members and starts Heart, which reports the
 * countdown and calls RefreshActivity when the time is up. The members and the save file hold the
 * same state, so each change has to reach both.
 */
#include "staff/wardrobe/staff_activity_skin_exchange.h"

#include "engine/assets/numbers.h"
#include "engine/storage/saves.h"
#include "framework/vela/tools.h"
#include "state/save/saved_amount.h"
#include "state/save/saved_time.h"
#include "state/save/staff_save_data.h"
#include "state/tables/new_config.h"
#include "state/tables/staff_excel_config.h"

namespace {

using namespace StaffConst;

constexpr int kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;
constexpr float kBeatSeconds = 0.5f;
constexpr double kLatestTime = 1e11;  // later than any real clock

engine::SaveDocument& File() { return StaffSaveData::File(); }
const TableRows<皮肤兑换表_Entity>& Offers() { return NewConfig::data_skinExchangeConfig().Skin_Exchange; }

// 0 until the exchange has been opened.
int64_t SavedRefreshTime() {
  return engine::ParseNumber<int64_t>(File().Get<std::string>(Key_Staff_Activity_Skin_Refresh_Time, "0"))
      .value_or(0);
}

// Returns the shortest wait until a listed local time. At 10:00:00, an entry 09:00:00 gives -3600
// + 86400 = 82800 and 21:00:00 gives 39600, so the result is 39600. An entry equal to the current
// time counts for tomorrow, which keeps a refresh from following itself at once. Without a
// readable entry the wait is one day.
int SecondsToNextRefresh() {
  const engine::Date local = Time::LocalDate();
  const int now = local.hour * kHour + local.minute * kMinute + local.second;
  int soonest = kDay;
  for (const std::string& entry : StaffExcelConfig::metaConfig()->refreshHourTimeList) {
    int hour = 0, minute = 0, second = 0;
    if (std::sscanf(entry.c_str(), "%2d:%2d:%2d", &hour, &minute, &second) != 3) {
      Error("refreshHourTimeList: \"", entry, "\" is no time of the form hh:mm:ss");
      continue;
    }
    const int wait = hour * kHour + minute * kMinute + second - now;
    soonest = std::min(soonest, wait > 0 ? wait : wait + kDay);
  }
  return soonest;
}

}  // namespace

void StaffActivity_SkinExchange::OnStart() {
  // Has to be registered before the unlock below, which reaches Open through this event.
  StaffSaveData::onSkinExchangeUnlocked->emplace(this, &StaffActivity_SkinExchange::Open);
  InitData();
  // A saved time other than 0 means that the exchange was opened in an earlier session, so its
  // function is marked as unlocked.
  if (SavedRefreshTime() != 0) {
    StaffSaveData::SaveFunctionUnlock(EFunction::皮肤兑换系统);  // calls Open
  } else {
    Init(StaffSaveData::IsFunctionUnlock(EFunction::皮肤兑换系统));
  }
}

// Checks the saved values first and then fills in what is missing. Values that are present and
// valid stay, so it can run again from Init.
void StaffActivity_SkinExchange::InitData() {
  File().Require<std::string>(Key_Staff_Activity_Skin_Refresh_Time, "a time", [](const std::string& text) {
    const double time = engine::ParseNumber<double>(text).value_or(-1);
    return time >= 0 && time < kLatestTime;
  });
  File().SetIfMissing(Key_Staff_Activity_Skin_Refresh_Time, std::string("0"));
  for (const auto& [key, pack] : {std::pair(Key_Staff_Activity_Skin_Id, kGreenPack),
                                  std::pair(Key_Staff_Activity_Skin_Id2, kBluePack)}) {
    File().Require<int>(key, "a row of 皮肤兑换表", [](int id) { return Offers().Get(id) != nullptr; });
    // Passing 1 as the previous id keeps row 1 out of the draw as long as the pack has another
    // row.
    if (!File().Has(key)) File().Set(key, GetRandomExchangeID(1, pack));
  }
  File().SetIfMissing(Key_Staff_Activity_Skin_Red_Point, true);
  RequireCount(File(), Key_Staff_Activity_Skin_Refresh_Count);
  File().SetIfMissing(Key_Staff_Activity_Skin_Refresh_Count, 0);
}

void StaffActivity_SkinExchange::Init(bool open) {
  InitData();
  _refreshTimeStamp = SavedRefreshTime();
  // Not opened yet and not being opened now: the exchange stays closed and no countdown starts.
  if (_refreshTimeStamp == 0 && !open) return;

  _isOpen = true;
  _redPoint = File().Get<bool>(Key_Staff_Activity_Skin_Red_Point, true);
  SSkinExchangeId = File().Get<int>(Key_Staff_Activity_Skin_Id, 1);
  SSkinExchangeId2 = File().Get<int>(Key_Staff_Activity_Skin_Id2, 1);
  _refreshCount = File().Get<int>(Key_Staff_Activity_Skin_Refresh_Count, 0);
  // Also true on the first opening, when the time is still 0. That draws the first offers and sets
  // the first real refresh time.
  if (Time::UtcSeconds() >= _refreshTimeStamp) {
    RefreshActivity();
  } else if (Offers().At(SSkinExchangeId).pack == kBluePack) {  // an old save, with only one offer
    SSkinExchangeId = GetRandomExchangeID(SSkinExchangeId2, kGreenPack);
    File().Set(Key_Staff_Activity_Skin_Id, SSkinExchangeId);
  }
  // Init can be called again, and a second loop would report the countdown twice.
  if (!heart_.IsRunning()) heart_ = StartRoutine(Heart());
}

void StaffActivity_SkinExchange::SetRedPoint(bool shown) {
  // Listeners and the save file hear of real changes only.
  if (shown == _redPoint) return;
  _redPoint = shown;
  resetEvent(this, shown);
  File().Set(Key_Staff_Activity_Skin_Red_Point, shown);
}

void StaffActivity_SkinExchange::RefreshActivity() {
  Log("活动 - 皮肤兑换 - 刷新");
  _refreshCount = AddWithinRange(_refreshCount, 1);
  SSkinExchangeId = GetRandomExchangeID(SSkinExchangeId, kGreenPack);
  SSkinExchangeId2 = GetRandomExchangeID(SSkinExchangeId2, kBluePack);
  AimAtNextRefresh();
  _redPoint = true;
  // Listeners already find the new offers and time in the members. The ids reach the save file
  // just after.
  resetEvent(this, true);

  File().Set(Key_Staff_Activity_Skin_Id, SSkinExchangeId);
  File().Set(Key_Staff_Activity_Skin_Id2, SSkinExchangeId2);
  File().Set(Key_Staff_Activity_Skin_Red_Point, true);
  File().Set(Key_Staff_Activity_Skin_Refresh_Count, _refreshCount);
  Log(FormatText("活动 - 皮肤兑换 - 刷新: 时间戳:{0}, 皮肤绿装:{1}, 皮肤蓝装:{2}", _refreshTimeStamp,
                 SSkinExchangeId, SSkinExchangeId2));
}

void StaffActivity_SkinExchange::AimAtNextRefresh() {
  // The wait is worked out from the local clock, but as a length of time it can be added to a UTC
  // stamp.
  _refreshTimeStamp = Time::UtcSeconds() + SecondsToNextRefresh();
  File().Set(Key_Staff_Activity_Skin_Refresh_Time, std::to_string(_refreshTimeStamp));
}

// Picks a random row of the pack other than `previous`, so a refresh changes the offer. If the
// pack has no other row, `previous` stays.
int StaffActivity_SkinExchange::GetRandomExchangeID(int previous, int pack) {
  std::vector<int> others;
  for (const 皮肤兑换表_Entity& row : Offers()) {
    if (row.pack == pack && row.id != previous) others.push_back(row.id);
  }
  return others.empty() ? previous : others[Random::Range(0, static_cast<int>(others.size()))];
}

Routine StaffActivity_SkinExchange::Heart() {
  while (true) {
    // Checked before the countdown is worked out, so an expired time is replaced before it is
    // shown.
    if (_refreshTimeStamp < Time::UtcSeconds()) RefreshActivity();
    const auto left = static_cast<int>(SavedTime::SecondsUntil(_refreshTimeStamp, SecondsToNextRefresh()));
    // 3725 seconds left give 1 hour, 125 / 60 = 2 minutes and 5 seconds.
    countdown_ = {static_cast<double>(left),
                  FormatText("刷新时间: {0}h {1}m {2}s", Tools::ConvertTime(left / kHour),
                             Tools::ConvertTime(left % kHour / kMinute), Tools::ConvertTime(left % kMinute))};
    refreshEvent(this, countdown_);
    co_await Seconds(kBeatSeconds);
  }
}
