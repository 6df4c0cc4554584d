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
// An error in the log fails the test, unless the test takes it with TakeErrors. A Watcher also logs errors
// for things that would bother a player.
// A failed ASSERT_ ends the test, also from inside a helper or a callback of the engine.
class GameTestBase : public testing::Test {
 protected:
  static constexpr float kFrame = engine::kLongestGameFrame;

  GameTestBase();
  ~GameTestBase() override;

  void Frames(int count = 1, float seconds = kFrame);
  void RunFor(float seconds);
  [[nodiscard]] bool RunUntil(const std::function<bool()>& done, float maxSeconds = 10);
  static constexpr float kMaxLoadSeconds = 20;  // until a house, a level or the map is loaded

  void OpenScene(std::string_view name);          // loads the scene, and plays a frame to wake it
  SceneObject* Spawn(std::string_view nodeJson);  // an awake copy of this template

  // Finger input, in pixels from the lower left. Each call plays one frame, and Tap plays two.
  void Press(Vec2 position);
  void DragTo(Vec2 position);
  void Release();
  void Tap(Vec2 position);
  // Taps a control wherever a finger can reach it. Does nothing and returns false if the control is hidden,
  // covered or not interactable. A name means the first control of that name that can be reached; "popup/ok"
  // is an "ok" anywhere inside "popup".
  [[nodiscard]] bool TapOn(SceneObject* control);
  [[nodiscard]] bool TapOn(std::string_view name);
  void TapBoth(std::string_view one, std::string_view other);  // with two fingers that lift in the same frame

  // Both take effect in the next frame.
  void HoldKey(std::string_view key);
  void ReleaseKey(std::string_view key);

  // The desktop's fake adverts: set their `outcome`, or replace them with Host::SetApplication.
  engine::DesktopAdverts& Adverts();

  void Quit();
  void Relaunch();  // resets all static state and keeps the files

  bool Logged(std::string_view piece) const;  // whether any line contains this, whatever its level
  static int Sounds(std::string_view piece);  // how many audible sounds have this in their names
  std::vector<std::string> TakeErrors();

  std::filesystem::path dataFolder;
  std::vector<std::string> logLines;
  std::optional<engine::Engine> game;

 private:
  void Launch();
  void ReportErrors() const;

  std::vector<std::string> errors_;
};

// Changes the save so that no story or task interrupts the test. Every test begins like this.
void SaveAllAsSeen();
// For tests of stories or tasks: undo SaveAllAsSeen, so that play begins with the first one. Progress that
// the test itself has saved is kept. Call SaveTasksAsNew right after a launch.
void SaveStoriesAsNew();
void SaveTasksAsNew();

// Counts this thread's heap allocations while the code runs. Log lines are off meanwhile.
int CountAllocations(const std::function<void()>& code);
bool AllocationsAreCounted();  // false without sanitizers: every count is then 0

// Forks. The child runs the code and exits: with 0, or with 1 if an expectation failed or the code threw.
pid_t RunInChild(const std::function<void()>& code);

// If GREENHOLD_PICTURES names a folder, tests save pictures there for people to look at.
bool PicturesAreKept();
void KeepPicture(std::string_view name);  // does nothing unless PicturesAreKept()

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
