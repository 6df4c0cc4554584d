#pragma once

#include "level/roles/role_tools.h"

class RoleToolsLogic;

// The tools that a role uses now, on foot or on the cart, and the effects of skills on it.
class RoleToolsData : public Component, public RoleTools {
 public:
  virtual void InitTools(RoleToolsLogic* tools, bool needHideLastField);  // all tools are hidden afterwards
  virtual void BindFieldTools(RoleToolsLogic* tools);
  virtual void ChangeRoleMaterial();  // glows while 属性提升 runs
  void PlayFX();                      // of the skill that is just being used
  void HideAllObj();

  Ref<SceneObject> shovelGrassLand, addGrassLand;
  Ref<SceneObject> propertyUpParticle, recoverParticle, supplyParticle;  // none until first shown
  Ref<SceneObject> KuoDaParticle;
  Ref<SceneObject> backRack;  // what a stack on the back rests on; may be none

  static void Describe(Type<RoleToolsData>& type);
  void OnWake() override { AddRecycleTrigger(); }

 private:
  Ref<SceneObject> Effect(Ref<SceneObject>& kept, std::string_view name);
};
