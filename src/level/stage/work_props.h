// What lies about only for the work, and would stand before faces in a day's first and last picture.
#pragma once

#include "framework/engine_names.h"

class Src_BaseRoleControl;

std::vector<SceneObject*> WorkProps();  // cans, rings, pallets, skill boxes, tools that were let go of
std::vector<SceneObject*> HeldTools(const Src_BaseRoleControl& role);  // in his hands and on his back

void Dismiss(SceneObject* thing, float delay = 0);  // for the rest of the day: it shrinks away

// What only has to wait until a picture is over. It goes on to exist for those who look for it, but nobody
// fills his arms while passing by.
class HiddenProps {
 public:
  void Hide(SceneObject* thing);
  void HideTools(const Src_BaseRoleControl& role);  // his arms then know that they are empty
  void BringBack();
  void BringBackTools();

 private:
  struct Hidden {
    Ref<SceneObject> thing;
    Vec3 scale;
    std::vector<Ref<Component>> parts;  // that draw it
  };
  std::vector<Hidden> hidden_;
  std::vector<Ref<SceneObject>> tools_;
};
