#pragma once

#include "framework/engine_names.h"

enum class ShareStates { Share, RecordStart, RecordeEnd };

// The state that the buttons for the host's rewards (views/host_rewards) share until the game ends.
class MiniGameTool : public Component {
 public:
  static Ref<MiniGameTool> Instance();

  void CheckDate();  // sets HasTodayGotGift if the last gift was collected today

  ShareStates shareState = ShareStates::Share;
  bool isEnterFromSidebar = false;
  bool isEnterFromDesktop = false;
  bool HasTodayGotGift = false;
  bool isEnterFromCollect = false;

 private:
  void OnWake() override;
};
