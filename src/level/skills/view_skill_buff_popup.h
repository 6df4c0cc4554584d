#pragma once

#include "framework/engine_names.h"

namespace engine {
class Text;
}

// Offers a boost that lasts the whole day, in exchange for an advert. It is part of the level's HUD.
class View_SkillBuffPopup : public Component {
 public:
  Ref<SceneObject> SkillAnimationObj;
  Ref<engine::Text> txt_num, txt_desc;
  Ref<SceneObject> btn_collect, btn_close;

  static void Describe(Type<View_SkillBuffPopup>& type);
  void OnWake() override;

 private:
  void Take();
};
