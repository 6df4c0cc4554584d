#include "level/roles/ground_tool.h"

#include "engine/assets/describe.h"
#include "level/roles/src_base_role_control.h"

DESCRIBED(GroundTool);

void GroundTool::LetGo(const Src_BaseRoleControl& worker) { Object()->SetParent(worker.Object()->Parent()); }
