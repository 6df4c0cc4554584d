/*
 * Follows analytics events from LogEvent to a log store, played by a local web server that records
 * its requests. Events wait in a queue, leave in order once the start has run, and are kept in an
 * outbox file so that the next run can send what this one couldn't. A test picks the address with
 * Online or Offline before StartUp, and again after a Relaunch; Pass then gives the queue time,
 * and NewEvents returns what has arrived. Some tests drive RemoteMessageQueue directly with a send
 * function of their own, to check its limit, retries, levels and error text.
 */
#include "sdk/analytics.h"

#include <netinet/in.h>
#include <unistd.h>

#include "app/day_bot.h"
#include "engine/storage/saves.h"
#include "sdk/debugging_features.h"
#include "sdk/web/remote_message_queue.h"
#include "support/web_test.h"

namespace {

using engine::Saves;
using Lines = std::vector<std::string>;

// Undoes percent encoding: for %41 the two digits are read as hexadecimal and give A. Other
// characters, + included, are copied. Two hexadecimal digits must follow a percent sign, since
// stoi throws if it finds none.
std::string Decoded(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    const bool isEscape = text[i] == '%';
    plain +=
        isEscape ? static_cast<char>(std::stoi(std::string(text.substr(i + 1, 2)), nullptr, 16)) : text[i];
    // Skips the two digits, so that with the loop's own step an escape takes three characters and
    // anything else one.
    i += 2 * isEscape;
  }
  return plain;
}

std::string ValueOf(const std::string& key, const std::string& target) {
  // The key must be present and can't be the first parameter, because the search includes the &
  // before it. In /track?version=1&event=a&data=b that & is at 16, so the value of event starts at
  // 16 + 5 + 2 = 23.
  const size_t start = target.find("&" + key + "=") + key.size() + 2;
  // The value is cut out before it is decoded, so an escaped & can't end it early. After the last
  // parameter find returns npos, and substr takes the rest.
  return Decoded(target.substr(start, target.find('&', start) - start));
}

class AnalyticsTest : public WebTest {
 protected:
  static constexpr int kDay = 24 * 60 * 60;

  void Online() { SetServices(GroupAddress("logStoreUrls", server.Url() + "/track")); }
  void Offline() { SetServices(GroupAddress("logStoreUrls", Concat("http://", WebServer::kDeadHost))); }

  // The events that have arrived since the last call. The session's length is left out because it isn't sent
  // in order.
  Lines NewEvents() {
    Lines events;
    const std::vector<Request> all = server.Requests();
    for (; seen_ < all.size(); ++seen_) {
      const std::string name = ValueOf("event", all[seen_].target);
      // Name and decoded data are joined, so an event with empty data appears as its bare name.
      if (name != "时长") events.push_back(name + ValueOf("data", all[seen_].target));
    }
    return events;
  }
  void StartAndDrain() {
    StartUp();
    Pass(1);
    // Moves seen_ past the events of the start, so that the test's next call returns only its own.
    NewEvents();
  }
  std::filesystem::path Outbox() const { return dataFolder / "outbox/save.json"; }

 private:
  size_t seen_ = 0;
};

TEST_F(AnalyticsTest, AnEventIsOneRequestWithEverythingKnown) {
  Online();
  StartUp();
  Pass(1);
  EXPECT_THAT(NewEvents(), ElementsAre("首场景启动", "激活", "活跃"));

  // The & must arrive as %26 in both channel and keelId, or it would split the query.
  Orb::SetKeelId("k&1");
  Orb::SetUserSource(Orb::UserSourceEnum::Advertisement);
  // Read before Pass, because createdAt is the time of logging.
  const int64_t now = Time::UtcSeconds();
  Analytics::LogEvent("新手引导", {{"label", "a&b=c #%+:,"}, {"step", 2}});
  Pass(1);
  const std::string target = server.Requests().back().target;
  // The id can't be known beforehand, so its form is checked here and the value found goes into
  // the expected address below.
  EXPECT_THAT(ValueOf("sessionId", target), testing::MatchesRegex("[0-9a-f-]{36}"));
  EXPECT_EQ(target, Concat("/track?version=1.4.0&APIVersion=0.6.0&sdkVer=1.0.0&appid=greenhold&cversion="
                           "debug&appVersion=debug",
                           "&playerId=", Saves::Preferences().Get("Analytics.PlayerId", "none"),
                           "&sessionId=", ValueOf("sessionId", target),
                           "&loginDays=0&os=windows&openId=", Orb::OpenId(), "&clickId=", Orb::ClickId(),
                           "&channel=k%261&keelId=k%261&engine=zt&createdAt=", now,
                           "&event=%E6%96%B0%E6%89%8B%E5%BC%95%E5%AF%BC",
                           "&data=%7B%22label%22:%22a%26b%3Dc%20%23%25%2B:,%22,%22step%22:2%7D"));
}

