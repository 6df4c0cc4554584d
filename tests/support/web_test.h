#pragma once

#include <chrono>
#include <fstream>
#include <sstream>
#include <thread>

#include "engine/assets/content.h"
#include "engine/net/web.h"
#include "sdk/orb.h"
#include "support/game_test.h"
#include "support/web_server.h"

// A game with two servers. It trusts the certificate of the secure one.
class WebTest : public GameTestBase {
 protected:
  using Request = WebServer::Request;
  using Reply = WebServer::Reply;

  WebTest() { Trust(); }
  ~WebTest() override { Quit(); }

  void Trust() { engine::Web::Settings().trustedCertificates = secure.Certificate(); }

  // Call it before the game first looks up an address.
  static void SetServices(const auto&... members) {
    engine::SetContent("services.json", Concat("{", members..., "}"));
  }
  static std::string Address(std::string_view name, std::string_view address) {
    return Concat('"', name, R"(": ")", address, '"');
  }
  static std::string GroupAddress(std::string_view table, std::string_view address) {
    return Concat('"', table, R"(": {"DevOnly": ")", address, R"("})");
  }

  // Waits in real time without playing frames, for the work of other threads.
  [[nodiscard]] static bool BlockUntil(const std::function<bool()>& done) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (!done() && std::chrono::steady_clock::now() < end)
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return done();
  }
  // Like RunUntil, but plays no frame while a request is pending, so that the machine's load makes no
  // difference.
  [[nodiscard]] bool Await(const std::function<bool()>& done, float maxSeconds = 10) {
    return RunUntil([&] { return !BlockUntil(std::not_fn(engine::Web::IsBusy)) || done(); }, maxSeconds) &&
           done();
  }
  template <class T>
  T Await(const Task<T>& task) {
    EXPECT_TRUE(Await([&] { return task.IsDone(); }));
    return task.Result();
  }
  void Pass(float seconds) {
    static_cast<void>(Await([] { return false; }, seconds));
  }

  void StartUp() { Await(Orb::InitAsync()); }

  static std::string BytesOf(const std::filesystem::path& file) {
    return (std::ostringstream() << std::ifstream(file, std::ios::binary).rdbuf()).str();
  }
  static std::string APicture() {
    return BytesOf(engine::ShippedContentFolder() / "../tests/support/tall_picture.png");
  }
  // An MP3 file: half a second of 440 Hz in two channels at 48 kHz, with tags before and after the sound.
  static std::string AnMpegSound() {
    return BytesOf(engine::ShippedContentFolder() / "../tests/support/tone.mp3");
  }
  static std::string ASound() { return *engine::ReadContent("Assets/Game/Audios/主界面家具.ogg"); }

  WebServer server;
  WebServer secure{WebServer::Kind::Https};
};
