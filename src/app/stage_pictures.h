#pragma once

#include <string>

#include "framework/engine_names.h"

// Takes the pictures that open and close the saved day, on three screens, and ends the game. The work is left
// undone: it has to complete itself.
class StagePictures : public Component {
 public:
  static void Begin(std::string folder);  // which must exist

 private:
  Routine Take();
  Routine Shoot(const char* moment);

  std::string folder_;
};
