#pragma once

#include "framework/engine_names.h"
#include "views/bar_color.h"

class SideButtonItem;
namespace engine {
class Image;
class Text;
}  // namespace engine

// The HUD of a running level.
class View_GameUI : public Component {
 public:
  static constexpr char kPath[] = "Assets/Game/UI/View_GameUI.prefab";

  Ref<SceneObject> MainBar;
  Ref<engine::Text> textPaintProgress;
  Ref<engine::Image> barPaintProgress, barPowderProgress;
  Ref<SceneObject> DiamondBar;
  Ref<engine::Text> DiamondBarTextProgress;
  Ref<engine::Image> DiamondBarProgress;
  Ref<SceneObject> DiamondBarParticle;
  Ref<SceneObject> FallBucketBar;
  Ref<engine::Image> barFallBucketProgress;
  Ref<SceneObject> Tran_roleHeadCount;
  Ref<SceneObject> emptyTip;    // covers the tip above the player's head while the tip says "空"
  Ref<SceneObject> stockedTip;  // covers that tip while it says "已满", in work that brings goods
  Ref<SceneObject> Tran_operateTips;
  Ref<SceneObject> btnSetting;
  Ref<SceneObject> Panel_MainGame, Panel_SkillBuffUI, Panel_Setting;
  Ref<engine::Text> gold, diamond;  // in the currency bar
  Ref<SceneObject> goldLabel, diamondLabel;
  Ref<SceneObject> Upgrades, UpgradesTips, OperateTips, SurpriseWindow;  // each may be null
  Ref<engine::Text> OperateTipsWord;                                     // may be null
  Ref<SceneObject> PropTimeShow;
  std::vector<Ref<SideButtonItem>> SideButtonItems;
  Ref<SceneObject> FeelRoot;
  Ref<SceneObject> BatteryRootObj;
  Ref<engine::Image> YellowBattery, RedBattery;
  Ref<SceneObject> btn_quickFinish;
  Ref<engine::Text> txt_specLevelCountDown;
  Ref<SceneObject> specLevelTs;
  Ref<engine::Image> specLevelBar;
  Ref<engine::Text> txt_specLevelProgress;
  Ref<SceneObject> SkillBuffPopup;  // may be null

  // The stages in which the HUD appears during the greeting. Each includes the ones before it.
  enum class Overlay { Purse, Bars, Work };
  void Reveal(Overlay upTo);

  // Counters. They count up to `count` in `time` seconds, unless they are hidden.

  void UseCommonPanel();
  void Init();
  void UpdateGold(uint64_t count, float time, bool isTodaysPay = false);  // the player's gold or today's pay
  void UpdateGold(int count, float time, bool isTodaysPay = false) {
    UpdateGold(static_cast<uint64_t>(std::max(count, 0)), time, isTodaysPay);
  }
  void UpdateDiamond(int count, float time);
  void SetCurrentGoldCount(uint64_t count) { currentGoldCount = count; }
  void SetCurrentDiamondCount(int count) { currentDiamondCount = count; }
  void ShowGoldUI();
  void ShowDiamondUI();

  void ShowSettingBtn();
  void HideSettingBtn() { btnSetting->SetActive(false); }
  void ShowSettingButton(bool isShow) {}  // does nothing; use ShowSettingBtn and HideSettingBtn

  // Bars, from 0 to 1

  float MainBarProgress() const { return mainBarProgress; }
  void SetMainBarProgress(float progress);  // ignored once the player has pressed the finish button
  void UpdateMainBar();
  void UpdateTextPaintProgress();
  void ShowMainBar();
  void HideMainBar() { MainBar->SetActive(false); }
  void SetMainBarColor(EBarColor color);
  void SetPaintProgress(float current, float total, bool isPainting) {}  // this view shows no paint counter

  float FallBucketProgress() const { return fallBucketProgress; }
  void SetFallBucketProgress(float progress);
  void ShowFallBucketBar();
  void HideFallBucketBar() { FallBucketBar->SetActive(false); }

  void ShowDiamondBar();
  void UpdateDiamondProgress(float fill);
  void HideDiamondBar();

  void ShowSpecLevel(bool on);
  void ShowBatteryUI(bool on) { BatteryRootObj->SetActive(on); }

  // Tips and windows

  void UpdateRoleHeadInfo(std::string_view text);      // "已满" or "空"
  void ShowRoleHeadInfo(SceneObject* over = nullptr);  // over the player by default
  void HideRoleHeadInfo() { Tran_roleHeadCount->SetActive(false); }
  bool isShownRoleHeadInfo() const { return Tran_roleHeadCount->IsActiveSelf(); }

  // Without a text, shows the one in the step table. On a day with a challenge, the tip waits for
  // Overlay::Work, because the challenge's card takes its place until then.
  void ShowOperateGuideTips(std::string_view text = {});
  void HideOperateGuideTips();
  bool isOperateTipsShow() const { return OperateTips && OperateTips->IsActiveSelf(); }
  void ShowFallOperateTips() { Tran_operateTips->SetActive(true); }
  void HideFallOperateTips() { Tran_operateTips->SetActive(false); }

  void ShowUpgrades();
  void HideUpgrades();
  void ShowUpgradeTip();
  void HideUpgradeTip();
  void ShowSurpriseWindow();
  void HideSurpriseWindow();

  // Props

  void HideSideButtonItems();
  int GetSideIndex(int propID) const;  // -1 for a prop without a side button
  void ShowSideItem(int propID, bool active);

  // The end of the level

  void ShowQuickFinishBtn();
  void Show100PercentGuideHint();
  void MakeRoomForCard(bool isLarge);  // hides the finish button and the boost offer if `isLarge`
  void MakeRoomForCheer();             // hides all but the settings button and the gold
  void ShowGameOverUI();
  bool IsOver() const { return !Panel_MainGame->IsActiveSelf(); }  // the result is shown
  void CloseGame();  // returns to the main scene; only the first call counts
  bool IsClosing() const { return isClosing_; }

  Routine _Delay(float time, std::function<void()> callback);

  static void Describe(Type<View_GameUI>& type);
  void OnWake() override;

 private:
  void SetUpTestButton();
  void ShowFinishButton(bool allDone);
  void ClickQuickFinish();
  Routine TextNumberUpdate(Ref<engine::Text> label, uint64_t count, float time);
  Routine CloseGame2();

  Overlay revealed_ = Overlay::Work;
  bool hasOperateTip_ = false;
  bool _hasClickedQuickFinish = false;
  float mainBarProgress = 0;
  float fallBucketProgress = 0;
  RoutineHandle routine_gold, routine_diamond;
  uint64_t currentGoldCount = 0;  // where the next count starts
  int currentDiamondCount = 0;
  bool isClosing_ = false;
};
