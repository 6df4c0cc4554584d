#pragma once

// How a special order begins in the level. Both do nothing on an ordinary day.
class SpecLevelBehaviour {
 public:
  static void CheckRoomMasterDialogueContent();  // after GameTaskHandler::Launch
  static void CheckSpecLevelStart();             // the player has met the owner
};
