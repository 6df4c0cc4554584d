// Remote configuration, cloud storage and share counts, against real servers.
#include "engine/assets/describe.h"
#include "sdk/analytics.h"
#include "sdk/host/debugging_implementation.h"
#include "sdk/http.h"
#include "sdk/remote_config.h"
#include "sdk/web/cloud_storage.h"
#include "support/web_test.h"

namespace {

using Cloud = Cloudmere::CloudStorage::CloudStorage;

struct Score {
  int count = 0;

  // Lists the fields that are turned into JSON and back, here as {"count":5}.
  static void Describe(Type<Score>& type) { type.Fields<&Score::count>(); }
};

// Puts the service addresses and the local configuration in place before the SDK starts, since the
// start reads both. Save, Load and CountShares turn calls that answer through callbacks into plain
// return values by way of outcome_, so only one of them may be under way at a time.
class ServicesTest : public WebTest {
 protected:
  ServicesTest() { Prepare(); }

  // Has to be called again after each Relaunch, before the next start.
  void Prepare() {
    Trust();
    Cloudmere::Http::EnableLogging();
    engine::SetContent("builtin/RemoteConfig.asset", R"({"type": "RemoteConfig", "projectGroup": "DevOnly",
        "appId": "greenhold", "appName": "local", "logLevel": 3, "shareTitles": ["kept"], "shareImageUrls": ["lost"],
        "customData": [{"key": "local", "value": "1"}], "disableDebuggingFeatures": true})");
  }
  void StartWithCdns(std::string_view first, std::string_view second) {
    SetServices(GroupAddress("aliCdnDomains", first), ",", GroupAddress("volcCdnDomains", second));
    Analytics::EnableDebugging();
    StartUp();
  }
  void StartWithStorage() {
    SetServices(Address("storageUrl", secure.Url()));
    StartUp();
  }

  std::string Outcome() {
    EXPECT_TRUE(Await([&] { return !outcome_.empty(); }));
    // Taking the text out leaves it empty for the next call. Because callbacks append, two answers
    // to one call would show up as "savedsaved".
    return std::exchange(outcome_, "");
  }
  std::string Save(const std::string& key, const auto& data) {
    Cloud::Save(key, data, [&] { outcome_ += "saved"; }, [&] { outcome_ += "failed"; });
    return Outcome();
  }
  std::string Load(const std::string& key) {
    Cloud::Load<Score>(
        key, [&](const Score& score) { outcome_ += Concat(score.count); }, [&] { outcome_ += "failed"; });
    return Outcome();
  }
  std::string CountShares() {
    Orb::GetShareCount([&] { outcome_ += "success"; }, [&] { outcome_ += "fail"; });
    // The outcome is fetched in a statement of its own because the arguments of Concat have no
    // fixed order, and the counts are valid only after the answer.
    const std::string outcome = Outcome();
    return Concat(outcome, " ", Orb::DailyShareCount(), " ", Orb::LifeTimeShareCount());
  }

 private:
  std::string outcome_;
};

TEST_F(ServicesTest, TheRemoteFileReplacesTheLocalValues) {
  secure.Answer(
      {R"({"projectGroup": "Varrow", "appId": "other", "appName": "remote", "corpId": null, "shareTitles": null,
      "unknown": [1], "gravity": {"accessToken": "top-secret", "debug": true},
      "adIdConfig": {"customAdIds": [{"label": "a", "type": 2}, {"label": "b", "type": "Multiple"}]},
      "customData": [{"key": "on", "value": "TRUE"}, {"key": "yes", "value": "yes"}, {"key": "n", "value": "12x"},
                     {"key": "big", "value": "1"}, {"key": "big", "value": "5000000000"}, {"key": "f", "value": "0.5"}]})"});
  StartWithCdns(secure.Host(), WebServer::kDeadHost);
  ASSERT_THAT(secure.Lines(), ElementsAre("GET /RemoteConfig/greenhold.json"));
  EXPECT_EQ(secure.Requests()[0].headers["cache-control"], "no-cache");

  const RemoteConfig& config = *RemoteConfig::Instance();
  // The group and the app id stay local although the file names others, while the app name is
  // replaced. The file has no log level, so it becomes 0 and not the local 3.
  EXPECT_EQ(Concat(config.projectGroup, " ", config.appName, " ", config.logLevel, " ", Orb::AppId()),
            "DevOnly remote 0 greenhold");
  // An explicit null keeps the local list, but a list the file leaves out becomes empty.
  EXPECT_THAT(*config.shareTitles, ElementsAre("kept"));
  EXPECT_THAT(*config.shareImageUrls, IsEmpty());
  EXPECT_EQ(Concat(config.adIdConfig.customAdIds.at(0).type, config.adIdConfig.customAdIds.at(1).type),
            "MatrixMultiple");
  // "TRUE" is accepted in capitals, and "yes" gives false even though the default is true. "12x"
  // is no number and falls back to 7. Of the two "big" entries the last one wins; 5000000000
  // doesn't fit an int, so GetCustomInt returns 8 and only GetCustomLong returns the value.
  EXPECT_EQ(
      Concat(config.GetCustomBool("on"), config.GetCustomBool("yes", true), " ", config.GetCustomInt("n", 7),
             " ", config.GetCustomInt("big", 8), " ", config.GetCustomLong("big"), " ",
             config.GetCustomFloat("f"), " ", config.GetCustomString("local", "none")),
      "TrueFalse 7 8 5000000000 0.5 none");
  EXPECT_EQ(config.gravity.accessToken, "top-secret");
  EXPECT_TRUE(Logged(R"("accessToken": "***")") && Logged("LogEvent 云控获取成功"));
  EXPECT_FALSE(Logged("top-secret"));
}

