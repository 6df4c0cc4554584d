/*
 * Sends requests and decodes their replies in a digest step, before the result reaches the caller.
 * Text and JSON requests go through Send, which puts unpacking in front of the request's own
 * digest; textures and audio go through Download, with a larger size limit and a decoder for the
 * file. Unpack reports no error itself: it leaves the encoding header in place, and TextOf later
 * takes that header as the sign of a broken body.
 */
#include "sdk/http.h"

#include "engine/audio/audio_clip.h"
#include "engine/graphics/texture.h"
#include "engine/net/gzip.h"
#include "sdk/dev_log.h"

namespace Cloudmere {
namespace {

using engine::Web;
using engine::WebReply;
using engine::WebRequest;

// 1,048,576 bytes. The limit holds twice, for the reply as it arrives and for the unpacked text,
// so a small gzip body that grows beyond it is refused too.
constexpr size_t kMaxTextBytes = 1 << 20;
constexpr size_t kMaxFileBytes = 16 << 20;
constexpr std::string_view kEncodingHeader = "content-encoding";

PerRun<bool> loggingEnabled;

// Unpacks a gzipped body and removes the encoding header. If unpacking fails, the header stays.
void Unpack(WebReply& reply) {
  if (reply.headers.Get(kEncodingHeader) != "gzip") return;
  // A body that is labelled gzip but isn't packed is taken as plain text. Its header is removed as
  // well, or TextOf would report it as broken.
  if (engine::IsGzip(reply.body)) {
    std::optional<std::string> plain = engine::Gunzip(reply.body, kMaxTextBytes);
    if (!plain) return;
    reply.body = std::move(*plain);
  }
  reply.headers.Remove(kEncodingHeader);
}

template <class File>
Routine Download(WebRequest request, std::string kind, std::string formats, File (*decode)(std::string),
                 Http::OnComplete<File> onComplete) {
  // Shared between the digest, which fills it, and the routine, which reads it only after the
  // wait. It still holds null if the request or the decoding failed.
  const auto file = std::make_shared<File>();
  const std::string url = request.url.Text();
  request.maxReplyBytes = kMaxFileBytes;
  request.digest = [=](WebReply& reply) {
    // Takes the bytes out of the reply, so neither a decoded file nor the body of an error page
    // travels on with it.
    std::string bytes = std::exchange(reply.body, {});
    if (!reply.IsSuccess()) return;
    *file = decode(std::move(bytes));
    if (!*file) reply.error = "the file is no " + formats;
  };
  const WebReply reply = co_await Web::Send(std::move(request));

  HttpResponse<File> response;
  if (*file) {
    response.data = std::move(*file);
    if (loggingEnabled) DevLog::Log("[Http] Get ", kind, " succeeded: ", url);
  } else {
    // A text page sent with status 200 in place of a picture gives "200 - the file is no PNG or
    // JPEG".
    response.error = Concat(reply.status, " - ", reply.error);
    DevLog::Error("[Http] Request failed: ", *response.error);
  }
  if (onComplete) onComplete(std::move(response));
}

}  // namespace

void Http::EnableLogging() { loggingEnabled = true; }
void Http::DisableLogging() { loggingEnabled = false; }

// Replaces any `maxReplyBytes` that the caller has set with the limit for text.
void Http::Send(WebRequest request, bool gzip, std::function<void(WebReply)> onReply) {
  if (gzip) request.gzipFrom = MinContentLengthForGzip;
  request.maxReplyBytes = kMaxTextBytes;
  // The request's own digest moves into the new one, which runs it after Unpack, so decoders see
  // plain text. A request without a digest is only unpacked.
  request.digest = [decode = std::move(request.digest)](WebReply& reply) {
    Unpack(reply);
    if (decode) decode(reply);
  };
  // Copied now because the request is moved away below, while the reply's log line still needs the
  // address.
  const std::string url = request.url.Text();
  if (loggingEnabled) DevLog::Log("[Http] Sending web request: [", request.method, "] ", url);

  Web::Send(std::move(request), [onReply, url](WebReply reply) {
    if (loggingEnabled)
      DevLog::Log("[Http] response code: ", reply.status, " data: ", reply.body, " url: ", url);
    onReply(std::move(reply));
  });
}

// An empty body gives neither data nor an error. Without an encoding header the body is the text;
// a remaining "gzip" means that Unpack failed; with another encoding, such as "br", the result is
// empty.
Http::Decoded<std::string> Http::TextOf(const WebReply& reply) {
  if (reply.body.empty()) return {};
  const std::string encoding = reply.headers.Get(kEncodingHeader);
  if (encoding.empty()) return {.data = reply.body};
  if (encoding != "gzip") return {};
  return {.error = BadResponse(""),
          .problem = Concat("The reply is broken gzip, or unpacks to more than ", kMaxTextBytes, " bytes")};
}

std::string Http::BadResponse(std::string_view text) { return Concat("Bad response from server: ", text); }

Routine Http::GetTexture2D(Url url, Headers headers, OnComplete<Texture> onComplete) {
  return Download<Texture>(
      {"GET", url, headers}, "Texture2D", "PNG or JPEG",
      [](std::string bytes) { return engine::Texture::Decode(bytes); }, onComplete);
}

Routine Http::GetAudioClip(Url url, AudioType audioType, Headers headers, OnComplete<AudioClip> onComplete) {
  if (audioType == AudioType::MPEG)
    return Download<AudioClip>({"GET", url, headers}, "AudioClip", "MPEG audio", engine::AudioClip::FromMpeg,
                               onComplete);
  // Reached for OGGVORBIS, the only other audio type.
  return Download<AudioClip>({"GET", url, headers}, "AudioClip", "Ogg Vorbis", engine::AudioClip::FromBytes,
                             onComplete);
}

Task<HttpResponse<Http::Texture>> Http::GetTexture2DAsync(Url url, Headers headers) {
  // Copies of a task share one result: the callback completes its copy, and the caller sees that
  // in the returned one.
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
