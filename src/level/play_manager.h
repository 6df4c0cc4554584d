#pragma once

#include "framework/engine_names.h"
#include "state/global_data.h"

class BaseStepClass;
class Src_BaseRoleControl;
class Src_Environment;
class Src_GardenLogic;
class Src_LevelNode;
class Src_PlayerControl;
class Src_VirtualCameraNode;
class View_GameUI;

// The phases of a day.
enum class DayPhase {
  Greeting,   // the owner of the house welcomes the player
  Work,       // also during a mini-game
  Finishing,  // the finish button was pressed: nothing new may begin
  Cheer,      // the player and the party celebrate
  Result,     // in a dinosaur park it follows the work directly, without Cheer
  Leaving,
};

// Builds the level, and updates its step and its roles while the game is started and not paused.
class PlayManager : public Component {
 public:
  static inline Ref<PlayManager> instance;

  EnumGameStepType& currentStepType = GlobalData::currentStepType;
  Ref<BaseStepClass> currentStepClass;  // null in a mini-game and if the kind of work has no step
  Ref<SceneObject> playerObj;
  Ref<View_GameUI> gameUI;
  Ref<Src_PlayerControl> player;
  Ref<Src_VirtualCameraNode> cameraNode;
  Ref<Src_Environment> environment;
  std::vector<Ref<Src_LevelNode>> levelLogic;  // the rooms; empty unless the work is done room by room
  Ref<Src_GardenLogic> gardenLogic;
  bool touchOnce = false;  // the joystick has been moved in this level

  std::optional<int> RoomOf(const Src_BaseRoleControl& role) const;  // index of the role's room in levelLogic

  void InitChapter();
  void InitRooms();     // fills levelLogic; InitChapter calls it for work in rooms
  void InitRoleData();  // call it again after an upgrade
  void PlayGameBGM();
  void Clear();
  void Restart();  // starts the day again, unless it is over
  DayPhase Phase() const;
  bool IsWorkOver() const { return Phase() > DayPhase::Work; }  // also after a tap on the finish button
  BaseStepClass* WorkingStep() const;  // the current step; null once it has succeeded

  void OnWake() override;
  void OnFrame() override;
  void OnPhysicsStep() override;
  void OnDebugGui() override;

 private:
  void InitChapterObject();
  void BuildPlot();
  void CreatePlayer();
  void InitData();
  void InitStep();
  void StartGame();
  void SkipLevel();
};
