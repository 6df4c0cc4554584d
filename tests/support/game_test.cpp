#include "support/game_test.h"

#include <sanitizer/allocator_interface.h>
#include <unistd.h>

#include <mutex>
#include <set>
#include <thread>

#include "app/types.h"
#include "app/watcher.h"
#include "engine/assets/template.h"
#include "engine/audio/mixer.h"
#include "engine/host/device.h"
#include "engine/host/display.h"
#include "engine/input/input.h"
#include "engine/interface/pointer.h"
#include "engine/scene/scenes.h"
#include "engine/storage/saves.h"
#include "sdk/adverts/ferrow_sdk_listener.h"
#include "state/save/staff_save_data.h"
#include "support/frame_budget.h"
#include "support/tables.h"

#pragma weak __sanitizer_install_malloc_and_free_hooks  // a build without sanitizers counts nothing

namespace {

const char* const kPictureFolder = std::getenv("GREENHOLD_PICTURES");

constexpr size_t kShownErrors = 10;
constexpr int kLastStory = 4;  // the last story that starts by itself
using CollectedTasks = OrderedMap<int, std::vector<std::string>>;

thread_local int* allocationCounter = nullptr;

// Ends a test at a failed ASSERT_, also from inside a helper. Only throws where the exception is caught: on
// the test's own thread, and not while GoogleTest reports an exception that a test has thrown.
class FatalFailuresThrow : public testing::EmptyTestEventListener {
  void OnTestPartResult(const testing::TestPartResult& result) override {
    if (result.fatally_failed() && std::this_thread::get_id() == testThread_ && !std::current_exception())
      throw testing::AssertionException(result);
  }

  const std::thread::id testThread_ = std::this_thread::get_id();
};

// Counts allocations and silences the log until it is destroyed, even if the code throws.
class AllocationCounter {
 public:
  explicit AllocationCounter(int& count) {
    engine::SetLogVerbose(false);
    allocationCounter = &count;
  }
  AllocationCounter(const AllocationCounter&) = delete;
  ~AllocationCounter() {
    allocationCounter = nullptr;
    engine::SetLogVerbose(true);
  }
};

std::filesystem::path FreshFolder() {
  std::string pattern = std::filesystem::temp_directory_path() / "greenhold-test-XXXXXX";
  return mkdtemp(pattern.data());
}

}  // namespace

GameTestBase::GameTestBase() : dataFolder(FreshFolder()) {
  // The first test adds this listener, so that it comes after the listener that prints failures.
  static std::once_flag isListening;
  std::call_once(isListening,
                 [] { testing::UnitTest::GetInstance()->listeners().Append(new FatalFailuresThrow); });
  engine::SetLogVerbose(true);
  engine::SetLogSink([this](engine::LogLevel level, std::string_view line) {
    logLines.emplace_back(line);
    if (level == engine::LogLevel::Error) errors_.emplace_back(line);
  });
  Launch();
  SaveAllAsSeen();
}

GameTestBase::~GameTestBase() {
  Quit();
  engine::SetLogSink(nullptr);
  std::filesystem::remove_all(dataFolder);
  ReportErrors();
}

void GameTestBase::Launch() {
  game.emplace(engine::Settings{.dataFolder = dataFolder, .types = GameTypes()});
  engine::DeviceInfo& device = engine::Device::Info();
  device.model = "Test phone";
  device.memoryMegabytes = device.graphicsMemoryMegabytes = 8192;
  device.processorCount = 8;
  device.graphicsVendorId = 0;
  device.networkReachable = true;
  engine::Host::SetApplication(std::make_unique<engine::DesktopAdverts>(FerrowSDKListener::kObjectName));
  Watcher::Begin();
}

void GameTestBase::Quit() { game.reset(); }

void GameTestBase::Relaunch() {
  Quit();
  Launch();
}

void GameTestBase::Frames(int count, float seconds) {
  for (int i = 0; i < count; ++i) {
    game->GameFrame(seconds);
    FrameBudget::CountFrame();
    // An ASSERT_ has failed in a callback, and the engine has caught the exception that should end the test.
    if (HasFatalFailure())
      throw testing::AssertionException({testing::TestPartResult::kFatalFailure, "", 0, ""});
  }
}

void GameTestBase::RunFor(float seconds) { Frames(RoundToInt(seconds / kFrame)); }

bool GameTestBase::RunUntil(const std::function<bool()>& done, float maxSeconds) {
  for (int left = RoundToInt(maxSeconds / kFrame); !done(); --left) {
    if (left == 0) return false;
    Frames();
  }
  return true;
}

void GameTestBase::OpenScene(std::string_view name) {
  engine::LoadScene(name);
  Frames();
}

SceneObject* GameTestBase::Spawn(std::string_view nodeJson) {
  const engine::JsonPlace place{.file = "spawned.prefab"};
  const auto json = engine::ParseJson(nodeJson, place);
  return json ? Copy(engine::ReadTemplate(*json, place)) : nullptr;
}

void GameTestBase::Press(Vec2 position) {
  engine::Input::FeedTouch({.phase = engine::TouchPhase::Down, .position = position});
  Frames();
}

