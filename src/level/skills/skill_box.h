#pragma once

#include "level/skills/skill_buff_manager.h"

struct OpenParams_GameProp;
namespace engine {
class Image;
class SphereCollider;
class Text;
}  // namespace engine

// A box on the ground. It bursts when the player comes near, and its skills fly to their buttons.
class PropCom_SkillItemBox : public Component {
 public:
  void CreateSkillBuffItem() { StartRoutine(GiveSkills()); }
  void CreateEffect();
  void ItemRealDestroy();  // destroys the box once the burst is over

  void OnWake() override;
  void OnTriggerEnter(Collider* other) override;
  void OnDestroy() override { Destroy(popup_); }  // or the pop-up would stay open after the level

 private:
  Routine GiveSkills();

  bool _isTriggered = false;
  Ref<SceneObject> _BoxObjTs;
  Ref<SceneObject> _AnimateNodeTs;
  Ref<SceneObject> popup_;
};

// Added to the player when a box appears. Sets how close the player must be to open one. While a tool is in
// use, boxes open from further away.
class PropCom_PlayerTriggerSkillBox : public Component {
 public:
  void OnStart() override;
  void OnFrame() override;

 private:
  std::shared_ptr<OpenParams_GameProp> _op;
  Ref<engine::SphereCollider> _playerSkillBoxTriggerSC;
};

struct GamePropData {
  static inline PerRun<SSkillBuffData> data_viewSkillBuffUnlock;  // for the view, which reads it on waking
};

// Introduces a skill that the player finds for the first time.
class View_SkillBuffUnlock : public Component {
 public:
  std::vector<Ref<SceneObject>> SkillAnimationObjList;  // named after the skills
  Ref<engine::Image> img_skillBuffIcon;
  Ref<engine::Text> txt_num;  // on a ribbon, which is hidden for a single skill
  Ref<engine::Text> txt_desc;
  Ref<SceneObject> btn_collectTs;

  static void Describe(Type<View_SkillBuffUnlock>& type);
  void OnWake() override;

 private:
  void Collect(std::string_view skillName);
};
