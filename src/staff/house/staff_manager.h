#pragma once

#include "framework/vela/singleton.h"

// The hub of the staff house's scene.
class StaffManager : public SingletonBehaviour<StaffManager> {
 public:
  void Init();  // called by the scene's entry object once the house's files are loaded
};
