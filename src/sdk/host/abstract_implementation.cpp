/*
 * Keeps what the host knows about the player in state_ and tells handlers when it changes. Each
 * setter stores its value before running its list, so handlers can read the new value from
 * State(). Registration looks at the same state to decide whether to run a handler at once, keep
 * it, or both. LoginLocally feeds saved ids through the same setters, so handlers can't tell a
 * restored login from a fresh one.
 */
#include "sdk/host/abstract_implementation.h"

#include "engine/storage/saves.h"
#include "sdk/analytics.h"
#include "sdk/dev_log.h"
#include "sdk/host/share_count.h"
#include "sdk/remote_config.h"
#include "sdk/routine_runner.h"
#include "sdk/texts.h"

namespace Cloudmere::Impl {
namespace {

using engine::Saves;

// Both keys must stay spelled as they are, since players' saved days are found by this exact text.
constexpr std::string_view kFirstLoginDayKey = "Orb.FistLoginDay";
constexpr std::string_view kOldFirstLoginKey = "Analytics.FistLoginDay";
constexpr int64_t kSecondsPerDay = 24 * 60 * 60;
// Added before the date is taken, so the day is that of UTC+8. For example, 57600 is 16:00 UTC;
// adding 28800 gives 86400, the start of the next day.
constexpr int64_t kOldZoneSeconds = 8 * 60 * 60;

// A handler that runs at once isn't kept, so later changes of the value don't reach it. An empty
// handler is ignored on both paths: Add skips it, and calling it here would throw.
void RunOrKeep(bool known, HandlerList<>& list, Action handler) {
  if (!known) {
    list.Add(std::move(handler));
  } else if (handler) {
    handler();
  }
}

// Keeps the handler in either case, because the event can happen again. Only the new handler runs
// here, not the whole list, so earlier ones aren't told twice.
void KeepAndRun(bool happened, HandlerList<>& list, const Action& handler) {
  list.Add(handler);
  if (happened && handler) handler();
}

// Earlier versions stored the first login as seconds.
void MigrateFirstLogin() {
  engine::SaveDocument& preferences = Saves::Preferences();
  const std::string old = preferences.Get(kOldFirstLoginKey, "");
  // A day already stored under the new key wins, and the old value is then left alone.
  if (old.empty() || !preferences.Get(kFirstLoginDayKey, "").empty()) return;
  // Removed before parsing, so text that isn't a number is dropped too and SetupLoginDays falls
  // back to today.
  preferences.Remove(kOldFirstLoginKey);
  if (const std::optional<uint32_t> seconds = ParseNumber<uint32_t>(old)) {
    preferences.Set(kFirstLoginDayKey, DayText(engine::DateOf(*seconds + kOldZoneSeconds)));
  }
}

}  // namespace

// Returns true only if no login is forced, activation and conversion are both reported, and an
// open id is saved. On false, the caller still has to log in, but the report flags read so far
// stay in state_.
bool AbstractImplementation::LoginLocally(bool forceLoginOnce) {
  const bool forceLogin = RemoteConfig::Instance()->forceLogin;
  DevLog::Log("[Orb] LoginLocally: ForceLogin = ", forceLogin);
  if (forceLoginOnce || forceLogin) return false;

  engine::SaveDocument& preferences = Saves::Preferences();
  state_.isActivationReported = preferences.Get("Orb.IsActiveReported", 0) == 1;
  if (!state_.isActivationReported) return false;
  state_.isConversionReported = preferences.Get("Orb.IsConversionReported", 0) == 1;
  if (!state_.isConversionReported) return false;
  const std::string openId = preferences.Get(kOpenIdKey, "");
  if (openId.empty()) return false;

  Analytics::LogLoginComplete("local");
  // Handlers waiting for the open id run inside this call, before the session key is restored.
  // Those that need the key should register with OnGetSessionKey.
  SetOpenId(openId);
  SetSessionKey(preferences.Get(kSessionKeyKey, ""));
  DevLog::Log("[Orb] LoginLocally: took the open id from the preferences, skipping login.");
  return true;
}

void AbstractImplementation::ReportEnterFromShare(std::string shareQuery) {
  // The routine gets a pointer to state_, so this object has to outlive it. The same holds for
  // GetShareCount.
  RoutineRunner::StartRoutine(ReportShareEntry(&state_, std::move(shareQuery)));
}

void AbstractImplementation::GetShareCount(Action onSuccess, Action onFail) {
  RoutineRunner::StartRoutine(FetchShareCount(&state_, std::move(onSuccess), std::move(onFail)));
}

// Remembers the ids in memory only and succeeds at once, so they are forgotten when the game
// closes. Repeated ids are added again, which doesn't change the answer of IsMessageSubscribed.
Task<bool> AbstractImplementation::SubscribeMessage(const std::vector<std::string>& templateIds) {
  subscribedMessages_.insert(subscribedMessages_.end(), templateIds.begin(), templateIds.end());
  return Task<bool>::Done(true);
}

Task<bool> AbstractImplementation::IsMessageSubscribed(const std::vector<std::string>& templateIds) {
  // One match is enough: asking for "a" and "b" gives true if only "b" is subscribed. An empty
  // request gives false.
  return Task<bool>::Done(std::ranges::find_first_of(templateIds, subscribedMessages_) != templateIds.end());
}

void AbstractImplementation::OnGetOpenId(Action handler) {
  // An empty id counts as unknown here, so the handler waits for the next SetOpenId.
  RunOrKeep(!state_.OpenId.empty(), onGetOpenId_, std::move(handler));
}

void AbstractImplementation::OnGetUnionId(Action handler) {
  RunOrKeep(!state_.UnionId.empty(), onGetUnionId_, std::move(handler));
}

void AbstractImplementation::OnGetKeelId(Action handler) {
  RunOrKeep(!state_.KeelId.empty(), onGetKeelId_, std::move(handler));
}

void AbstractImplementation::OnGetClickId(Action handler) {
  RunOrKeep(!state_.ClickId.empty(), onGetClickId_, std::move(handler));
}

void AbstractImplementation::OnGetAid(Action handler) {
  RunOrKeep(!state_.Aid.empty(), onGetAid_, std::move(handler));
}

void AbstractImplementation::OnGetUserSource(Action handler) {
  RunOrKeep(state_.UserSource != UserSourceEnum::Unknown, onGetUserSource_, std::move(handler));
}

void AbstractImplementation::OnGetOS(Action handler) {
  RunOrKeep(state_.OS != RuntimeOS::Unknown, onGetOS_, std::move(handler));
}

void AbstractImplementation::OnInitialize(Action handler) {
  RunOrKeep(state_.IsInitialized, onInitialize_, std::move(handler));
}

void AbstractImplementation::OnEnterFromShare(const std::function<void(const TextMap&)>& handler) {
  onEnterFromShare_.Add(handler);
  // Does by hand what KeepAndRun does, because this handler takes the share's query.
  if (state_.IsFromShare && handler) handler(state_.FromShareQuery);
}

void AbstractImplementation::OnEnterFromSidebar(const Action& handler) {
  KeepAndRun(state_.IsFromSidebar, onEnterFromSidebar_, handler);
}

void AbstractImplementation::OnEnterFromDesktop(const Action& handler) {
  KeepAndRun(state_.IsFromDesktop, onEnterFromDesktop_, handler);
}

void AbstractImplementation::OnEnterFromFavorite(const Action& handler) {
  KeepAndRun(state_.IsFromFavorite, onEnterFromFavorite_, handler);
}

void AbstractImplementation::OnOfficialAccountJustFollowed(const Action& handler) {
  KeepAndRun(state_.IsOfficialAccountJustFollowed, onOfficialAccountJustFollowed_, handler);
}

void AbstractImplementation::SetUserSource(UserSourceEnum userSource) {
  DevLog::Log("[Orb] SetUserSource: ", userSource);
  state_.UserSource = userSource;
  onGetUserSource_.Run();
}

void AbstractImplementation::SetOpenId(std::string openId) {
  DevLog::Log("[Orb] SetOpenId: ", LastFour(openId));  // the whole id gives access to a player's records
  state_.OpenId = std::move(openId);
  // Uses the stored copy because openId has been moved from. It comes before Run so that whatever
  // the handlers log is already masked.
  MaskFromNowOn(state_.OpenId);
  onGetOpenId_.Run();
}

void AbstractImplementation::SetUnionId(std::string unionId) {
  // Has to come before the log line, which prints the whole id.
  MaskFromNowOn(unionId);
  DevLog::Log("[Orb] SetUnionId: ", unionId);
  state_.UnionId = std::move(unionId);
  onGetUnionId_.Run();
}

void AbstractImplementation::SetSessionKey(std::string sessionKey) {
  DevLog::Log("[Orb] SetSessionKey: ***");
  state_.SessionKey = std::move(sessionKey);
  // As with the open id, the stored copy is registered before any handler can log it.
  HideFromNowOn(state_.SessionKey);
  onGetSessionKey_.Run();
}

void AbstractImplementation::SetKeelId(std::string keelId) {
  DevLog::Log("[Orb] SetKeelId: ", keelId);
  state_.KeelId = std::move(keelId);
  onGetKeelId_.Run();
}

void AbstractImplementation::SetClickId(std::string clickId) {
  DevLog::Log("[Orb] SetClickId: ", clickId);
  state_.ClickId = std::move(clickId);
  onGetClickId_.Run();
}

void AbstractImplementation::SetAid(std::string aid) {
  DevLog::Log("[Orb] SetAid: ", aid);
  state_.Aid = std::move(aid);
  onGetAid_.Run();
}

void AbstractImplementation::SetOS(RuntimeOS os) {
  DevLog::Log("[Orb] SetOS: ", os);
  state_.OS = os;
  onGetOS_.Run();
}

// Migrates first, so that a login saved in the old form is found under the new key. A missing or
// unreadable day becomes today and is written back, so later launches count from it. LoginDays is
// 0 on the first day; three days later the difference is 259200 seconds, and dividing by 86400
// gives 3. If the device's clock is set back before the first day, the result is negative.
void AbstractImplementation::SetupLoginDays() {
  MigrateFirstLogin();
  const engine::Date today = Today();
  state_.FirstLoginDay = ParseDay(Saves::Preferences().Get(kFirstLoginDayKey, "")).value_or(today);
  Saves::Preferences().Set(kFirstLoginDayKey, DayText(state_.FirstLoginDay));
  state_.LoginDays = (engine::SecondsOf(today) - engine::SecondsOf(state_.FirstLoginDay)) / kSecondsPerDay;
  DevLog::Log("[Orb] SetupLoginDays: ", DayText(state_.FirstLoginDay), " ", state_.LoginDays);
}

}  // namespace Cloudmere::Impl
