#include "support/game_test.h"

#include <sanitizer/allocator_interface.h>
#include <unistd.h>

#include "app/types.h"
#include "engine/assets/template.h"
#include "engine/scene/scenes.h"

namespace {

thread_local int* allocationCounter = nullptr;

std::filesystem::path FreshFolder() {
  std::string pattern = std::filesystem::temp_directory_path() / "greenhold-test-XXXXXX";
  return mkdtemp(pattern.data());
}

}  // namespace

GameTestBase::GameTestBase() : dataFolder(FreshFolder()) {
  engine::SetLogVerbose(true);
  engine::SetLogSink([this](engine::LogLevel level, std::string_view line) {
    logLines.emplace_back(line);
    if (level == engine::LogLevel::Error) errors_.emplace_back(line);
  });
  Launch();
}

GameTestBase::~GameTestBase() {
  Quit();
  engine::SetLogSink(nullptr);
  std::filesystem::remove_all(dataFolder);
  for (const std::string& error : errors_) ADD_FAILURE() << "error in the log: " << error;
}

void GameTestBase::Launch() {
  game.emplace(engine::Settings{.dataFolder = dataFolder, .types = GameTypes()});
}

void GameTestBase::Quit() { game.reset(); }

void GameTestBase::Relaunch() {
  Quit();
  Launch();
}

void GameTestBase::Frames(int count, float seconds) {
  for (int i = 0; i < count; ++i) game->GameFrame(seconds);
}

void GameTestBase::RunFor(float seconds) { Frames(RoundToInt(seconds / kFrame)); }

bool GameTestBase::RunUntil(const std::function<bool()>& done, float mostSeconds) {
  for (int left = RoundToInt(mostSeconds / kFrame); !done(); --left) {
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
  const engine::Place place{.file = "spawned.prefab"};
  const auto json = engine::ParseJson(nodeJson, place);
  return json ? Copy(engine::ReadTemplate(*json, place)) : nullptr;
}

bool GameTestBase::Logged(std::string_view piece) const {
  return std::ranges::any_of(logLines,
                             [&](const std::string& line) { return line.find(piece) != line.npos; });
}

std::vector<std::string> GameTestBase::TakeErrors() { return std::exchange(errors_, {}); }

int CountAllocations(const std::function<void()>& code) {
  // The sanitizer sees malloc as well as new, so the libraries are counted too.
  [[maybe_unused]] static const int hooked = __sanitizer_install_malloc_and_free_hooks(
      [](const volatile void*, size_t) {
        if (allocationCounter) ++*allocationCounter;
      },
      [](const volatile void*) {});
  int count = 0;
  engine::SetLogVerbose(false);
  allocationCounter = &count;
  code();
  allocationCounter = nullptr;
  engine::SetLogVerbose(true);
  return count;
}