TEST_F(AnalyticsTest, ReportsLevelsMinutesAndTheSessionsEnd) {
  Online();
  StartAndDrain();
  // Events logged without a level rank below 1, so the next one is dropped, while the level
  // reports still go out.
  Analytics::SetLogLevel(1);
  Analytics::LogEvent("too low");
  Analytics::LogLevelStart(4);
  Pass(2.5f);
  Analytics::LogLevelComplete(4);
  // Puts real time at 59.5, so the two seconds that follow cross the minute and end at 61.5. This
  // gives the 60 in the online report and the 61.50 at the end.
  Time::Skip(59.5 - Time::Real());
  Pass(2);
  EXPECT_THAT(NewEvents(), ElementsAre(R"(开始关卡{"level":4})", R"(关卡胜利{"level":4,"duration":2})",
                                       R"(在线时长{"duration":60})"));

  // The server takes requests but holds its answer back, so the check below rests on the arrival
  // of the last event and not on a reply.
  server.Answer({.isHeld = true});
  const size_t before = server.Requests().size();
  engine::Web::Settings().quitGraceSeconds = 60;  // the machine may be busy
  Quit();
  ASSERT_TRUE(BlockUntil([&] { return server.Requests().size() > before; }));
  const std::string last = server.Requests().back().target;
  EXPECT_EQ(ValueOf("event", last) + ValueOf("data", last), "时长61.50");
}

TEST_F(AnalyticsTest, QuittingDoesNotWaitForALogStoreThatNeverShakesHands) {
  // Nobody accepts from this socket. The system completes the TCP connection by itself, but the
  // TLS greeting stays unanswered, so the client is stuck in the handshake.
  const int mute = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
  socklen_t size = sizeof address;
  auto* general = reinterpret_cast<sockaddr*>(&address);
  ASSERT_EQ(bind(mute, general, size), 0);
  ASSERT_EQ(listen(mute, 8), 0);
  // No port was set, so the system chose one in bind; this call writes it into address, in network
  // byte order.
  ASSERT_EQ(getsockname(mute, general, &size), 0);
  SetServices(
      GroupAddress("logStoreUrls", Concat("https://127.0.0.1:", static_cast<int>(ntohs(address.sin_port)))));
  engine::Web::Settings() = {.connectSeconds = 3600, .totalSeconds = 3600, .quitGraceSeconds = 3600};

  Orb::InitAsync();
  Frames(5);
  // Quitting proves something only while a request is still open.
  EXPECT_TRUE(engine::Web::IsBusy());
  Quit();  // if this waited for the handshake, it would take an hour
  close(mute);
}

TEST_F(AnalyticsTest, AServerErrorIsTriedAgainAndARefusalIsNot) {
  Online();
  StartAndDrain();
  // The lambda keeps its count between requests. The first event gets 500, 500 and 400 and is then
  // given up; the second gets 400 at once. The server therefore sees a, a, a, b.
  server.Answer([count = 0](const Request&) mutable { return Reply{"", ++count <= 2 ? 500 : 400}; });
  Analytics::LogEvent("a");
  Analytics::LogEvent("b");
  Pass(1.5f);
  EXPECT_THAT(NewEvents(), ElementsAre("a", "a"));
  Pass(2);
  EXPECT_THAT(NewEvents(), ElementsAre("a", "b"));
  EXPECT_THAT(
      TakeErrors(),
      testing::Each("i[RemoteMessageQueue] [Analytics] Failed to send: HTTP/1.1 500 Internal Server Error"));
}

