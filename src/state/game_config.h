// The switches that differ between builds and test sessions.
#pragma once

#include "framework/engine_names.h"

enum class EBuildType { APK, Video, Test, AutoTest, ArtBuild, WorldTest };
DESCRIBED_ENUM(EBuildType, APK, Video, Test, AutoTest, ArtBuild, WorldTest)

enum class ESwitchType { Open, Close };
DESCRIBED_ENUM(ESwitchType, Open, Close)

enum class EAreaJudgeType { Box, Cell, Color };
DESCRIBED_ENUM(EAreaJudgeType, Box, Cell, Color)

enum class EMainSceneType { World_Map, Meta_Staff };
DESCRIBED_ENUM(EMainSceneType, World_Map, Meta_Staff)

enum class TestGroup { A, B, C, D };
DESCRIBED_ENUM(TestGroup, A, B, C, D)

enum class FurnitureStyleGroup { A, B };
DESCRIBED_ENUM(FurnitureStyleGroup, A, B)

// The build type, and what is known about the device. A component of SceneCommon's object.
class GameConfig : public Component {
 public:
  static inline Ref<GameConfig> instance;
  static inline PerRun<std::optional<EBuildType>> buildTypeOfRun;  // given by --build; overrides buildType

  EBuildType buildType = EBuildType::APK;
  ESwitchType debug = ESwitchType::Close;
  EAreaJudgeType areaJudge = EAreaJudgeType::Cell;
  EMainSceneType mainSceneType = EMainSceneType::World_Map;
  bool isGoogleDevice = false;
  bool isLowDevice = false;
  bool EnablePaintPlane = true;

  // Whether debug shapes are drawn in the scene, such as paths and the cells to work on.
  static bool IsDebugOpen() { return instance && instance->debug == ESwitchType::Open; }
  bool IsGoogleDevice() const { return isGoogleDevice; }

  static void Describe(Type<GameConfig>& type);
  void OnWake() override;

 private:
  void JoinPixelGroup();
  void CheckLowDevice(std::string_view model);
};

class ABTestSetting : public Component {
 public:
  static inline Ref<ABTestSetting> instance;
  static inline PerRun<bool> IsCompleted;  // TestSwitchAB has been called
  static inline PerRun<::TestGroup> TestGroup{::TestGroup::A};
  // Group B gets the houses whose file names end in "_b".
  static inline PerRun<FurnitureStyleGroup> FurnitureStyle{FurnitureStyleGroup::B};
  // In hotel mode the player pays for a whole furniture group, and then chooses one of its variants.
  static inline PerRun<bool> IsHotelMode{true};
  static constexpr char ABTestKey[] = "NewIntTriggersAndTimers";

  ::TestGroup testGroup = ::TestGroup::A;
  FurnitureStyleGroup furnitureStyle = FurnitureStyleGroup::B;  // unused: the game reads FurnitureStyle

  static void TestSwitchAB();

  static void Describe(Type<ABTestSetting>& type);
  void OnWake() override;

 private:
  static inline PerRun<bool> isOriginal_{true};
};

// Switches for testing, off in normal play. The debug panel and the automatic run turn them on.
class GameTest {
 public:
  static inline PerRun<bool> s_isPlayAuto;  // the player's role works by itself
  static inline PerRun<bool> isGirlFriendSuper;
  static inline PerRun<float> girlFriendSuperSpdMultiplier{1};
  static inline PerRun<bool> isAutoRunDay;      // levels finish and collect their reward by themselves
  static inline PerRun<bool> isAuto100Percent;  // with isAutoRunDay: levels finish only when all work is done
};
