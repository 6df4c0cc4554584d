#pragma once

#include "framework/vela/singleton.h"
#include "level/skills/skill_buff_item.h"

namespace engine {
class Animator;
class Image;
class Text;
}  // namespace engine

// Shows one skill at the side of the HUD. A tap uses it.
class UI_SkillSideBtn : public Component {
 public:
  Ref<SceneObject> ui_Has;  // the whole button, so taps on both the icon and the price work
  Ref<SceneObject> ui_None;
  Ref<engine::Image> skillIcon, skillCdMask;
  Ref<SceneObject> dotMask;
  Ref<engine::Animator> ani;

  // The price of a use: at most one of these three is visible.
  Ref<SceneObject> obj_skillCount, obj_coins, obj_video;
  Ref<engine::Text> txt_skillCount, txt_coinsCount;

  void Init(ESkillBuffType skillType, int ID, uint64_t costCoins);
  void ChangeStatus(ESkillItemLiveState state, int count);
  void RefreshTime(float remain, float total);
  void Using();

  void ShowWaitUse() { Show(false); }
  void ShowLockUse() { Show(true); }
  void ShowUsing() { Show(true); }
  void ShowNotUse() { Show(true); }
  void HideAll();

  static void Describe(Type<UI_SkillSideBtn>& type);

 private:
  void Show(bool dimmed);
  void ShowCost(int count);

  uint64_t _costCoins = 0;
  ESkillItemLiveState _state = ESkillItemLiveState::None;
  ESkillBuffType _skillType = ESkillBuffType::None;
};

// The HUD's skill panel. It lends each skill a button.
class UI_SkillSidePool : public SingletonBehaviour<UI_SkillSidePool> {
 public:
  std::vector<Ref<UI_SkillSideBtn>> sideButtonList;

  UI_SkillSideBtn* PopSideButton();  // returns a hidden button; throws when none is left
  void PushSideButton(UI_SkillSideBtn* button);
  void HideAll();

  static void Describe(Type<UI_SkillSidePool>& type);
  void OnWake() override;
};

// Shows for a moment, over the player's head, which skill was just used.
class View_PopupUI : public Component {
 public:
  Ref<SceneObject> Tran_roleHeadSkillUpPopup;  // one child per skill, in the order of ESkillBuffType

  View_PopupUI* ShowSkillBuffPopup(ESkillBuffType kind);

  static void Describe(Type<View_PopupUI>& type);
};
