#pragma once

// Writes RoleData and the running skills into the level's player. Call it whenever one of them has changed.
class PlayerPropertiesWriter {
 public:
  static void UpdatePlayerSpeed();
  static void UpdatePlayerCapacity();  // also updates the strength
  static void UpdatePlayerAppearance();
};
