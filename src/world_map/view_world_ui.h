#pragma once

#include <functional>

#include "framework/engine_names.h"
#include "state/tables/enums.h"

class View_ToolsUI;
class World_Guide;
class World_ProgressBarUI;
namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

// The interface on top of the world map. Its prefab file says which function each button calls.
class View_WorldUI : public Component {
 public:
  // The counters

  void UseCommonPanel();
  void CommonPanelShow(bool show);
  void UpdateGold(uint64_t count);
  void UpdateDiamond(int count);

  // Going to work, and moving on to the next city

  void ShowRoomUI();
  void ShowPlayButton(bool show);  // also shows the row of days, and the card if there is a colour task
  void EnterRoom();
  void ClickMapBtn();  // offers the next city if this one is finished, else moves the camera to the car
  void ShowUnlockUI();
  void HideUnlockUI();
  void ShowUnlockBtnAni(bool play);
  void EnterTransition();

  // Windows

  void ShowSettingBtn();
  void HideSettingBtn();
  void ClickSettingBtn();
  void ShowOffLineUI(bool show) { Panel_OffLine->SetActive(show); }
  void ShowSkinShowUI(bool show) { Panel_SkinShow->SetActive(show); }
  void ClickSkinBtn();
  void OnShowToolsUI();
  void ShowToolsRedDot();
  void ShowGuide(Vec3 position) { guidePosition_ = position; }  // stored, but not used

  // The loading box

  void ShowLoadingGameUI(float progress, bool isStart);
  void ShowTransitionUI(float time);
  void HideLoadingGameUI() { loadingNode->SetActive(false); }
  void HideTransitionUI() { HideLoadingGameUI(); }

  void Init() {}
  Routine _Delay(float time, std::function<void()> callback);

  Ref<SceneObject> room_ui, tempLayer;  // the template and the parent of the marker over a house
  Ref<SceneObject> unlock_ui, Panel_SkinShow, Panel_OffLine, Panel_Setting;
  Ref<SceneObject> play_button, step_layer, map_button, tools_button, btnMiniGameUI;
  Ref<engine::Button> btnSkin, btnSetting;
  Ref<engine::Text> day;
  Ref<World_ProgressBarUI> cityBar;
  Ref<engine::Text> gold, diamond;  // belong to the currency bar
  Ref<SceneObject> loadingNode;
  Ref<engine::Image> loadingBar;
  Ref<SceneObject> skinRedDot, toolsRedDot;
  Ref<SceneObject> tools_button_effect, map_button_effect, skin_button_effect;
  Ref<World_Guide> worldGuide;
  Ref<View_ToolsUI> toolsUI;  // null until it is first opened
  bool isShowToolsUI = false;

  static void Describe(Type<View_WorldUI>& type);
  void OnWake() override;

 private:
  Routine InitBtn();

  Vec3 guidePosition_{};
};
