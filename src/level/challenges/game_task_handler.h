#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "framework/engine_names.h"
#include "level/challenges/game_task_type.h"

struct OpenParams_GameTask;
struct 步骤对应倍率表_Entity;

// One kind of challenge. Its functions are called in this order.
class IGameTaskLaunchCom : public Component {
 public:
  virtual void InitTaskData() = 0;  // to cancel, calls GameTaskHandler::SetLaunchComNull and destroys itself
  virtual void AddView() = 0;
  // Shows what the challenge is about, then calls `afterHandle` once.
  virtual void CameraHandle(std::function<void()> afterHandle) = 0;
  virtual void ViewLogicBegin() = 0;  // from now on the challenge can be won or lost
};

// Maps a name in the level table's `task_type` to its class.
struct GameTaskLaunchComAttribute {
  template <std::derived_from<IGameTaskLaunchCom> T>
  static GameTaskLaunchComAttribute Of(std::string_view name) {
    return {name, &engine::kClassOf<T>};
  }

  std::string_view taskTypeStr;
  const engine::ComponentClass* launchCom;
};

// Today's challenge from the owner of the house, if any. Reached through LaunchComs::GetCom.
class GameTaskHandler : public Component {
 public:
  struct GameTaskData {
    float percent = 0;  // the progress to reach within a time limit, 0 to 1
    int giftId = 0;
    int giftNum = 0;
    std::string roomMasterDialogueContent;
  };

  static PerRun<std::vector<GameTaskLaunchComAttribute>> kinds;

  void Launch();     // call it while the day's work is set up
  void LaucnTask();  // shows the challenge, then gives the player control; does nothing in a dinosaur park
  void AfterPlayerGetControll();

  void SetRoomMasterDialogueContent(std::string text) { _data.roomMasterDialogueContent = std::move(text); }
  void SetGameTaskComplete() { needSendToMeta = true; }
  void SetGameTaskFailed() { needSendToMeta = false; }

  // Read from the running level's handler. Without one, op_gameTask throws, and data returns blank data.
  static const OpenParams_GameTask* op_gameTask();
  static GameTaskData data();
  static void SetLaunchComNull();

  Ref<IGameTaskLaunchCom> gameTaskLaunchCom;  // null on a day without a challenge
  bool needSendToMeta = false;  // whether the challenge counts as won; the result view then pays its gift

  static void Describe(Type<GameTaskHandler>& type);
  void OnDestroy() override;

 private:
  void InitGameTaskData();
  void AddLaunchCom();
  void HandOverControl();

  std::shared_ptr<OpenParams_GameTask> _op_gameTask;
  GameTaskData _data;
};

class GameTaskTools {
 public:
  static std::string SetContentRed(std::string_view text);  // colours the text in {braces}
  static const 步骤对应倍率表_Entity& StepRow();            // today's row, with what the owner says

  // Calls `lookAtIt`, which must turn the camera to the flowers or the dog. After `seconds`, turns the camera
  // back to the player, then calls `afterwards`.
  static Routine ShowSubject(std::function<void()> lookAtIt, float seconds, std::function<void()> afterwards);
};