TEST_F(AnalyticsTest, EventsOutliveAKillAndADayOfflineAndArriveInOrder) {
  Offline();
  const int64_t yesterday = Time::UtcSeconds();
  // Logged before the start, so it must wait in the queue, and it keeps its own time until it is
  // delivered a day later.
  Analytics::LogEvent("early");
  StartUp();
  Pass(30);
  EXPECT_EQ(TakeErrors().size(), 21);
  Saves::Flush();
  // Compared again after another event is logged: events belong in the outbox, and must not cause
  // the main save to be rewritten.
  const auto saved = last_write_time(dataFolder / "save.json");
  Analytics::LogEvent("late", "x");
  Pass(2);
  EXPECT_EQ(engine::Web::SentCount(), 21) << "it must give up for this run";
  Saves::Flush();
  EXPECT_EQ(last_write_time(dataFolder / "save.json"), saved);

  // A killed game leaves only the files that it wrote while running.
  std::string atTheKill;
  ASSERT_TRUE(BlockUntil([&] {
    atTheKill = BytesOf(Outbox());
    return atTheKill.find("late") != std::string::npos;
  }));
  Quit();
  // The outbox is put back to the copy taken before Quit, so nothing that quitting writes can help
  // the events survive.
  remove_all(Outbox().parent_path());
  create_directory(Outbox().parent_path());
  std::ofstream(Outbox()) << atTheKill;

  Relaunch();
  Online();
  Time::Script(yesterday + kDay);
  StartUp();
  Pass(3);
  // The order is that of logging: early, the first run's start, late, then the second run's start.
  // 激活 comes only from the first run, 活跃 from both days. A plain string given as data becomes the
  // label.
  EXPECT_THAT(NewEvents(), ElementsAre("early", "首场景启动", "激活", "活跃", R"(late{"label":"x"})",
                                       "首场景启动", "活跃"));
  EXPECT_EQ(ValueOf("createdAt", server.Requests().front().target), Concat(yesterday));
  Quit();
  // With everything delivered, both indexes are back at 0 and no event is left in the section.
  EXPECT_THAT(BytesOf(Outbox()), testing::StartsWith("{\n\"outbox\": {\n  \"MQ.[Analytics].Idx\": \"0\",\n"
                                                     "  \"MQ.[Analytics].StartIdx\": \"0\"\n}"));
}

TEST_F(AnalyticsTest, AnEventThatWasAnsweredInTheLastFrameIsNotSentAgain) {
  Online();
  StartAndDrain();
  Analytics::LogEvent("last");
  // Four requests are the three of the start and this one. Relaunch follows the answer without a
  // Pass, so the finished event must still be taken off the queue on the way out.
  ASSERT_TRUE(BlockUntil([&] { return server.Requests().size() == 4 && !engine::Web::IsBusy(); }));
  Relaunch();
  Online();
  StartAndDrain();
  std::map<std::string, int> counts;
  for (const Request& request : server.Requests()) ++counts[ValueOf("event", request.target)];
  EXPECT_EQ(counts["last"], 1);
}

TEST_F(AnalyticsTest, ALongAnswerIsOneToo) {
  Online();
  StartAndDrain();
  // 2 << 20 makes a body of 2,097,152 bytes. It must count as success, or the first event would be
  // sent again before the second.
  server.Answer({std::string(2 << 20, 'x')});
  Analytics::LogEvent("a");
  Analytics::LogEvent("b");
  Pass(2);
  EXPECT_THAT(NewEvents(), ElementsAre("a", "b"));
}

TEST_F(AnalyticsTest, AStatusLineThatRepeatsTheRequestGivesNoIdAway) {
  Online();
  StartUp();
  Orb::SetUnionId("5e0d7a1c-union");
  using Queue = Cloudmere::RemoteMessageQueue<std::string>;
  // Returns the whole message as the error, so it is up to the queue's own report to keep the ids
  // out.
  const auto send = [](const std::string& line) { return Queue::Delivery::Done(line); };
  Queue queue("[Echo]", send, /*level=*/0, /*persists=*/false);
  // The base address brings the open, player and session ids, and the union id is added by hand.
  // The 1,048,576 letters behind them test that the logged error is cut short.
  queue.Enqueue(Concat("HTTP/1.1 500 ", Analytics::BaseUrl(), "&unionId=", Orb::UnionId(),
                       "&x=", std::string(1 << 20, 'x')),
                0);
  queue.StartSending();
  const std::vector<std::string> errors = TakeErrors();
  ASSERT_EQ(errors.size(), 1);
  EXPECT_THAT(errors[0], HasSubstr("[Echo] Failed to send: HTTP/1.1 500 "));
  for (const std::string& id : {Orb::OpenId(), Orb::UnionId(), ValueOf("playerId", Analytics::BaseUrl()),
                                ValueOf("sessionId", Analytics::BaseUrl())}) {
    // An empty or tiny id would make the search in the log below meaningless.
    EXPECT_GT(id.size(), 5);
    EXPECT_FALSE(Logged(id)) << id;
  }
  EXPECT_LT(errors[0].size(), 100'000);
}

TEST_F(AnalyticsTest, NeitherAWrongIndexNorAHoleNorAnUnreadableEventHoldsUpTheOthers) {
  create_directory(Outbox().parent_path());
  // Both indexes are wrong here: one is far too high, the other no number. The events must be
  // found by their own keys, in numeric order, across the gaps. 2147483647 is the largest 32-bit
  // int, so the events of this start can't simply take the next higher one. The single error
  // expected is for the rubbish.
  std::ofstream(Outbox())
      << R"({"outbox": {"MQ.[Analytics].StartIdx": "2000000000", "MQ.[Analytics].Idx": "x",
      "MQ.[Analytics].6": "rubbish", "MQ.[Analytics].10": "{\"name\": \"sound\"}",
      "MQ.[Analytics].2147483647": "{\"name\": \"far\"}"}})";
  Online();
  StartUp();
  Pass(2);
  EXPECT_THAT(NewEvents(), ElementsAre("sound", "far", "首场景启动", "激活", "活跃"));
  EXPECT_EQ(TakeErrors().size(), 1);
}

