#pragma once

#include "framework/engine_names.h"

enum class ShareStates { Share, RecordStart, RecordeEnd };

// The state of the mini-game host's reward buttons during a run.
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
