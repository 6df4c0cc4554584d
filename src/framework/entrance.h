#pragma once

#include <string>

#include "framework/engine_names.h"

// Boots the framework from any scene that contains it, and loads all assets with the label "default".
class Entrance : public Component {
 public:
  static void Describe(Type<Entrance>& type);

  void testEvent(int a, std::string b);
  void testEvent2(int a, std::string b);

  void OnStart() override;

 private:
  void loadedCompleted();
};