TEST_F(ServicesTest, TheSecondHostIsTriedAndThenTheLocalValuesStay) {
  // The dead first host accounts for one error in every row, and only the 404 adds a second. In
  // the row with "half" the name precedes the break in the text, yet it isn't applied: a file
  // counts as a whole or not at all. The token must stay out of the log even when the text around
  // it can't be parsed.
  const struct {
    Reply second;
    const char *appName, *line;
    size_t errors;
  } cases[] = {{{R"({"appName": "second"})"}, "second", "云控获取成功", 1},
               {{R"({"error": "no such file"})", 404}, "local", "云控获取失败", 2},
               {{"<html>"}, "local", "[RemoteConfig] Using local default values.", 1},
               {{R"({"appName": "half", "gravity": {"accessToken": "top-secret)"},
                "local",
                "Failed to deserialize data",
                1},
               {{R"({"gravity": {"accessToken": "top-secret)" + std::string(40'000, '!')},
                "local",
                "Failed to deserialize data",
                1}};
  for (const auto& [second, appName, line, errors] : cases) {
    Relaunch();
    Prepare();
    logLines.clear();
    secure.Answer(second);
    StartWithCdns(WebServer::kDeadHost, secure.Host());
    EXPECT_EQ(RemoteConfig::Instance()->appName, appName);
    EXPECT_TRUE(Orb::IsInitialized() && Logged(line)) << line;
    // The local custom entry is gone in all rows, even in those where the local app name stays.
    EXPECT_FALSE(Logged("top-secret") || RemoteConfig::Instance()->HasCustomData("local"));
    EXPECT_THAT(TakeErrors(),
                testing::AllOf(testing::SizeIs(errors),
                               testing::Each(HasSubstr("Failed to load RemoteConfig from https://"))));
  }
}

TEST_F(ServicesTest, AMalformedAddressSwitchesItsServiceOff) {
  // The first setting wants a bare host but gets a full address, and the second gets a host
  // without a scheme. Each costs one error and neither stops the start.
  SetServices(GroupAddress("aliCdnDomains", secure.Url()), ",", GroupAddress("logStoreUrls", "log.example"));
  StartUp();
  EXPECT_TRUE(Orb::IsInitialized());
  EXPECT_EQ(engine::Web::SentCount(), 0);
  EXPECT_EQ(TakeErrors().size(), 2);
}

TEST_F(ServicesTest, ARecordComesBackFromTheCloud) {
  // Acts as a store with a single slot: a POST fills it, and each reply returns the slot as a JSON
  // string, so the record is JSON text inside JSON.
  secure.Answer([kept = std::string()](const Request& request) mutable {
    if (request.method == "POST") kept = request.body;
    return Reply{Concat(R"({"errCode": 0, "errMsg": null, "data": )", engine::ToJsonText(kept), "}")};
  });
  StartWithStorage();
  EXPECT_EQ(Save("../x?", Score{5}), "saved");
  EXPECT_EQ(Load("../x?"), "5");
  // The key is escaped into one path segment, so its slash and dots can't lead to another folder.
  const std::string path = "/newstorage/greenhold/" + Orb::OpenId() + "/..%2Fx%3F";
  EXPECT_THAT(secure.Lines(), ElementsAre("POST " + path + R"( {"count":5})", "GET " + path));

  // With its quotes the text is 1002 bytes long, enough for the body to be packed.
  EXPECT_EQ(Save("long", std::string(1000, 'x')), "saved");
  EXPECT_EQ(secure.Requests().back().headers["Content-Encoding"], "gzip");
  EXPECT_EQ(secure.Requests().back().headers["Content-Type"], "application/json");
  EXPECT_EQ(Load("long"), "failed") << "another kind of record must not load";
  // These keys would change the path itself, so they fail before anything is sent. The requests
  // stay at 4, and the errors are these 6 and the one from loading "long".
  for (const char* key : {"", ".", ".."}) EXPECT_EQ(Save(key, Score{}) + Load(key), "failedfailed");
  EXPECT_EQ(secure.Requests().size(), 4);
  EXPECT_EQ(TakeErrors().size(), 7);
}

