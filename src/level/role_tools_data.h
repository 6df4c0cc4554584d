#pragma once

#include "framework/engine_names.h"

// The tools that a role shows, and the effects of skills on it.
class RoleToolsData : public Component {
 public:
  void ChangeRoleMaterial();  // glows while 属性提升 runs
  void PlayFX();              // of the skill that is just being used

  Ref<SceneObject> model;

 private:
  SceneObject* Effect(Ref<SceneObject>& kept, std::string_view name);

  Ref<SceneObject> boostFx_, recycleFx_, waterFx_;
};
