/*
 * Sends game events to the log store as web requests whose URL holds the parameters of the
 * session, then the event's time, name and data. LogEvent puts an event in a queue, which hands it
 * to Send and learns from the Delivery whether it failed; LogEventImmediately goes round the
 * queue. Init fills the parameters and the host's reports add to them, after which the shared base
 * URL is rebuilt and its listeners are told. The base URL is empty before Init, so sending has to
 * start after it.
 */
#include "sdk/analytics.h"

#include "engine/assets/describe.h"
#include "engine/storage/saves.h"
#include "sdk/dev_log.h"
#include "sdk/http.h"
#include "sdk/orb.h"
#include "sdk/remote_config.h"
#include "sdk/web/remote_message_queue.h"

namespace Cloudmere {
namespace {

// Both keys are in the saved preferences. Renaming the first would give existing players a new id,
// and renaming the second would log their activation again.
constexpr std::string_view kPlayerIdKey = "Analytics.PlayerId";
constexpr std::string_view kActivationLoggedKey = "Analytics.ActivationLogged";
constexpr int kFirstServerError = 500;

struct AnalyticEvent {
  std::string name;
  std::string data;
  int64_t createdAt = 0;

  static void Describe(Type<AnalyticEvent>& type) {
    type.Fields<&AnalyticEvent::name, &AnalyticEvent::data, &AnalyticEvent::createdAt>();
  }
};

using Queue = RemoteMessageQueue<AnalyticEvent>;

Queue::Delivery Send(const AnalyticEvent& event);

struct AnalyticsState {
  AnalyticsState() {
    if (!logStoreUrl.empty()) MessageQueue.emplace("[Analytics]", Send, /*level=*/0, /*persists=*/true);
  }

  const std::string logStoreUrl = RemoteConfig::Instance()->LogStoreUrl();
  std::optional<Queue> MessageQueue;  // empty without a log store
  OrderedMap<std::string, std::string> baseParams;
  std::string BaseUrl;
  HandlerList<> onBaseUrlChange;
  bool isInitialized = false;
  bool isAnswering = false;  // whether the log store replied to the last event
  bool enableDebugging = false;
};

PerRun<AnalyticsState> state;

class PlayDurationReporter : public Component {
  static constexpr int ReportInterval = 60;

  // Many frames fall in the same second, so lastReportTime lets one of them report: at 60, 60 % 60
  // is 0 and 60 is logged, then further frames of that second return. It starts at 0, so second 0
  // logs nothing.
  void OnFrame() override {
    const int seconds = ToInt(Time::Real());
    if (seconds % ReportInterval != 0 || seconds == lastReportTime) return;
    lastReportTime = seconds;
    Analytics::LogPlayTime(seconds);
  }