TEST_F(ServicesTest, TheCloudsFailuresAreFailuresAndGiveNoIdAway) {
  StartWithStorage();
  const std::string refusal = "not for " + Orb::OpenId() + " " + Orb::SessionKey();
  // A 500 is a failure here even with usable data. The first and last replies contain the player's
  // ids, which must be masked or left out wherever a reply is logged.
  const std::pair<Reply, const char*> cases[] = {
      {{R"({"errCode": 3, "errMsg": ")" + refusal + "\"}"}, "3-not for ***"},
      {{R"({"errCode": 4, "errMsg": ""})"}, "4-"},
      {{R"({"data": "{}"})", 500}, "HTTP/1.1 500"},
      {{""}, "the reply is empty"},
      {{refusal}, "Bad response from server: "}};
  for (const auto& [reply, why] : cases) {
    secure.Answer(reply);
    EXPECT_EQ(Save("k", Score{}) + Load("k"), "failedfailed") << why;
    EXPECT_THAT(TakeErrors(), testing::IsSupersetOf({HasSubstr(Concat("[CloudStorage] Save failed: ", why)),
                                                     HasSubstr("[CloudStorage] Load failed: ")}));
  }
  EXPECT_FALSE(Logged(Orb::OpenId()) || Logged(Orb::SessionKey()));
}

TEST_F(ServicesTest, ShareCountsChangeOnlyWithAGoodReply) {
  // Only the first reply sets the counts; the others must leave 2 and 9 alone, even the one that
  // brings data along with an error code. Just the unreadable page logs an error.
  const std::pair<Reply, const char*> cases[] = {
      {{R"({"errCode": 0, "errMsg": null, "data": {"daily": 2, "lifeTime": 9}, "more": 1})"}, "success 2 9"},
      {{R"({"errCode": 1, "data": {"daily": 5, "lifeTime": 5}})"}, "fail 2 9"},
      {{R"({"errCode": 0})"}, "fail 2 9"},
      {{"<html>"}, "fail 2 9"},
      {{"", 302, {{"Location", Concat("https://", WebServer::kDeadHost)}}}, "fail 2 9"}};
  StartWithStorage();
  Orb::SetOpenId("a&b#c");
  for (const auto& [reply, expected] : cases) {
    secure.Answer(reply);
    EXPECT_EQ(CountShares(), expected);
  }
  EXPECT_EQ(secure.Lines().at(0), "GET /share-count?appId=greenhold&openId=a%26b%23c");
  EXPECT_EQ(TakeErrors().size(), 1);
}

TEST_F(ServicesTest, OnlyAnotherPlayersShareIsReported) {
  SetServices(Address("storageUrl", secure.Url()));
  secure.Answer({R"({"errCode": 0})"});
  Cloudmere::Impl::Debugging::Implementation host;
  host.SetOpenId("me");
  // The player's own id, text that isn't JSON and JSON that is cut off are passed over, which
  // leaves one POST. The log shows only the last four letters of the id.
  for (const char* query :
       {R"({"from": "me"})", "from=you", R"({"from": "neighbour", cut)", R"({"from": "neighbour"})"})
    host.ReportEnterFromShare(query);
  Pass(0.1f);
  EXPECT_THAT(secure.Lines(),
              ElementsAre(R"(POST /share-count {"appId":"","openId":"me","from":"neighbour"})"));
  EXPECT_TRUE(Logged("[Orb] Bad share query: from=you"));
  EXPECT_TRUE(Logged("[Orb] Share enter reported: ***bour"));
  EXPECT_FALSE(Logged("neighbour")) << "the neighbour's open id must not be logged";
}

TEST_F(ServicesTest, AsShippedNoServiceIsAsked) {
  StartUp();
  EXPECT_EQ(CountShares(), "fail 0 0");
  EXPECT_EQ(Save("k", Score{}) + Load("k"), "failedfailed");
  // Without SetServices the calls still answer, each with a failure, and no request leaves the
  // game.
  EXPECT_THAT(TakeErrors(), testing::Each(HasSubstr("no address is set")));
  EXPECT_EQ(engine::Web::SentCount(), 0);
  EXPECT_EQ(Orb::LogStoreUrls().size(), 11);
}

}  // namespace
