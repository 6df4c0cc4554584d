#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/net/web.h"
#include "framework/engine_names.h"
#include "sdk/dev_log.h"
#include "sdk/extensions.h"
#include "sdk/routine_runner.h"

namespace engine {
class AudioClip;
class Texture;
}  // namespace engine

namespace Cloudmere {

template <class T>
struct HttpResponse {
  // The error, or the status line of a status outside 200 to 299; empty if the request succeeded.
  std::optional<std::string> Failure() const { return error || statusMsg.empty() ? error : statusMsg; }

  int64_t statusCode = 0;  // 0 without a reply, and always for textures and audio
  std::string statusMsg;
  std::optional<std::string> error;
  std::optional<T> data;
};

enum class AudioType { MPEG, OGGVORBIS };
DESCRIBED_ENUM(AudioType, MPEG, OGGVORBIS)

// The SDK's HTTP client. A malformed address throws at the call; after that a request always ends with one
// response. T is std::string for the reply's text, or a record that is filled from its JSON. The caller must
// start the routines. The tasks start by themselves, and continue across scene loads.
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

  // Unlike the functions below, this needs no routine, so it also works while the game quits.
  static void Send(engine::WebRequest request, bool gzip, std::function<void(engine::WebReply)> onReply);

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
  // Created on the network's thread, so that a long reply delays no frame. `problem` is logged later, on the
  // main thread.
  template <class T>
  struct Decoded {
    std::optional<T> data;
    std::optional<std::string> error;
    std::string problem;
  };

  static Decoded<std::string> TextOf(const engine::WebReply& reply);
  static std::string BadResponse(std::string_view text);

  // Calls T::FromReply if it exists; otherwise fills a T from the reply's JSON.
  template <class T>
  static Decoded<T> Decode(const engine::WebReply& reply) {
    Decoded<std::string> text = TextOf(reply);
    if constexpr (std::same_as<T, std::string>) {
      return text;
    } else {
      Decoded<T> decoded{.error = text.error, .problem = text.problem};
      if (decoded.error || reply.body.empty()) return decoded;
      try {
        if constexpr (requires { T::FromReply(*text.data); }) {
          decoded.data = T::FromReply(text.data.value_or(""));
        } else {
          decoded.data = JsonExtension::Deserialize<T>(text.data.value_or(""));
        }
      } catch (const std::exception& failure) {
        decoded.error = BadResponse(text.data.value_or(""));
        decoded.problem = WithoutQuote(failure);
      }
      return decoded;
    }
  }

  template <class T>
  static Routine RequestRoutine(engine::WebRequest request, OnComplete<T> onComplete, bool gzip) {
    const auto decoded = std::make_shared<Decoded<T>>();
    request.digest = [decoded](engine::WebReply& reply) { *decoded = Decode<T>(reply); };
    const Task<engine::WebReply> sent;
    Send(std::move(request), gzip, [sent](engine::WebReply reply) { sent.Complete(std::move(reply)); });
    const engine::WebReply reply = co_await sent;
    if (!decoded->problem.empty()) DevLog::Error("[Http] ", decoded->problem);
    if (!reply.HasArrived()) decoded->error = "Network error: " + reply.error;
    if (onComplete)
      onComplete({reply.status, reply.error, std::move(decoded->error), std::move(decoded->data)});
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