void GameTestBase::DragTo(Vec2 position) {
  engine::Input::FeedTouch({.phase = engine::TouchPhase::Move, .position = position});
  Frames();
}

void GameTestBase::Release() {
  engine::Input::FeedTouch({.phase = engine::TouchPhase::Up, .position = engine::Input::PointerPosition()});
  Frames();
}

void GameTestBase::Tap(Vec2 position) {
  Press(position);
  Release();
}

bool GameTestBase::TapOn(SceneObject* control) {
  const std::optional<Vec2> point = engine::TapPointOf(control);
  if (point) Tap(*point);
  return point.has_value();
}

bool GameTestBase::TapOn(std::string_view name) { return TapOn(engine::FindControl(name)); }

void GameTestBase::TapBoth(std::string_view one, std::string_view other) {
  const std::optional<Vec2> points[] = {engine::TapPointOf(engine::FindControl(one)),
                                        engine::TapPointOf(engine::FindControl(other))};
  ASSERT_TRUE(points[0] && points[1]) << one << ", " << other;
  for (const auto phase : {engine::TouchPhase::Down, engine::TouchPhase::Up}) {
    for (const int finger : {0, 1})
      engine::Input::FeedTouch({.id = finger, .phase = phase, .position = *points[finger]});
    Frames();
  }
}

void GameTestBase::HoldKey(std::string_view key) { engine::Input::FeedKey(key, true); }
void GameTestBase::ReleaseKey(std::string_view key) { engine::Input::FeedKey(key, false); }

engine::DesktopAdverts& GameTestBase::Adverts() {
  return dynamic_cast<engine::DesktopAdverts&>(*engine::Host::Application());
}

bool GameTestBase::Logged(std::string_view piece) const {
  return std::ranges::any_of(logLines,
                             [&](const std::string& line) { return line.find(piece) != line.npos; });
}

int GameTestBase::Sounds(std::string_view piece) {
  return std::ranges::count_if(engine::Mixer::Audible(), [&](const engine::AudibleSound& sound) {
    return sound.name.find(piece) != std::string::npos;
  });
}

// A mistake in a file that many others use can log thousands of errors, so this reports only some of them.
void GameTestBase::ReportErrors() const {
  std::set<std::string_view> different;
  for (const std::string& error : errors_) {
    if (different.insert(error).second && different.size() <= kShownErrors)
      ADD_FAILURE() << "error in the log: " << error;
  }
  if (different.size() > kShownErrors)
    ADD_FAILURE() << "and " << different.size() - kShownErrors << " other errors in the log";
}

std::vector<std::string> GameTestBase::TakeErrors() { return std::exchange(errors_, {}); }

void SaveAllAsSeen() {
  StaffSaveData::File().Set(StaffConst::Key_Staff_Current_Story, std::vector{kLastStory + 1, 0});
  CollectedTasks collected;
  collected[LastId("任务表")] = {};
  StaffSaveData::File().Set(StaffConst::Key_Staff_Completed_Task_List, collected);
}

void SaveStoriesAsNew() {
  if (StaffSaveData::CurStoryData().front() > kLastStory) StaffSaveData::SetStoryStatus(1, 0);
}

void SaveTasksAsNew() {
  auto collected = StaffSaveData::File().Get<CollectedTasks>(StaffConst::Key_Staff_Completed_Task_List);
  collected.Remove(LastId("任务表"));
  StaffSaveData::File().Set(StaffConst::Key_Staff_Completed_Task_List, collected);
}

int CountAllocations(const std::function<void()>& code) {
  // The sanitizer sees malloc as well as new, so the libraries are counted too.
  const auto onMalloc = [](const volatile void*, size_t) {
    if (allocationCounter) ++*allocationCounter;
  };
  static bool hooked = false;
  if (!std::exchange(hooked, true) && AllocationsAreCounted()) {
    __sanitizer_install_malloc_and_free_hooks(onMalloc, [](const volatile void*) {});
  }
  int count = 0;
  const AllocationCounter counter(count);
  code();
  return count;
}

bool AllocationsAreCounted() { return __sanitizer_install_malloc_and_free_hooks != nullptr; }

pid_t RunInChild(const std::function<void()>& code) {
  const pid_t child = fork();
  if (child != 0) return child;
  const testing::TestResult& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
  const int failuresBefore = result.total_part_count();
  try {
    code();
  } catch (const testing::AssertionException&) {  // printed already
  } catch (const std::exception& failure) {
    ADD_FAILURE() << failure.what();
  }
  _exit(result.total_part_count() > failuresBefore);  // or the child would go on with the other tests
}

bool PicturesAreKept() { return kPictureFolder != nullptr; }

void KeepPicture(std::string_view name) {
  if (!PicturesAreKept()) return;
  engine::Display::SaveScreenshot(Concat(kPictureFolder, "/", name, ".png"));
  // The screenshot has released some resources. Recreate them now, or FrameBudget would count their cost
  // against the next frame.
  for (int frame = 0; frame < 2; ++frame) engine::Display::DrawDry();
}
