/*
 * Saves and loads a player's records over HTTP. The public functions start a routine, which first
 * asks WhyUnreachable, then sends the request and finally runs a callback. Loading has an extra
 * stage: a Reader parses the record on the network's thread and returns an action, which
 * LoadRoutine runs once its wait is over.
 */
#include "sdk/web/cloud_storage.h"

#include "sdk/dev_log.h"
#include "sdk/http.h"
#include "sdk/orb.h"
#include "sdk/texts.h"
#include "sdk/web/api_response.h"

namespace Cloudmere::CloudStorage {
namespace {

// Whether this part of a record's URL would make it point to another player's records.
bool EscapesFolder(std::string_view segment) { return segment.empty() || segment == "." || segment == ".."; }

// Returns why the key's record can't be reached, or null if it can.
const char* WhyUnreachable(const std::string& key) {
  if (Services::Current().storageUrl.empty()) return "no address is set";
  if (EscapesFolder(Orb::AppId()) || EscapesFolder(Orb::OpenId())) return "there is no app id or open id";
  return EscapesFolder(key) ? "that is no key" : nullptr;
}

// Encoding turns the key "a/b" into "a%2Fb", so it stays one segment. It leaves dots as they are,
// which is why WhyUnreachable must refuse "." and ".." beforehand.
std::string RecordUrl(const std::string& key) {
  return Concat(Services::Current().storageUrl, "/newstorage/", PercentEncoded(Orb::AppId()), "/",
                PercentEncoded(Orb::OpenId()), "/", PercentEncoded(key));
}

void Fail(std::string_view operation, std::string_view why, const Action& onFail) {
  DevLog::Error("[CloudStorage] ", operation, " failed: ", why);
  if (onFail) onFail();
}

// Takes its parameters by value, because the routine outlives the call that started it and needs
// them after the wait.
Routine SaveRoutine(std::string key, std::string data, Action onSuccess, Action onFail) {
  if (const char* why = WhyUnreachable(key)) co_return Fail("Save", why, onFail);
  const std::string url = RecordUrl(key);
  DevLog::Log("[CloudStorage] Save\nURL: ", url, "\nPayload: ", data);
  const HttpResponse<ApiResponse> response =
      co_await Http::PostAsync<ApiResponse>(url, Http::HeadersJson(), data, /*gzip=*/true);

  // The service's own error is checked first, so that its code and message are reported even if
  // the response also counts as failed.
  const std::optional<ApiResponse>& reply = response.data;
  if (reply && reply->errCode != 0)
    co_return Fail("Save", Concat(reply->errCode, "-", reply->errMsg.value_or("")), onFail);
  if (response.Failure() || !reply)
    co_return Fail("Save", response.Failure().value_or("the reply is empty"), onFail);
  DevLog::Log("[CloudStorage] Save succeeded.");
  if (onSuccess) onSuccess();
}

}  // namespace

void CloudStorage::Save(std::string key, std::string data, Action onSuccess, Action onFail) {
  RoutineRunner::StartRoutine(SaveRoutine(key, data, onSuccess, onFail));
}

void CloudStorage::LoadString(std::string key, std::function<void(const std::string&)> onSuccess,
                              Action onFail) {
  LoadWith(
      key,
      [onSuccess](const std::string& text) -> Action {
        // Copies the text, because the action runs after the reader's argument is gone.
        return [onSuccess, text] {
          if (onSuccess) onSuccess(text);
        };
      },
      onFail);
}

void CloudStorage::LoadWith(std::string key, Reader read, Action onFail) {
  RoutineRunner::StartRoutine(LoadRoutine(key, read, onFail));
}

Routine CloudStorage::LoadRoutine(std::string key, Reader read, Action onFail) {
  DevLog::Log("[CloudStorage] Load: ", Orb::AppId(), " ", Orb::OpenId());
  if (const char* why = WhyUnreachable(key)) co_return Fail("Load", why, onFail);
  // Shared, because readReply holds copies of what it captures: through the pointer, both it and
  // the routine see the same action. It stays empty unless a record has been read.
  const auto handOver = std::make_shared<Action>();
  // Runs on the network's thread, so that it delays no frame.
  const auto readReply = [=](engine::WebReply& reply) {
    if (!reply.IsSuccess()) return;
    try {
      // Invalid JSON, an error code and missing data all end in the catch below, which leaves
      // handOver empty and the reason in reply.error.
      const auto response = JsonExtension::Deserialize<LoadResponse<std::string>>(reply.body);
      if (response.errCode != 0 || !response.data)
        throw std::runtime_error(response.errMsg.value_or("the reply has no data"));
      *handOver = read(*response.data);
    } catch (const std::exception& failure) {
      reply.error = WithoutQuote(failure);
    }
  };
  const engine::WebReply reply = co_await engine::Web::Send({.url = RecordUrl(key), .digest = readReply});
  // Tests the action and not the HTTP status, since a successful reply may still hold a record
  // that can't be read.
  if (!*handOver) co_return Fail("Load", reply.error, onFail);
  DevLog::Log("[CloudStorage] Load succeeded.");
  (*handOver)();
}

}  // namespace Cloudmere::CloudStorage
