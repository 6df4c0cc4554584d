/*
 * Keeps a list of the enabled tools, in which a worker's own tool is found by its place in the
 * scene tree, and detaches that tool from the worker. HeldBy has to come before LetGo, which takes
 * the tool out of the worker's tree.
 */
#include "level/roles/ground_tool.h"

#include "engine/assets/describe.h"
#include "engine/routines/tween.h"
#include "engine/scene/active_list.h"
#include "level/roles/src_base_role_control.h"

namespace {
constexpr float kPutDownSeconds = 0.25f;
using Tools = engine::ActiveList<GroundTool>;
}  // namespace

void GroundTool::Describe(Type<GroundTool>& type) { type.Fields<&GroundTool::restHeight>(); }
DESCRIBED(GroundTool);

void GroundTool::OnEnable() { Tools::Add(this); }
void GroundTool::OnDisable() { Tools::Remove(this); }

GroundTool* GroundTool::HeldBy(const Component& worker) {
  const auto isHis = [&](const GroundTool* tool) { return tool->Object()->IsWithin(worker.Object()); };
  const auto found = std::ranges::find_if(Tools::All(), isHis);
  return found == Tools::All().end() ? nullptr : *found;
}

void GroundTool::LetGo(const Src_BaseRoleControl& worker) {
  Object()->SetParent(worker.Object()->Parent());
  if (restHeight == 0) return;
  // The height counts from the worker's position: at y = 1.2, a restHeight of 0.3 puts the tool at
  // 1.5.
  const Vec3 place = Flat(Object()->Position()) + kUp * (worker.Object()->Position().y + restHeight);
  engine::Tween::Move(Object(), place, kPutDownSeconds).SetEase(engine::Ease::InQuad);
  engine::Tween::Rotate(Object(), {0, worker.Object()->EulerAngles().y, 0}, kPutDownSeconds);
}