  int lastReportTime = 0;
};

// Its object is kept across scenes, so a change of scene doesn't end the session.
class SessionDurationReporter : public Component {
  void OnDestroy() override { Analytics::LogSessionDuration(); }
};

template <class Reporter>
void CreateReporter(const char* name) {
  SceneObject* object = SceneObject::Create(name);
  object->KeepAcrossScenes();
  object->Add<Reporter>();
}

// Only encodes characters that have a meaning in a query. The URL later encodes all others that need it, but
// not ":" and ",".
std::string QueryValue(std::string_view value) {
  // "a&b" becomes "a%26b" and stays one value. "%" is encoded as well, so that "%26" in the
  // original text isn't read as "&".
  return engine::PercentEncoded(value, [](unsigned char byte) {
    return std::string_view("&#%+=").find(byte) != std::string_view::npos;
  });
}

void RebuildBaseUrl() {
  std::string& url = state->BaseUrl;
  url.assign(state->logStoreUrl).append("?version=1.4.0&APIVersion=0.6.0");
  for (const auto& [key, value] : state->baseParams) url += Concat("&", key, "=", QueryValue(value));
  state->onBaseUrlChange.Run();
}

void SetBaseParam(const char* key, std::string value) {
  state->baseParams[key] = std::move(value);
  RebuildBaseUrl();
}

const char* NameOf(RuntimeOS os) {
  switch (os) {
    case RuntimeOS::Android:
      return "android";
    case RuntimeOS::Ios:
      return "ios";
    case RuntimeOS::Windows:
      return "windows";
    case RuntimeOS::Mac:
      return "mac";
    default:
      return "unknown";
  }
}

void FollowTheHost() {
  Orb::OnGetOpenId([] { SetBaseParam("openId", Orb::OpenId()); });
  Orb::OnGetKeelId([] {
    // Set directly, so that the two parameters with the same id need one rebuild, not two.
    state->baseParams["channel"] = Orb::KeelId();
    SetBaseParam("keelId", Orb::KeelId());
  });
  Orb::OnGetClickId([] { SetBaseParam("clickId", Orb::ClickId()); });
  Orb::OnGetOS([] { SetBaseParam("os", NameOf(Orb::OS())); });
  Orb::OnGetUserSource([] {
    if (Orb::UserSource() == UserSourceEnum::Unknown) return;
    SetBaseParam("engine", Orb::UserSource() == UserSourceEnum::Advertisement ? "zt" : "na");
  });
}

// Runs at sending, not at logging: a queued event gets the parameters known by then, but keeps the
// createdAt it was logged with.
std::string UrlOf(const AnalyticEvent& event) {
  return Concat(state->BaseUrl, "&createdAt=", event.createdAt, "&event=", QueryValue(event.name),
                "&data=", QueryValue(event.data));
}

// Ignores the reply's body. An event is sent again after a network or server error, but not if the server
// refuses it.
Queue::Delivery Send(const AnalyticEvent& event) {
  // The queue gets this at once, and the reply completes it. Status 0 or 503 completes it with an
  // error; 404 is below 500, so it completes without one, just like 200.
  const Queue::Delivery delivery;
  Http::Send({.url = UrlOf(event)}, /*gzip=*/true, [delivery](const engine::WebReply& reply) {
    state->isAnswering = reply.status != 0;
    const bool hasFailed = reply.status == 0 || reply.status >= kFirstServerError;
    delivery.Complete(hasFailed ? std::optional(reply.error) : std::nullopt);
  });
  return delivery;
}

void Enqueue(std::string_view eventName, std::string data, int level) {
  if (state->MessageQueue)
    state->MessageQueue->Enqueue({std::string(eventName), std::move(data), Orb::GetTimestamp()}, level);
}

// A comma goes before each pair but the first, when json is still just "{". The pairs a = 1 and b
// = "x" give {"a":1,"b":"x"}, and an empty list gives {}.
std::string JsonOf(const std::vector<Analytics::Parameter>& data) {
  std::string json = "{";
  for (const auto& [key, value] : data) {
    if (json.size() > 1) json += ',';
    json += engine::ToJsonText(key) + ':';
    json += std::visit([](const auto& held) { return engine::ToJsonText(held); }, value);
  }
  return json + '}';
}

}  // namespace

// Works once per run; later calls return at the first line. The player id is kept between runs,
// while the session id is new each time.
void Analytics::Init() {
  if (std::exchange(state->isInitialized, true)) return;
  SetLogLevel(RemoteConfig::Instance()->logLevel);
  engine::SaveDocument& preferences = engine::Saves::Preferences();
  if (preferences.Get(kPlayerIdKey, "").empty()) preferences.Set(kPlayerIdKey, engine::NewGuid());
  state->baseParams = {{"sdkVer", std::string(Orb::Version)},
                       {"appid", Orb::AppId()},
                       {"cversion", Orb::AppVersion()},
                       {"appVersion", Orb::AppVersion()},
                       {"playerId", preferences.Get(kPlayerIdKey, "")},
                       {"sessionId", engine::NewGuid()},
                       {"loginDays", Concat(Orb::LoginDays())}};
  for (const char* id : {"playerId", "sessionId"}) MaskFromNowOn(state->baseParams[id]);
  FollowTheHost();
  // Assigning baseParams doesn't change the URL, so it has to be built here, before the queue
  // starts to send.
  RebuildBaseUrl();
  if (state->MessageQueue) state->MessageQueue->StartSending();
  CreateReporter<SessionDurationReporter>("SessionDurationReporter");
  CreateReporter<PlayDurationReporter>("PlayDurationReporter");

  LogFirstSceneStart();
  // The saved mark limits this event to the first start, while the one after it is logged at every
  // start.
  if (preferences.Get(kActivationLoggedKey, 0) != 1) {
    preferences.Set(kActivationLoggedKey, 1);
    LogEvent("激活", VeryHighLevel);
  }
  LogEvent("活跃", VeryHighLevel);
}

void Analytics::EnableDebugging() {
  state->enableDebugging = true;
  if (state->MessageQueue) state->MessageQueue->EnableDebugging();
}

void Analytics::DisableDebugging() {
  state->enableDebugging = false;
  if (state->MessageQueue) state->MessageQueue->DisableDebugging();
}

void Analytics::SetLogLevel(int level) {
  if (state->MessageQueue) state->MessageQueue->minLevel = level;
}

const std::string& Analytics::BaseUrl() { return state->BaseUrl; }
HandlerList<>& Analytics::onBaseUrlChange() { return state->onBaseUrlChange; }

void Analytics::LogEvent(std::string_view eventName, int level) {
  if (state->enableDebugging) DevLog::Log("[Analytics] LogEvent ", eventName);
  Enqueue(eventName, "", level);
}

// The text is sent as a parameter named "label", so "a" becomes {"label":"a"}.
void Analytics::LogEvent(std::string_view eventName, std::string_view text, int level) {
  if (state->enableDebugging) DevLog::Log("[Analytics] LogEvent ", eventName, " ", text);
  LogEvent(eventName, {{"label", std::string(text)}}, level);
}

void Analytics::LogEvent(std::string_view eventName, std::initializer_list<Parameter> data, int level) {
  LogEvent(eventName, std::vector(data), level);
}

void Analytics::LogEvent(std::string_view eventName, const std::vector<Parameter>& data, int level) {
  std::string json = JsonOf(data);
  if (state->enableDebugging) DevLog::Log("[Analytics] LogEvent ", eventName, " ", json);
  Enqueue(eventName, std::move(json), level);
}

// Sends without a routine, because routines no longer run when the game logs its last event. If the log store
// replied to the previous event, the game waits for this one before it quits.
void Analytics::LogEventImmediately(std::string_view eventName, std::string_view data) {
  // Needs Init for the base URL. Outside the queue, the event has no level to pass and isn't sent
  // again after a failure, and data goes out as given, not turned into JSON.
  if (!state->MessageQueue || !state->isInitialized) return;
  const std::string url = UrlOf({std::string(eventName), std::string(data), Orb::GetTimestamp()});
  Http::Send({.url = url, .hasQuitGrace = state->isAnswering}, /*gzip=*/true,
             [](const engine::WebReply& reply) {
               if (!reply.IsSuccess()) DevLog::Error("[Analytics] Failed to send: ", reply.error);
             });
}

}  // namespace Cloudmere
