#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/net/web.h"
#include "framework/engine_names.h"
#include "sdk/extensions.h"
#include "sdk/routine_runner.h"

namespace engine {
class AudioClip;
class Texture;
}  // namespace engine

namespace Cloudmere {

template <class T>
struct HttpResponse {
  // The error, or else the line of a status outside 200 to 299; none when all went well.
  std::optional<std::string> Failure() const { return error || statusMsg.empty() ? error : statusMsg; }

  int64_t statusCode = 0;  // 0 when no reply came; an error status is no `error`
  std::string statusMsg;
  std::optional<std::string> error;
  std::optional<T> data;
};

enum class AudioType { MPEG, OGGVORBIS };
DESCRIBED_ENUM(AudioType, MPEG, OGGVORBIS)

// The SDK's HTTP client. A malformed address throws at the call; after that a request always ends with one
// response. T is std::string for the reply's text, or a record that is filled from its JSON.
// The routines are the caller's to run; the tasks run by themselves, also across scene loads.
class Http {
 public:
  using Url = engine::Url;
  using Headers = engine::WebHeaders;
  template <class T>
  using OnComplete = std::function<void(HttpResponse<T>)>;
  using Texture = std::shared_ptr<engine::Texture>;
  using AudioClip = std::shared_ptr<engine::AudioClip>;

  static constexpr size_t MinContentLengthForGzip = 1000;

  static Headers HeadersJson() { return {{"Content-Type", "application/json"}}; }

  static void EnableLogging();
  static void DisableLogging();

  template <class T>
  static Routine Get(Url url, Headers headers, OnComplete<T> onComplete, bool gzip) {
    return RequestRoutine<T>({"GET", url, headers}, onComplete, gzip);
  }
  template <class T>
  static Routine Post(Url url, Headers headers, std::string body, OnComplete<T> onComplete, bool gzip) {
    return RequestRoutine<T>({"POST", url, headers, body}, onComplete, gzip);
  }
  template <class T>
  static Routine Put(Url url, Headers headers, std::string body, OnComplete<T> onComplete, bool gzip) {
    return RequestRoutine<T>({"PUT", url, headers, body}, onComplete, gzip);
  }
  template <class T>
  static Routine Delete(Url url, Headers headers, OnComplete<T> onComplete, bool gzip) {
    return RequestRoutine<T>({"DELETE", url, headers}, onComplete, gzip);
  }
  static Routine GetTexture2D(Url url, Headers headers, OnComplete<Texture> onComplete);
  static Routine GetAudioClip(Url url, AudioType audioType, Headers headers,
                              OnComplete<AudioClip> onComplete);

  template <class T>
  static Task<HttpResponse<T>> GetAsync(Url url, Headers headers, bool gzip) {
    return RequestAsync<T>({"GET", url, headers}, gzip);
  }
  template <class T>
  static Task<HttpResponse<T>> PostAsync(Url url, Headers headers, std::string body, bool gzip) {
    return RequestAsync<T>({"POST", url, headers, body}, gzip);
  }
  template <class T>
  static Task<HttpResponse<T>> PutAsync(Url url, Headers headers, std::string body, bool gzip) {
    return RequestAsync<T>({"PUT", url, headers, body}, gzip);
  }
  template <class T>
  static Task<HttpResponse<T>> DeleteAsync(Url url, Headers headers, bool gzip) {
    return RequestAsync<T>({"DELETE", url, headers}, gzip);
  }
  static Task<HttpResponse<Texture>> GetTexture2DAsync(Url url, Headers headers);
  static Task<HttpResponse<AudioClip>> GetAudioClipAsync(Url url, AudioType audioType, Headers headers);

 private:
  static Task<engine::WebReply> Send(engine::WebRequest request, bool gzip);
  static HttpResponse<std::string> TextOf(const engine::WebReply& reply);
  static std::string Refuse(std::string_view text, const std::exception& failure);

  template <class T>
  static HttpResponse<T> Decode(const engine::WebReply& reply) {
    const HttpResponse<std::string> text = TextOf(reply);
    if constexpr (std::same_as<T, std::string>) {
      return text;
    } else {
      HttpResponse<T> response{text.statusCode, text.statusMsg, text.error, std::nullopt};
      if (response.error || reply.body.empty()) return response;
      try {
        response.data = JsonExtension::Deserialize<T>(text.data.value_or(""));
      } catch (const std::exception& failure) {
        response.error = Refuse(text.data.value_or(""), failure);
      }
      return response;
    }
  }

  template <class T>
  static Routine RequestRoutine(engine::WebRequest request, OnComplete<T> onComplete, bool gzip) {
    HttpResponse<T> response = Decode<T>(co_await Send(std::move(request), gzip));
    if (onComplete) onComplete(std::move(response));
  }

  template <class T>
  static OnComplete<T> Completing(Task<HttpResponse<T>> task) {
    return [task](HttpResponse<T> response) { task.Complete(std::move(response)); };
  }

  template <class T>
  static Task<HttpResponse<T>> RequestAsync(engine::WebRequest request, bool gzip) {
    const Task<HttpResponse<T>> task;
    RoutineRunner::StartRoutine(RequestRoutine<T>(std::move(request), Completing(task), gzip));
    return task;
  }
};

}  // namespace Cloudmere
