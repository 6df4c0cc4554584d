#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/net/url.h"
#include "engine/routines/task.h"
#include "engine/scene/ordered_map.h"

namespace engine {

using WebHeaders = OrderedMap<std::string, std::string>;

struct WebReply {
  bool HasArrived() const { return status != 0 && !isTooLong; }
  bool IsSuccess() const { return HasArrived() && status >= 200 && status <= 299; }

  int64_t status = 0;      // 0 if there was no reply
  bool isTooLong = false;  // then only the status is known
  std::string error;       // why the request failed, or the status line of an error reply; empty on success
  WebHeaders headers;      // with their names in lower case
  std::string body;        // as received, compressed or not
};

struct WebRequest {
  std::string method = "GET";
  Url url;
  WebHeaders headers{};  // a line break in one makes the request fail
  std::string body{};
  size_t gzipFrom = SIZE_MAX;      // a body of at least this many bytes is sent compressed
  size_t maxReplyBytes = 1 << 20;  // a longer reply is dropped, except for its status
  bool hasQuitGrace = false;       // if the game ends, the request still gets a moment to be sent
  // Runs on the network thread when a reply has arrived, for unpacking and decoding that would hold up a
  // frame. It must not log or touch the game. The game can't end before this returns.
  std::function<void(WebReply&)> digest{};
};

struct WebSettings {
  float connectSeconds = 10;
  float totalSeconds = 60;
  float quitGraceSeconds = 0.25f;   // enough for a new connection, but too short to notice
  std::string trustedCertificates;  // PEM; if set, replaces the system's certificates
};

// Sends requests to web servers, any number at once, on a thread that starts with the first one. Connections
// are reused, and certificates are always checked. A request to an https address is never redirected to http.
// Requests that are still running when the game ends are dropped.
class Web {
 public:
  static void Send(WebRequest request, std::function<void(WebReply)> done);  // calls `done` in a later frame
  static Task<WebReply> Send(WebRequest request);

  static WebSettings& Settings();  // for the requests sent from now on

  static int SentCount();  // since the game started
  static bool IsBusy();    // a request is still running
};

namespace detail {
void FinishWebRequests();
}

}  // namespace engine
