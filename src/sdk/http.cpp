#include "sdk/http.h"

#include "engine/audio/audio_clip.h"
#include "engine/graphics/texture.h"
#include "engine/net/gzip.h"
#include "sdk/dev_log.h"
#include "sdk/web/masking.h"

namespace Cloudmere {
namespace {

using engine::Web;
using engine::WebReply;
using engine::WebRequest;

constexpr size_t kMostTextBytes = 1 << 20;  // a frame can still parse this much
constexpr size_t kMostFileBytes = 16 << 20;
constexpr std::string_view kEncodingHeader = "content-encoding";
constexpr std::string_view kBadResponse = "Bad response from server: ";

PerRun<bool> loggingEnabled;

// The header goes when the body is plain, so one that still says gzip tells of a failure.
void Unpack(WebReply& reply) {
  if (reply.headers.Get(kEncodingHeader) != "gzip") return;
  if (engine::IsGzip(reply.body)) {
    std::optional<std::string> plain = engine::Gunzip(reply.body, kMostTextBytes);
    if (!plain) return;
    reply.body = std::move(*plain);
  }
  reply.headers.Remove(kEncodingHeader);
}

template <class File>
Routine Download(WebRequest request, std::string kind, std::string formats, File (*decode)(std::string),
                 Http::OnComplete<File> onComplete) {
  const auto file = std::make_shared<File>();
  const std::string url = request.url.Text();
  request.mostReplyBytes = kMostFileBytes;
  request.digest = [=](WebReply& reply) {
    std::string bytes = std::exchange(reply.body, {});
    if (!reply.IsSuccess()) return;
    *file = decode(std::move(bytes));
    if (!*file) reply.error = "the file is no " + formats;
  };
  const WebReply reply = co_await Web::Send(std::move(request));

  HttpResponse<File> response;
  if (*file) {
    response.data = std::move(*file);
    if (loggingEnabled) DevLog::Log("[Http] Get ", kind, " succeeded: ", Masked(url));
  } else {
    response.error = Concat(reply.status, " - ", reply.error);
    DevLog::Error("[Http] Request failed: ", *response.error);
  }
  if (onComplete) onComplete(std::move(response));
}

}  // namespace

void Http::EnableLogging() { loggingEnabled = true; }
void Http::DisableLogging() { loggingEnabled = false; }

Task<WebReply> Http::Send(WebRequest request, bool gzip) {
  if (gzip && request.body.size() >= MinContentLengthForGzip) {
    request.body = engine::Gzip(request.body);
    request.headers["Content-Encoding"] = "gzip";
  }
  request.mostReplyBytes = kMostTextBytes;
  request.digest = Unpack;
  const std::string url = request.url.Text();
  if (loggingEnabled) DevLog::Log("[Http] Sending web request: [", request.method, "] ", Masked(url));

  const Task<WebReply> task;
  Web::Send(std::move(request), [task, url](WebReply reply) {
    if (loggingEnabled)
      DevLog::Log("[Http] response code: ", reply.status, " data: ", Masked(reply.body),
                  " url: ", Masked(url));
    task.Complete(std::move(reply));
  });
  return task;
}

HttpResponse<std::string> Http::TextOf(const WebReply& reply) {
  HttpResponse<std::string> response{.statusCode = reply.status, .statusMsg = reply.error};
  if (!reply.Came()) response.error = "Network error: " + reply.error;
  if (reply.body.empty()) return response;
  const std::string encoding = reply.headers.Get(kEncodingHeader);
  if (encoding.empty()) response.data = reply.body;
  if (encoding == "gzip") {
    DevLog::Error("[Http] The reply is broken gzip, or unpacks to more than ", kMostTextBytes, " bytes");
    response.error = kBadResponse;
  }
  return response;
}

std::string Http::Refuse(std::string_view text, const std::exception& failure) {
  DevLog::Error("[Http] ", Masked(failure));
  return Concat(kBadResponse, text);
}

Routine Http::GetTexture2D(Url url, Headers headers, OnComplete<Texture> onComplete) {
  return Download<Texture>(
      {"GET", url, headers}, "Texture2D", "PNG or JPEG",
      [](std::string bytes) { return engine::Texture::Decode(bytes); }, onComplete);
}

Routine Http::GetAudioClip(Url url, AudioType audioType, Headers headers, OnComplete<AudioClip> onComplete) {
  if (audioType == AudioType::MPEG)
    return Download<AudioClip>({"GET", url, headers}, "AudioClip", "MPEG audio", engine::AudioClip::FromMpeg,
                               onComplete);
  return Download<AudioClip>({"GET", url, headers}, "AudioClip", "Ogg Vorbis", engine::AudioClip::FromBytes,
                             onComplete);
}

Task<HttpResponse<Http::Texture>> Http::GetTexture2DAsync(Url url, Headers headers) {
  const Task<HttpResponse<Texture>> task;
  RoutineRunner::StartRoutine(GetTexture2D(url, headers, Completing(task)));
  return task;
}

Task<HttpResponse<Http::AudioClip>> Http::GetAudioClipAsync(Url url, AudioType audioType, Headers headers) {
  const Task<HttpResponse<AudioClip>> task;
  RoutineRunner::StartRoutine(GetAudioClip(url, audioType, headers, Completing(task)));
  return task;
}

}  // namespace Cloudmere
