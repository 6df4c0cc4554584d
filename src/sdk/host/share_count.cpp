/*
 * Tells the storage service when a player has entered through someone else's share, and fetches
 * the counts for the player's own shares. ReportShareEntry parses the query and posts the sharer's
 * id; FetchShareCount writes two totals into the HostState and answers through callbacks. Without
 * a storage address neither sends a request, and both end in their failure branch.
 */
#include "sdk/host/share_count.h"

#include "engine/assets/describe.h"
#include "sdk/dev_log.h"
#include "sdk/http.h"
#include "sdk/services.h"
#include "sdk/texts.h"
#include "sdk/web/api_response.h"
#include "sdk/web/masking.h"

namespace Cloudmere::Impl {
namespace {

struct ShareQuery {
  std::string from;  // the open id of the player who shared

  static void Describe(Type<ShareQuery>& type) { type.Fields<&ShareQuery::from>(); }
};

// The body of the report: `openId` is the player who has just entered, `from` the one who shared.
struct ShareCountPayload {
  std::string appId;
  std::string openId;
  std::string from;

  static void Describe(Type<ShareCountPayload>& type) {
    type.Fields<&ShareCountPayload::appId, &ShareCountPayload::openId, &ShareCountPayload::from>();
  }
};

struct ShareCountResponse {
  int daily = 0;
  int lifeTime = 0;

  static void Describe(Type<ShareCountResponse>& type) {
    type.Fields<&ShareCountResponse::daily, &ShareCountResponse::lifeTime>();
  }
};

using CountApiResponse = LoadResponse<ShareCountResponse>;

// Callers check this before they use ServiceUrl, which would otherwise return the bare path
// "/share-count".
bool IsServiceOn() { return !Services::Current().storageUrl.empty(); }
std::string ServiceUrl() { return Services::Current().storageUrl + "/share-count"; }

// Turns a parsing exception into an empty result, so malformed text ends the report with a log
// line and not with an exception in the routine.
std::optional<ShareQuery> ReadQuery(std::string_view text) {
  try {
    return JsonExtension::Deserialize<ShareQuery>(text);
  } catch (const std::exception&) {
    return std::nullopt;
  }
}

}  // namespace

// The query is taken by value because the coroutine keeps its own copy, which outlasts the
// caller's string.
Routine ReportShareEntry(const HostState* host, std::string shareQuery) {
  DevLog::Log("[Orb] Reporting enter from share though api.");
  const std::optional<ShareQuery> query = ReadQuery(shareQuery);
  if (!query) {
    DevLog::Log("[Orb] Bad share query: ", shareQuery);
    co_return;
  }
  // A player's own shares are not reported. OpenId must be filled in before this test, or they
  // would not be recognised.
  if (query->from == host->OpenId) {
    DevLog::Log("[Orb] ReportEnterFromShare: this share is created by current user, doing nothing.");
    co_return;
  }

  // Refers into `query`, which lives in the coroutine's frame and so stays valid across the wait
  // below.
  const std::string& from = query->from;
  MaskFromNowOn(from);
  // Starts out as a failure. If the service is off, the checks below then log this text; an empty
  // response would be logged as a bad share query.
  HttpResponse<ApiResponse> response{.error = "no address is set"};
  if (IsServiceOn()) {
    const std::string body = JsonExtension::Serialize(ShareCountPayload{host->AppId, host->OpenId, from});
    response = co_await Http::PostAsync<ApiResponse>(ServiceUrl(), Http::HeadersJson(), body, /*gzip=*/true);
  }
  if (const std::optional<std::string> failure = response.Failure()) {
    DevLog::Warn("[Orb] Failed to report share enter: ", from, ", ", *failure);
  } else if (!response.data) {
    DevLog::Log("[Orb] Bad share query: ", JsonExtension::Serialize(ShareQuery{from}));
  } else if (response.data->errCode != 0) {
    DevLog::Warn("[Orb] Failed to report share enter: ", from, ", ",
                 JsonExtension::Serialize(*response.data));
  } else {
    DevLog::Log("[Orb] Share enter reported: ", from);
  }
}

Routine FetchShareCount(HostState* host, Action onSuccess, Action onFail) {
  // Stays empty if the service is off. Failure() then reports nothing, and it is the test for a
  // missing reply that leads to `onFail`.
  HttpResponse<CountApiResponse> response;
  if (IsServiceOn()) {
    // The ids are encoded so that a character such as "&" in them can't start another parameter.
    const std::string url = Concat(ServiceUrl(), "?appId=", PercentEncoded(host->AppId),
                                   "&openId=", PercentEncoded(host->OpenId));
    response = co_await Http::GetAsync<CountApiResponse>(url, {}, /*gzip=*/true);
  }
  const std::optional<CountApiResponse>& reply = response.data;
  const std::string replyText = reply ? JsonExtension::Serialize(*reply) : "";
  if (response.Failure() || !reply || reply->errCode != 0 || !reply->data) {
    DevLog::Warn("[Orb] Failed to get share count: ", replyText);
    if (onFail) onFail();
    co_return;
  }
  DevLog::Log("[Orb] Got share count: ", replyText);
  // Written only after all checks have passed, so a failed fetch keeps the earlier counts. Both
  // are set before `onSuccess`, whose handler can read them.
  host->DailyShareCount = reply->data->daily;
  host->LifeTimeShareCount = reply->data->lifeTime;
  if (onSuccess) onSuccess();
}

}  // namespace Cloudmere::Impl
