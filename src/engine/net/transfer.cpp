/*
 * Carries one web request through libcurl, from its options to the finished reply. Begin prepares
 * the body and headers and hands the request to the shared multi handle; while that runs, libcurl
 * calls TakeHeader and TakeBody, which fill `reply`. End turns the outcome into a status or an
 * error and releases the handle. libcurl holds pointers into the object, so it must stay at its
 * address until then.
 */
#include "engine/net/transfer.h"

#include <cctype>

#include "engine/debug/log.h"
#include "engine/net/gzip.h"

namespace engine {
namespace {

constexpr long kMaxRedirects = 5;
constexpr size_t kMaxHeaders = 100;

std::string Trimmed(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\r\n";
  // For text of blanks only, this removes everything, and the search below gives npos, which plus
  // 1 is 0: the result is empty.
  text.remove_prefix(std::min(text.find_first_not_of(kBlanks), text.size()));
  return std::string(text.substr(0, text.find_last_not_of(kBlanks) + 1));
}

// At least 1, because libcurl doesn't take a timeout of 0 literally but as its default.
long Milliseconds(float seconds) { return std::max(1, ToInt(seconds * 1000)); }

}  // namespace

Transfer::Transfer(int number, WebRequest request, WebSettings settings)
    : id(number), request_(std::move(request)), settings_(std::move(settings)) {}

Transfer::~Transfer() { Release(); }

bool Transfer::Begin(CURLM* transfers) {
  // Comes first, because it may add a header and replaces the body that SetOptions points to.
  PackBody();
  if (!ListHeaders()) {
    reply.error = "a header holds a line break";
    return false;
  }
  transfers_ = transfers;
  handle_ = curl_easy_init();
  SetOptions();
  if (curl_multi_add_handle(transfers, handle_) == CURLM_OK) return true;
  reply.error = "the request cannot be started";
  return false;
}

void Transfer::PackBody() {
  if (request_.body.size() < request_.gzipFrom) return;
  request_.body = Gzip(request_.body);
  request_.headers["Content-Encoding"] = "gzip";
}

bool Transfer::ListHeaders() {
  for (const auto& [name, value] : request_.headers) {
    const std::string line = Concat(name, ": ", value);
    // A line break would end the header early and make the rest a line of its own.
    if (line.find_first_of("\r\n") != line.npos) return false;
    headers_ = curl_slist_append(headers_, line.c_str());
  }
  // A header without a value stops the library from adding its own to a request with a body.
  headers_ = curl_slist_append(headers_, "Expect:");
  if (!request_.headers.Contains("Content-Type")) headers_ = curl_slist_append(headers_, "Content-Type:");
  return true;
}

void Transfer::SetOptions() {
  // curl_easy_setopt is variadic and converts nothing, so each value must already have the type
  // its option expects, such as long for numbers and flags.
  const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(handle_, option, value); };
  set(CURLOPT_URL, request_.url.Text().c_str());
  set(CURLOPT_HTTPHEADER, headers_);
  if (request_.method != "GET") set(CURLOPT_CUSTOMREQUEST, request_.method.c_str());
  // libcurl doesn't copy the body, so `request_` must keep it unchanged until the transfer ends.
  // The size is given because a packed body may contain zero bytes. These options alone would send
  // a POST; the method name set above turns it into a PUT.
  if (request_.method == "POST" || request_.method == "PUT") {
    set(CURLOPT_POSTFIELDS, request_.body.data());
    set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request_.body.size()));
    set(CURLOPT_POSTREDIR, static_cast<long>(CURL_REDIR_POST_301 | CURL_REDIR_POST_302));
  }

  set(CURLOPT_FOLLOWLOCATION, 1L);
  set(CURLOPT_MAXREDIRS, kMaxRedirects);
  set(CURLOPT_PROTOCOLS_STR, request_.url.IsSecure() ? "https" : "http,https");
  // The certificates given here replace the default file and folder, which are cleared.
  if (std::string& trusted = settings_.trustedCertificates; !trusted.empty()) {
    curl_blob certificates{trusted.data(), trusted.size(), CURL_BLOB_COPY};
    set(CURLOPT_CAINFO_BLOB, &certificates);
    set(CURLOPT_CAINFO, static_cast<const char*>(nullptr));
    set(CURLOPT_CAPATH, static_cast<const char*>(nullptr));
  }

  set(CURLOPT_CONNECTTIMEOUT_MS, Milliseconds(settings_.connectSeconds));
  set(CURLOPT_TIMEOUT_MS, Milliseconds(settings_.totalSeconds));
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_QUICK_EXIT, 1L);  // don't wait for a silent name server when the game ends

  set(CURLOPT_ERRORBUFFER, failure_);
  set(CURLOPT_WRITEFUNCTION, &TakeBody);
  set(CURLOPT_WRITEDATA, this);
  set(CURLOPT_HEADERFUNCTION, &TakeHeader);
  set(CURLOPT_HEADERDATA, this);
}

