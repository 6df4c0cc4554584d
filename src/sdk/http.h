#pragma once

#include <functional>
#include <optional>
#include <string>

#include "framework/engine_names.h"
#include "sdk/dev_log.h"
#include "sdk/extensions.h"

namespace Cloudmere {

template <class T>
struct HttpResponse {
  int64_t statusCode = 0;  // 0 when no reply came; an error status is no `error`
  std::string statusMsg;
  std::optional<std::string> error;
  std::optional<T> data;
};

// The SDK's HTTP client. A request never throws: it always ends with one response.
class Http {
 public:
  using Headers = OrderedMap<std::string, std::string>;

  struct Request {
    std::string method;
    std::string url;
    Headers headers;
    std::string body;
    bool gzip = true;
  };
  using Completion = std::function<void(HttpResponse<std::string>)>;
  using Transport = std::function<void(const Request&, Completion)>;

  static Headers HeadersJson() { return {{"Content-Type", "application/json"}}; }

  // T is std::string for the reply's text, or a record that is filled from its JSON.
  template <class T>
  static Task<HttpResponse<T>> GetAsync(std::string url, Headers headers, bool gzip) {
    return RequestAsync<T>({"GET", std::move(url), std::move(headers), "", gzip});
  }
  template <class T>
  static Task<HttpResponse<T>> PostAsync(std::string url, Headers headers, std::string body, bool gzip) {
    return RequestAsync<T>({"POST", std::move(url), std::move(headers), std::move(body), gzip});
  }

  // What carries requests in this run. Without one, each ends with a network error.
  static void SetTransport(Transport transport) { transport_ = std::move(transport); }

 private:
  template <class T>
  static Task<HttpResponse<T>> RequestAsync(const Request& request) {
    if (!*transport_) return Task<HttpResponse<T>>::Done({.error = "Network error: no web-request service"});
    Task<HttpResponse<T>> task;
    (*transport_)(request,
                  [task](HttpResponse<std::string> reply) { task.Complete(Decode<T>(std::move(reply))); });
    return task;
  }

  template <class T>
  static HttpResponse<T> Decode(HttpResponse<std::string> reply) {
    if constexpr (std::same_as<T, std::string>) {
      return reply;
    } else {
      HttpResponse<T> response{reply.statusCode, reply.statusMsg, reply.error, std::nullopt};
      try {
        if (reply.data) response.data = JsonExtension::Deserialize<T>(*reply.data);
      } catch (const std::exception& failure) {
        DevLog::Error(failure.what());
        response.error = "Bad response from server: " + *reply.data;
      }
      return response;
    }
  }

  static inline PerRun<Transport> transport_;
};

}  // namespace Cloudmere
