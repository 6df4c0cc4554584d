// Things that are only needed for the work, and would cover faces in a day's greeting and finale.
#pragma once

#include "framework/engine_names.h"

class Src_BaseRoleControl;

std::vector<SceneObject*> WorkProps();  // cans, marked areas, pallets, skill boxes, tools on the ground
std::vector<SceneObject*> HeldTools(const Src_BaseRoleControl& role);  // in the hands and on the back

void Dismiss(SceneObject* thing, float delay = 0);  // shrinks it away for the rest of the day

// Things hidden until the greeting is over. They still exist for code that looks for them, but without their
// colliders, so that nobody picks anything up in passing.
class HiddenProps {
 public:
  void Hide(SceneObject* thing);
  void HideTools(const Src_BaseRoleControl& role);  // the arms are then posed as if the hands were empty
  void BringBack();
  void BringBackTools();

 private:
  struct Hidden {
    Ref<SceneObject> thing;
    Vec3 scale;
    std::vector<Ref<Component>> parts;  // the visible parts and colliders
  };
  std::vector<Hidden> hidden_;
  std::vector<Ref<SceneObject>> tools_;
};
