/*
 * Starts the SDK and passes calls on to the host. Init stores a user id, waits for the host's
 * start and then runs the handlers that OnInitialize has queued; once initialized, a new handler
 * runs at once. The host, the user id and the queue share one per-run state.
 */
#include "sdk/orb.h"

#include "engine/storage/saves.h"
#include "sdk/analytics.h"
#include "sdk/debugging_features.h"
#include "sdk/host/debugging_implementation.h"
#include "sdk/routine_runner.h"
#include "sdk/texts.h"

namespace Cloudmere {
namespace {

constexpr std::string_view kUserIdKey = "Orb.UserId";

struct OrbState {
  Impl::Debugging::Implementation impl;
  std::string userId;
  HandlerList<> onInitialize;
  // Covers the time in which Init waits for the host, so a second Init can't start it again.
  bool initializationInProgress = false;
};

PerRun<OrbState> state;

// Removes and returns the first part of a dotted version; 0 if no part is left.
std::optional<int> TakePart(std::optional<std::string_view>& version) {
  // Missing parts count as 0, so "1.2" equals "1.2.0".
  if (!version) return 0;
  const size_t dot = version->find('.');
  const std::optional<int> part = ParseNumber<int>(version->substr(0, dot));
  version = dot == std::string_view::npos ? std::nullopt : std::optional(version->substr(dot + 1));
  return part;
}

}  // namespace

Routine Orb::Init() {
  // A second call ends at once; it does not wait for the first to finish.
  if (IsInitialized() || state->initializationInProgress) co_return;
  DebuggingFeatures::Run();
  state->initializationInProgress = true;

  engine::SaveDocument& preferences = engine::Saves::Preferences();
  // Done before the wait, so UserId() already has its value while the host starts.
  preferences.SetIfMissing(kUserIdKey, engine::NewGuid());
  state->userId = preferences.Get(kUserIdKey, "");

  co_await Current().Init();
  DebuggingFeatures::CreateDebuggingUI();
  // Empties the queue before running it, so no handler stays behind for another run.
  std::exchange(state->onInitialize, {}).Run();
  state->initializationInProgress = false;
}

Task<> Orb::InitAsync() { return RoutineRunner::StartAsync(Init()); }
Task<> Orb::Login(bool forceLogin) { return RoutineRunner::StartAsync(Current().Login(forceLogin)); }

void Orb::OnInitialize(Action handler) {
  if (!IsInitialized()) {
    state->onInitialize.Add(std::move(handler));
  } else if (handler) {
    handler();
  }
}

const std::string& Orb::UserId() { return state->userId; }

// Compares numbers, not text: "1.10" against "1.9" gives 1, because 10 is more than 9. A part that
// is no number is skipped on both sides, so "1.x.3" against "1.5.2" is decided by 3 and 2 and
// gives 1.
int Orb::CompareVersion(std::string_view a, std::string_view b) {
  std::optional<std::string_view> restOfA = a, restOfB = b;
  while (restOfA || restOfB) {
    const std::optional<int> partOfA = TakePart(restOfA), partOfB = TakePart(restOfB);
    if (partOfA && partOfB && partOfA != partOfB) return partOfA > partOfB ? 1 : -1;
  }
  return 0;
}

void Orb::Share(std::string_view templateId, std::string_view title, std::string_view desc,
                std::string_view imageUrl, std::string_view query, const std::string& label,
                const Action& onSuccess, const Action& onFail) {
  Analytics::LogShareRequest(label);
  // Captures copies, since the host may call this after Share has returned and the caller's
  // references are gone.
  const auto onShared = [label, onSuccess] {
    Analytics::LogShareComplete(label);
    if (onSuccess) onSuccess();
  };
  Current().Share(templateId, title, desc, imageUrl, query, onShared, onFail);
}

Impl::AbstractImplementation& Orb::Current() { return state->impl; }

}  // namespace Cloudmere
