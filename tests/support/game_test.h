#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/engine.h"
#include "engine/host/desktop_adverts.h"
#include "framework/engine_names.h"

// The engine without a window, in an empty scene, with the shipped content and a data folder of its own.
// Clocks follow the frames (see Time::Script) and random numbers are seeded (see Random::Script).
// The device is a good phone with a screen of 1080 x 1920 (see Device::Info, Screen::SetSize).
// An error line that the test doesn't take with TakeErrors fails it.
// In whatever is played a watcher (see Watcher) writes one for what a player would mind.
// A failed ASSERT_ ends the test, also from inside a helper or a callback of the engine.
class GameTestBase : public testing::Test {
 protected:
  static constexpr float kFrame = engine::kLongestGameFrame;

  GameTestBase();
  ~GameTestBase() override;

  void Frames(int count = 1, float seconds = kFrame);
  void RunFor(float seconds);
  [[nodiscard]] bool RunUntil(const std::function<bool()>& done, float maxSeconds = 10);
  static constexpr float kMaxLoadSeconds = 20;  // until a house, a level or the map stands

  void OpenScene(std::string_view name);          // loads it and plays the frame at whose end it wakes
  SceneObject* Spawn(std::string_view nodeJson);  // a copy of this template, awake

  // The finger, in pixels from the lower left. Each plays one frame; a tap plays two.
  void Press(Vec2 position);
  void DragTo(Vec2 position);
  void Release();
  void Tap(Vec2 position);
  // On a control, wherever a finger can reach it. False, and nothing happens, when it is hidden, covered or
  // not interactable. By name: the first active one that can be reached; "popup/ok" is an "ok" somewhere in
  // "popup".
  [[nodiscard]] bool TapOn(SceneObject* control);
  [[nodiscard]] bool TapOn(std::string_view name);
  void TapBoth(std::string_view one, std::string_view other);  // with two fingers, lifted in the same frame

  // They count from the next frame on.
  void HoldKey(std::string_view key);
  void ReleaseKey(std::string_view key);

  // The desktop's stand-in: set its `outcome`, or put another in its place with Host::SetApplication.
  engine::DesktopAdverts& Adverts();

  void Quit();
  void Relaunch();  // all static state fresh, the same files

  bool Logged(std::string_view piece) const;  // in any line, of any level
  static int Sounds(std::string_view piece);  // so many are heard now with that in their names
  std::vector<std::string> TakeErrors();

  std::filesystem::path dataFolder;
  std::vector<std::string> logLines;
  std::optional<engine::Engine> game;

 private:
  void Launch();

  std::vector<std::string> errors_;
};

// The save with which each test begins: no story and no task is left to come in between.
void SaveAllAsSeen();
// For tests that want them: the first is the next, unless the save says otherwise. Tasks right after a
// launch.
void SaveStoriesAsNew();
void SaveTasksAsNew();

// How often this thread asks the heap for memory while the code runs. Log lines are off meanwhile.
int CountAllocations(const std::function<void()>& code);
bool AllocationsAreCounted();  // not in a build without sanitizers, which reads 0

// Forks. The child runs the code and exits: with 0, or with 1 if an expectation failed or the code threw.
pid_t RunInChild(const std::function<void()>& code);

// With GREENHOLD_PICTURES naming a folder, tests leave pictures there for a person to look at.
bool PicturesAreKept();
void KeepPicture(std::string_view name);  // does nothing otherwise

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
