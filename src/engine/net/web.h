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

  int64_t status = 0;      // 0 when none came
  bool isTooLong = false;  // then only the status is known
  std::string error;       // why not, or the line of an error status; empty after a success
  WebHeaders headers;      // with their names in lower case
  std::string body;        // as it was sent, packed or not
};

struct WebRequest {
  std::string method = "GET";
  Url url;
  WebHeaders headers{};  // one with a line break fails the request
  std::string body{};
  size_t gzipFrom = SIZE_MAX;      // a POST's or PUT's body of so many bytes is sent packed
  size_t maxReplyBytes = 1 << 20;  // of a longer reply only the status counts
  bool hasQuitGrace = false;       // the end of the run gives it a moment to get out
  // Runs on the network's thread when a reply has come: for unpacking and decoding, which would hold up a
  // frame. It must not log or touch the game, and the end of the run waits for it.
  std::function<void(WebReply&)> digest{};
};

struct WebSettings {
  float connectSeconds = 10;
  float totalSeconds = 60;
  float quitGraceSeconds = 0.25f;   // enough for a new connection, and nobody notices it
  std::string trustedCertificates;  // PEM, in place of the system's
};

// Requests to web servers, any number at once, on a thread that the first of them starts. Connections are
// kept. Certificates are always checked, and a redirect leads only to https, or from http to http. The end of
// the run drops what is under way.
class Web {
 public:
  static void Send(WebRequest request, std::function<void(WebReply)> done);  // once, in a later frame
  static Task<WebReply> Send(WebRequest request);

  static WebSettings& Settings();  // for the requests sent from now on

  static int SentCount();  // in this run
  static bool IsBusy();    // the thread is still working on one
};

namespace detail {
void FinishWebRequests();
}

}  // namespace engine