size_t Transfer::TakeBody(char* bytes, size_t, size_t count, void* self) {
  Transfer& transfer = *static_cast<Transfer*>(self);
  // With a limit of 10 bytes and 8 received, 3 more make 11. Returning 0 instead of `count` then
  // makes libcurl abort the transfer, and End reports the length rather than a write error.
  transfer.isTooLong_ = transfer.reply.body.size() + count > transfer.request_.maxReplyBytes;
  if (transfer.isTooLong_) return 0;
  transfer.reply.body.append(bytes, count);
  return count;
}

size_t Transfer::TakeHeader(char* bytes, size_t, size_t count, void* self) {
  Transfer& transfer = *static_cast<Transfer*>(self);
  const std::string_view line(bytes, count);
  const size_t colon = line.find(':');
  if (line.starts_with("HTTP/")) {  // a new reply begins, as after each redirect
    transfer.statusLine_ = Trimmed(line);
    transfer.reply.headers.clear();
    // A 303 redirect must be followed with GET, but the library would repeat a method that was set by name.
    if (transfer.statusLine_.find(" 303") != transfer.statusLine_.npos)
      curl_easy_setopt(transfer.handle_, CURLOPT_CUSTOMREQUEST, static_cast<char*>(nullptr));
  } else if (colon != line.npos && transfer.reply.headers.size() < kMaxHeaders) {
    // Lower case makes names comparable however the server writes them. Only the first colon
    // separates, so "Date: 10:30" gives "date" and "10:30"; a repeated name keeps its last value.
    std::string name(line.substr(0, colon));
    for (char& letter : name) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    transfer.reply.headers[name] = Trimmed(line.substr(colon + 1));
  }
  return count;
}

void Transfer::End(CURLcode result) {
  long status = 0;
  // Must be read before Release, which frees the handle.
  curl_easy_getinfo(handle_, CURLINFO_RESPONSE_CODE, &status);
  Release();
  if (isTooLong_) {
    reply = {.status = status,
             .isTooLong = true,
             .error = Concat("the reply is longer than ", request_.maxReplyBytes, " bytes")};
  } else if (result != CURLE_OK || status == 0) {
    reply = {.error = *failure_ ? failure_ : curl_easy_strerror(result)};
  } else {
    reply.status = status;
    if (!reply.IsSuccess()) reply.error = statusLine_;
    // Runs on the thread that calls End, for replies with an error status too, but not for failed
    // or overlong transfers.
    if (request_.digest) request_.digest(reply);
  }
}

bool Transfer::IsInQuitGrace(float secondsSinceTheEnd) const {
  long sentBytes = 0;
  curl_easy_getinfo(handle_, CURLINFO_REQUEST_SIZE, &sentBytes);
  // Grace is only for a request of which nothing has been sent yet.
  return request_.hasQuitGrace && sentBytes == 0 && secondsSinceTheEnd < settings_.quitGraceSeconds;
}

void Transfer::Release() {
  // The handle leaves the multi handle before it is freed, and the header list goes last because
  // the handle refers to it. The null pointers left behind make a second call harmless, as when
  // the destructor follows End.
  if (handle_) curl_multi_remove_handle(transfers_, handle_);
  curl_easy_cleanup(std::exchange(handle_, nullptr));
  curl_slist_free_all(std::exchange(headers_, nullptr));
}

}  // namespace engine
