#pragma once

#include "level/work/base_step_class.h"
#include "level/work/surface/painting_role.h"

// Work for which each worker has a PaintingRole. The step passes its own callbacks on to these roles.
class PaintingStep : public BaseStepClass {
 public:
  RoleTable<PaintingRole> m_rolePaintDic;  // filled by each step's InitRole

  void SelfUpdate() override;
  void SelfFixedUpdate() override;
  void SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) override;
  void SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) override;
  void ArrowUpdate() override;
  void AIUpdate() override;
};
