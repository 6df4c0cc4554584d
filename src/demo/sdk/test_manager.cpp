/*
 * Starts the SDK for the demo scene and keeps its menu of test panels. Each panel is stored under
 * its title, and a menu item with the same text brings it up, hiding the one shown before. The
 * manager makes itself available through a shared instance before waiting for the SDK, so panels
 * can be created while the SDK is still starting. Session and share handlers are registered once
 * the SDK is ready.
 */
#include "demo/sdk/test_manager.h"

#include "engine/assets/describe.h"
#include "engine/interface/text.h"
#include "engine/net/web.h"
#include "sdk/dev_log.h"
#include "sdk/extensions.h"
#include "sdk/orb.h"

namespace Cloudmere::Demo {
namespace {

constexpr bool kRunsInBackground = false;  // the engine pauses when the window loses the focus

void Say(const auto&... pieces) { DevLog::Log("[TestManager] ", pieces...); }

}  // namespace

Routine TestManager::StartUp() {
  Say("RunInBackground: ", kRunsInBackground);
  *Instance = this;
  Say("Invoking Orb.InitAsync");
  // The calls below use the SDK, so they stay behind this await.
  co_await Orb::InitAsync();
  Orb::OnEnterFromShare([](const TextMap& query) {
    Say("Enter from share event handler. query : ", JsonExtension::Serialize(query));
  });
  Say("Orb.InitAsync has returned");
  Orb::OnHide([] { Say("Lifecycle OnHide"); });
  Orb::GetShareCount(
      [] { Say("Got share count: daily=", Orb::DailyShareCount(), " lifetime=", Orb::LifeTimeShareCount()); },
      [] { Say("Failed to get share count."); });
  // Registered before the session check, so that the login started by a failed check finds the
  // handler in place. The token is kept for OnDestroy to remove it.
  sessionKeyToken_ = Orb::OnGetSessionKey(OnGetSessionKey);
  Orb::CheckSession([] { Say("CheckSession success :***"); }, [] { Orb::Login(true); });
}

void TestManager::OnDestroy() { Orb::OffGetSessionKey(sessionKeyToken_); }

void TestManager::OnGetSessionKey() { Say("CheckSession login again finish, session : ***"); }

Panel* TestManager::CreateTest(const std::string& title) {
  Panel* panel = Make<Panel>(panelTemplate, testContainer);
  panel->SetTitle(title);
  AddTest(panel);
  return panel;
}

// The title serves as object name, key and menu label, so it must be set before this call and be
// unique. With two panels of one title, the later replaces the earlier in the map, and both menu
// items open the later.
void TestManager::AddTest(Panel* panel) {
  panel->Object()->name = panel->Title();
  panel->Object()->SetActive(false);
  tests[panel->Title()] = panel->Object();
  Make<MenuItem>(menuItemTemplate, menuContainer)->Setup(panel->Title());
}

void TestManager::ShowTest(const std::string& label) {
  // Hide first, then show. When the label is that of the current panel, the reverse order would
  // leave it hidden. Before the first choice there is no panel to hide.
  if (currentTest) currentTest->SetActive(false);
  currentTest = tests.Get(label);
  currentTest->SetActive(true);
}

// Reads a record and writes it out again, with text outside ASCII and a list, so the log shows
// whether both survive.
void TestManager::TestJson() {
  const auto record = JsonExtension::Deserialize<JsonTest>(R"({"name": "你好", "numbers": [1, 2, 3]})");
  DevLog::Log("JSON: ", JsonExtension::Serialize(record));
}

// Takes the URL by value because the routine still needs it after the await, when a caller's
// string may be gone.
Routine TestManager::Request(std::string url) {
  const engine::WebReply reply = co_await engine::Web::Send({.url = url});
  // Success is tested first, so "error status" means that a reply came but wasn't a success, and
  // "no reply" that none came.
  const char* result = reply.IsSuccess() ? "success" : reply.HasArrived() ? "error status" : "no reply";
  Say(url, " status: ", reply.status, " error: ", reply.error, " result: ", result,
      " bytes: ", reply.body.size(), " text: ", reply.body);
}

void TestManager::JsonTest::Describe(Type<JsonTest>& type) {
  type.Fields<&JsonTest::name, &JsonTest::numbers>();
}

void TestManager::Describe(Type<TestManager>& type) {
  type.Fields<&TestManager::testContainer, &TestManager::menu, &TestManager::menuContainer,
              &TestManager::menuItemTemplate, &TestManager::panelTemplate>();
  type.Calls<&TestManager::OnMenuButtonClick, &TestManager::HideMenu>();
}

const std::string& MenuItem::Label() const { return labelText->GetText(); }

void MenuItem::Setup(const std::string& label) {
  labelText->SetText(label);
  Object()->name = label;
}

void MenuItem::OnClick() {
  DevLog::Log("[MenuItem] OnClick: ", Label());
  (*TestManager::Instance)->ShowTest(Label());
  (*TestManager::Instance)->HideMenu();
}

void MenuItem::Describe(Type<MenuItem>& type) {
  type.Fields<&MenuItem::labelText>();
  type.Calls<&MenuItem::OnClick>();
}

}  // namespace Cloudmere::Demo

DESCRIBED(Cloudmere::Demo::TestManager);
DESCRIBED(Cloudmere::Demo::MenuItem);
