/*
 * Sends requests through Http to two servers, plain HTTP in server and HTTPS in secure, and
 * compares the responses with what the servers recorded. A test sets a reply with Answer, which
 * stays in force until the next Answer, then starts a request and waits for it with Await. Failed
 * requests report through the response's error, while an unusable address throws from the call
 * itself. Logged errors add up until TakeErrors collects them, so a count covers the steps since
 * the last call.
 */
#include "sdk/http.h"

#include <arpa/inet.h>
#include <zlib.h>

#include "engine/audio/audio_clip.h"
#include "engine/graphics/texture.h"
#include "engine/net/gzip.h"
#include "sdk/web/api_response.h"
#include "support/web_test.h"

namespace {

using Cloudmere::ApiResponse;
using Cloudmere::Http;
using testing::StartsWith;

// A blank PNG with one bit per pixel.
std::string AnEmptyPicture(uint32_t width, uint32_t height) {
  const auto number = [](uint32_t value) {
    value = htonl(value);
    return std::string(reinterpret_cast<const char*>(&value), sizeof value);
  };
  // The checksum of a PNG chunk covers its name and data but not its length, so those two are
  // joined first.
  const auto chunk = [&](const std::string& name, const std::string& data) {
    const std::string body = name + data;
    const auto sum = crc32(0, reinterpret_cast<const Bytef*>(body.data()), body.size());
    return number(data.size()) + body + number(static_cast<uint32_t>(sum));
  };
  // Each row is one filter byte, zero for none, and then one bit per pixel, so the width must be a
  // multiple of 8. For 8192 by 8192 that is 8192 * 1025 = 8,396,800 bytes.
  const std::string rows(height * (1 + width / 8), '\0');
  uLong length = compressBound(rows.size());
  std::string packed(length, '\0');
  compress(reinterpret_cast<Bytef*>(packed.data()), &length, reinterpret_cast<const Bytef*>(rows.data()),
           rows.size());
  packed.resize(length);
  // After the sizes come a bit depth of 1, greyscale, and three zero methods. The count of 5 is
  // needed because the literal alone would end at its first zero.
  return "\x89PNG\r\n\x1A\n" + chunk("IHDR", number(width) + number(height) + std::string("\1\0\0\0\0", 5)) +
         chunk("IDAT", packed) + chunk("IEND", "");
}

class HttpTest : public WebTest {
 protected:
  auto Get(const std::string& url) { return Await(Http::GetAsync<std::string>(url, {}, /*gzip=*/true)); }
};

TEST_F(HttpTest, SendsEachMethodOverBothProtocols) {
  for (WebServer* one : {&server, &secure}) {
    one->Answer({"好"});
    const std::string url = one->Url();
    EXPECT_EQ(Get(url + "/a b?q=你\"{x}:,").data, "好");
    Await(Http::PostAsync<std::string>(url + "/p", Http::HeadersJson(), "{}", /*gzip=*/true));
    Await(Http::PutAsync<std::string>(url + "/p", {}, "plain", /*gzip=*/true));
    Await(Http::PutAsync<std::string>(url + "/p", {}, "", /*gzip=*/true));
    Await(Http::DeleteAsync<std::string>(url + "/d", {{"X-Why", "old"}}, /*gzip=*/true));

    ASSERT_THAT(one->Lines(), ElementsAre("GET /a%20b?q=%E4%BD%A0%22%7Bx%7D:,", "POST /p {}", "PUT /p plain",
                                          "PUT /p", "DELETE /d"));
    std::vector<Request> requests = one->Requests();
    EXPECT_EQ(requests[1].headers["Content-Type"], "application/json");
    EXPECT_FALSE(requests[2].headers.contains("Content-Type"));
    EXPECT_EQ(requests[4].headers["X-Why"], "old");
    EXPECT_EQ(requests[0].headers["REMOTE_PORT"], requests[3].headers["REMOTE_PORT"])
        << "the connection must be reused";
  }
}

TEST_F(HttpTest, PacksBodiesFromAThousandBytes) {
  // Packing needs both the flag and 1000 bytes or more. A missing header reads as an empty string,
  // and the recorded body is compared unpacked.
  const std::tuple<size_t, bool, const char*> cases[] = {
      {999, true, ""}, {1000, true, "gzip"}, {5000, false, ""}};
  for (const auto& [length, gzip, encoding] : cases) {
    Await(Http::PostAsync<std::string>(server.Url(), {}, std::string(length, 'x'), gzip));
    Request request = server.Requests().back();
    EXPECT_EQ(request.headers["Content-Encoding"], encoding);
    EXPECT_EQ(request.body, std::string(length, 'x'));
  }
}

TEST_F(HttpTest, EveryReplyEndsInOneResponse) {
  const std::string seven = R"({"errCode": 7})", packed = engine::Gzip(seven), flood(3 << 20, ' ');
  const std::map<std::string, std::string> gzip{{"Content-Encoding", "gzip"}};
  // A 500 is no error as long as its body parses, and plain text labelled gzip is accepted as it
  // is. Taking off 6 bytes cuts into gzip's 8-byte trailer, so the text is whole but its check is
  // not. The flood is 3,145,728 spaces: packed, it is short on the wire and fails when unpacked;
  // plain, it exceeds 1,048,576 bytes and becomes a network error that logs no error line.
  const struct {
    Reply reply;
    std::string outcome;  // status, code, error
    size_t errorLines;
  } cases[] = {{{seven}, "200 7 ", 0},
               {{seven, 500}, "500 7 ", 0},
               {{"", 204}, "204 -1 ", 0},
               {{packed, 200, gzip}, "200 7 ", 0},
               {{seven, 200, gzip}, "200 7 ", 0},
               {{"<html>"}, "200 -1 Bad response from server: <html>", 1},
               {{seven, 200, {{"Content-Encoding", "br"}}}, "200 -1 Bad response from server: ", 1},
               {{packed.substr(0, packed.size() - 6), 200, gzip}, "200 -1 Bad response from server: ", 1},
               {{engine::Gzip(flood + seven), 200, gzip}, "200 -1 Bad response from server: ", 1},
               {{flood + seven}, "200 -1 Network error: the reply is longer than 1048576 bytes", 0}};
  for (const auto& [reply, outcome, errorLines] : cases) {
    server.Answer(reply);
    const auto response = Await(Http::GetAsync<ApiResponse>(server.Url(), {}, /*gzip=*/true));
    EXPECT_EQ(Concat(response.statusCode, " ", response.data ? response.data->errCode : -1, " ",
                     response.error.value_or("")),
              outcome);
    EXPECT_EQ(TakeErrors().size(), errorLines) << outcome;
  }
  server.Answer({"<html>", 404});
  const auto page = Get(server.Url());
  EXPECT_EQ(Concat(*page.data, page.error.value_or(""), " ", page.statusMsg),
            "<html> HTTP/1.1 404 Not Found");
}

TEST_F(HttpTest, RefusesUnsafeAddressesRedirectsAndCertificates) {
  WebServer stranger(WebServer::Kind::Https), misnamed(WebServer::Kind::HttpsOfAnotherHost);
  // Trusting this certificate leaves the wrong host name as the only reason to refuse misnamed,
  // whereas stranger's certificate is itself unknown.
  engine::Web::Settings().trustedCertificates += misnamed.Certificate();
  const auto redirect = [](std::string to) { return Reply{"", 302, {{"Location", to}}}; };
  const auto errorOf = [&](const std::string& url) { return Get(url).error.value_or("none"); };

  EXPECT_THAT(errorOf(Concat("http://", WebServer::kDeadHost)), StartsWith("Network error: "));
  EXPECT_THAT(errorOf(stranger.Url()), HasSubstr("certificate"));
  EXPECT_THAT(errorOf(misnamed.Url()), HasSubstr("certificate"));
  // Redirecting server to itself loops until the redirect limit ends it. Going up from HTTP to
  // HTTPS is allowed, so errorOf finds no error and returns its default.
  const std::pair<std::string, const char*> redirects[] = {{"file:///etc/passwd", "\"file\""},
                                                           {stranger.Url(), "certificate"},
                                                           {server.Url(), "redirects"},
                                                           {secure.Url(), "none"}};
  for (const auto& [to, error] : redirects) {
    server.Answer(redirect(to));
    EXPECT_THAT(errorOf(server.Url()), HasSubstr(error));
  }
  secure.Answer(redirect(server.Url() + "/downgraded"));
  EXPECT_THAT(errorOf(secure.Url()), HasSubstr("\"http\""));
  EXPECT_EQ(Await(Http::GetAsync<std::string>(secure.Url(), {{"A", "b\r\nC: d"}}, /*gzip=*/true)).error,
            "Network error: a header holds a line break");
  EXPECT_EQ(stranger.Requests().size() + misnamed.Requests().size(), 0);

  // The exception leaves GetAsync itself, so nothing is awaited. The bad header above is reported
  // through the response instead.
  for (const char* url : {"", "example.org", "file:///etc/passwd", "http://", "http://a b/"})
    EXPECT_THROW(Http::GetAsync<std::string>(url, {}, /*gzip=*/true), std::invalid_argument) << url;
  Quit();
}

TEST_F(HttpTest, ASlowServerHoldsUpNeitherFramesNorOtherRequests) {
  server.Answer({.body = "late", .isHeld = true});
  const auto slow = Http::GetAsync<std::string>(server.Url(), {}, /*gzip=*/true);
  const auto quick = Http::GetAsync<std::string>(secure.Url(), {}, /*gzip=*/true);
  // The wait also covers the arrival of the slow request, because before that an unfinished task
  // would say nothing about the held reply.
  ASSERT_TRUE(BlockUntil([&] {
    Frames();
    return quick.IsDone() && server.Requests().size() == 1;
  }));
  EXPECT_FALSE(slow.IsDone());
  server.Release();
  EXPECT_EQ(Await(slow).data, "late");
}

TEST_F(HttpTest, ASeeOtherRedirectIsFollowedWithGet) {
  for (const int status : {303, 307}) {
    // A 303 turns POST and DELETE into a GET without a body, while a 307 repeats both the method
    // and the body.
    server.Answer([&](const Request& request) {
      return request.target == "/" ? Reply{"", status, {{"Location", "/other"}}} : Reply{"seen"};
    });
    EXPECT_EQ(Await(Http::PostAsync<std::string>(server.Url(), {}, "a", /*gzip=*/true)).data, "seen");
    EXPECT_EQ(Await(Http::DeleteAsync<std::string>(server.Url(), {}, /*gzip=*/true)).data, "seen");
  }
  EXPECT_THAT(server.Lines(), ElementsAre("POST / a", "GET /other", "DELETE /", "GET /other", "POST / a",
                                          "POST /other a", "DELETE /", "DELETE /other"));
}

// The reply must be read on another thread, in a time proportional to its length.
TEST_F(HttpTest, ALongReplyOfManyMembersHoldsUpNoFrame) {
  std::string members;
  // About 77,800 members make up the million characters, just under the reply limit. The errCode
  // comes last, so all of them must be read before it is found.
  for (int i = 0; members.size() < 1'000'000; ++i) members += Concat("\"", i, "\":null,");
  server.Answer({Concat("{", members, R"("errCode": 7})")});
  const auto response = Http::GetAsync<ApiResponse>(server.Url(), {}, /*gzip=*/true);
  ASSERT_TRUE(BlockUntil(std::not_fn(engine::Web::IsBusy)));
  EXPECT_LT(CountAllocations([&] { Frames(3); }), 1000);
  EXPECT_EQ(Await(response).data->errCode, 7);
}

TEST_F(HttpTest, ASilentServerIsGivenUpAndDoesNotDelayQuitting) {
  server.Answer({.isHeld = true});
  // With an hour allowed, the time limit can't be what ends the request, so Relaunch has to
  // abandon it.
  engine::Web::Settings().totalSeconds = 3600;
  Http::GetAsync<std::string>(server.Url(), {}, /*gzip=*/true);
  ASSERT_TRUE(BlockUntil([&] { return server.Requests().size() == 1; }));
  Relaunch();

  engine::Web::Settings().totalSeconds = 0.05f;
  EXPECT_THAT(Get(server.Url()).error.value_or(""),
              testing::ContainsRegex("Network error: .*(timed out|[Tt]imeout)"));
}

TEST_F(HttpTest, DownloadsPicturesAndSounds) {
  secure.Answer({APicture()});
  EXPECT_GT(Await(Http::GetTexture2DAsync(secure.Url(), {})).data.value()->Width(), 100);
  EXPECT_EQ(Await(Http::GetAudioClipAsync(secure.Url(), Cloudmere::AudioType::OGGVORBIS, {})).error,
            "200 - the file is no Ogg Vorbis");
  secure.Answer({ASound()});
  EXPECT_GT(Await(Http::GetAudioClipAsync(secure.Url(), Cloudmere::AudioType::OGGVORBIS, {}))
                .data.value()
                ->Length(),
            0);
  // Unlike a request for text, a 404 yields no data here, although the body is a good picture.
  secure.Answer({APicture(), 404});
  EXPECT_FALSE(Await(Http::GetTexture2DAsync(secure.Url(), {})).data);
  EXPECT_THAT(TakeErrors(),
              ElementsAre(HasSubstr("Ogg"), "[Http] Request failed: 404 - HTTP/1.1 404 Not Found"));
}

// The picture's 8 KB would unpack to 268 MB, and quitting the game would have to wait for that.
TEST_F(HttpTest, AVastPictureIsRefusedBeforeItIsUnpacked) {
  server.Answer({AnEmptyPicture(8192, 8192)});
  EXPECT_EQ(Await(Http::GetTexture2DAsync(server.Url(), {})).error, "200 - the file is no PNG or JPEG");
  // At four bytes per pixel this one needs 16.8 MB. That it loads shows that the first was refused
  // for its size, not its format.
  server.Answer({AnEmptyPicture(2048, 2048)});
  EXPECT_TRUE(Await(Http::GetTexture2DAsync(server.Url(), {})).data);
  EXPECT_EQ(TakeErrors().size(), 1);
}

TEST_F(HttpTest, OnlyMpegAudioIsDecoded) {
  const auto download = [&](const std::string& bytes) {
    server.Answer({bytes});
    return Await(Http::GetAudioClipAsync(server.Url(), Cloudmere::AudioType::MPEG, {}));
  };
  const Http::AudioClip tone = download(AnMpegSound()).data.value();
  EXPECT_NEAR(tone->Length(), 0.5f, 0.1f);
  constexpr short kLoud = 6000;
  // A wave is counted when a loud positive sample comes first or follows a loud negative one. The
  // samples 7000, 6500, 100, -7000, 7000 give 2, because 6500 continues the first wave and 100 is
  // skipped as too quiet. In half a second, 220 waves make a tone of 440 Hz.
  int waves = 0;
  bool isUp = false;
  for (const short sample : tone->Samples()) {
    if (std::abs(sample) <= kLoud) continue;
    if (sample > 0 && !isUp) ++waves;
    isUp = sample > 0;
  }
  EXPECT_NEAR(waves, 220, 3);

  for (const std::string& bytes : {APicture(), ASound(), std::string("<html>"), std::string()}) {
    EXPECT_EQ(download(bytes).error, "200 - the file is no MPEG audio");
    EXPECT_EQ(TakeErrors().size(), 1);
  }
}

}  // namespace
