#pragma once

#include "level/roles/role_tools.h"

class RoleToolsLogic;

// The tools that a role uses now, on foot or on the cart, and the effects that skills show on the role.
class RoleToolsData : public Component, public RoleTools {
 public:
  virtual void InitTools(RoleToolsLogic* tools, bool needHideLastField);  // all tools are hidden afterwards
  virtual void BindFieldTools(RoleToolsLogic* tools);
  virtual void ChangeRoleMaterial();  // shows an effect while 属性提升 runs
  void PlayFX();                      // shows the effect of the skill that is being used right now
  void HideAllObj();

  Ref<SceneObject> shovelGrassLand, addGrassLand;
  Ref<SceneObject> propertyUpParticle, recoverParticle, supplyParticle;  // null until first shown
  Ref<SceneObject> KuoDaParticle;
  Ref<SceneObject> backRack;  // holds a stack on the back; may be null

  static void Describe(Type<RoleToolsData>& type);
  void OnWake() override { AddRecycleTrigger(); }

 private:
  Ref<SceneObject> Effect(Ref<SceneObject>& kept, std::string_view name);
};