TEST_F(AnalyticsTest, AFullQueueTakesNoMore) {
  using Queue = Cloudmere::RemoteMessageQueue<int>;
  std::vector<int> sent;
  const auto send = [&](int number) {
    sent.push_back(number);
    return Queue::Delivery::Done();
  };
  // The second queue is full from the start, because it loads the numbers that the first has saved.
  for (const int first : {0, Queue::kMaxWaiting - 1}) {
    Queue queue("[Numbers]", send, /*level=*/0, /*persists=*/true);
    // With a limit of 3, the first queue would save 0, 1, 2 and the second would load them and
    // refuse 2, 3, 4, so that 0, 1, 2 are sent.
    for (int i = 0; i < Queue::kMaxWaiting; ++i) queue.Enqueue(first + i, 0);
    // The first queue is never started. Leaving the loop body destroys it, which frees its id for
    // the second.
    if (first == 0) continue;
    queue.StartSending();
    RunFor(0.25f * Queue::kMaxWaiting);
  }
  EXPECT_EQ(sent.size(), Queue::kMaxWaiting);
  EXPECT_EQ(sent.back(), Queue::kMaxWaiting - 1);
}

TEST_F(AnalyticsTest, ClearingTheDataClearsTheQueue) {
  Online();
  // Nothing has been started, so this event is still waiting when the data is cleared.
  Analytics::LogEvent("of the last run");
  Cloudmere::DebuggingFeatures::ClearData();
  Relaunch();
  Online();
  Analytics::EnableDebugging();
  StartUp();
  Pass(2);
  EXPECT_THAT(NewEvents(), ElementsAre("首场景启动", "激活", "活跃"));
}

TEST_F(AnalyticsTest, AQueueInMemoryRetriesInOrderAndOwnsItsId) {
  using Queue = Cloudmere::RemoteMessageQueue<int>;
  std::vector<int> tried;
  const auto send = [&](int number) {
    tried.push_back(number);
    // An error text makes the queue try the same number again, and no text means success. Only the
    // very first attempt fails.
    return Queue::Delivery::Done(tried.size() == 1 ? std::optional<std::string>("busy") : std::nullopt);
  };
  Queue queue("[Numbers]", send, /*level=*/1, /*persists=*/false);
  // The id belongs to the first queue while that one lives, even though neither of them stores
  // anything.
  EXPECT_THROW(Queue("[Numbers]", send, /*level=*/0, /*persists=*/false), std::invalid_argument);
  // Each number is also its own level, so 0 falls below the queue's level of 1 and is dropped.
  for (const int number : {1, 0, 2}) queue.Enqueue(number, number);
  RunFor(1);
  EXPECT_THAT(tried, IsEmpty());
  queue.StartSending();
  RunFor(2);
  EXPECT_THAT(tried, ElementsAre(1, 1, 2));
  EXPECT_THAT(TakeErrors(), ElementsAre("[Numbers] Failed to send: busy"));
  EXPECT_FALSE(exists(Outbox().parent_path()));
}

TEST_F(AnalyticsTest, AsShippedAPlayedDayOpensNoConnectionAndStoresNoEvent) {
  OpenScene("LoadingScene");
  const Ref<DayBot> player = DayBot::Begin(1);
  ASSERT_TRUE(RunUntil([&] { return player->HasEnded(); }, 600));
  EXPECT_EQ(player->stage(), DayBot::Stage::Done);
  // Shows that the event was raised, so the absence of requests and of an outbox isn't just due to
  // an idle day.
  EXPECT_TRUE(Logged("[Analytics] LogEvent 活跃"));
  EXPECT_EQ(engine::Web::SentCount(), 0);
  EXPECT_FALSE(exists(Outbox().parent_path()));
}

}  // namespace
