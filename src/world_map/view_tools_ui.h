#pragma once

#include "framework/engine_names.h"

struct 工具表_Entity;
namespace engine {
class Image;
class Text;
}  // namespace engine

// The tools window: a list of all tools, and a page for one. Tools are unlocked one after the other and then
// upgraded, both for diamonds.
class View_ToolsUI : public Component {
 public:
  static const 工具表_Entity* FirstLockedTool();  // in the list's order; null when all are unlocked

  void OnShowToolsWindow();
  void OnCloseToolsWindow();
  void RefreshToolsView();
  void OnClickUnlock();

  void OnShowToolsUpWindow();
  void OnCloseToolsUpWindow();
  void RefreshToolsUpView();
  void OnClickLevelUp();

  Ref<engine::Text> txt_diamond;  // belongs to the currency bar
  Ref<engine::Text> txt_purse;    // belongs to this window, which hides the bar

  Ref<SceneObject> toolsUnlockWindow;
  Ref<SceneObject> btn_unlock_light, btn_unlock_gray;  // each with a text "price"
  Ref<SceneObject> toolsRootNode;                      // a cell per tool, with children level, icon, lock
  Ref<SceneObject> whiteMask;

  Ref<SceneObject> toolsLevelUpWindow;
  Ref<engine::Text> txt_tool_name, txt_tool_level;
  Ref<engine::Image> img_tool_icon;
  Ref<engine::Text> txt_tool_desc, txt_tool_desc_simple;
  Ref<engine::Text> txt_tool_current_value, txt_tool_up_next_value;
  Ref<SceneObject> btn_level_up_light, btn_level_up_gray, btn_level_up_max;
  Ref<SceneObject> objAttributes;
  Ref<SceneObject> fx_levelup2;

  int m_unlock_toolId = -1;  // the tool that the unlock button buys
  int m_unlock_toolIndex = -1;
  int m_levelup_toolId = 0;
  bool canClick = true;

  static void Describe(Type<View_ToolsUI>& type);
  void OnStart() override;

 private:
  void ShowCell(SceneObject* cell, const 工具表_Entity& tool);
  void ShowDiamonds();
  bool Buy(int toolId, int price);  // buys one level
  void PlayLevelUpEffect();
  void GuideToFirstCell();
};
