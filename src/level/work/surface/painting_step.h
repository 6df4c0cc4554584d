#pragma once

#include "level/work/base_step_class.h"
#include "level/work/surface/painting_role.h"

// Work whose people each have a PaintingRole. What happens to the step it passes on to them.
class PaintingStep : public BaseStepClass {
 public:
  RoleTable<PaintingRole> m_rolePaintDic;  // a step's InitRole adds its own kind

  void SelfUpdate() override;
  void SelfFixedUpdate() override;
  void SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) override;
  void SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) override;
  void ArrowUpdate() override;
  void AIUpdate() override;
};
