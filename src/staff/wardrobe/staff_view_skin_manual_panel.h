#pragma once

#include "views/view_base_button_ads.h"

namespace engine {
class ScrollView;
class Sprite;
}  // namespace engine

struct 皮肤图鉴表_Entity;

// The album: every skin there is, the collected ones first, and a reward for each stage of the collection.
class StaffView_SkinManualPanel : public ViewBase_ButtonAdsTest {
 public:
  Ref<SceneObject> skinRoot;
  Ref<engine::Text> skinCollectText, rewardProgressText;
  Ref<SceneObject> videoCDObj;  // covers the button for a while after a claim by advert

  void Show() { Object()->SetActive(true); }
  void Hide() { Object()->SetActive(false); }

  // If the player can claim a reward, shows `mark` as soon as the cooldown after the last claim is over.
  static Routine ShowRewardMark(Ref<SceneObject> mark);
  static std::shared_ptr<engine::Sprite> GetRewardIcon(int rewardId);

  std::function<void()> SoldGoods() override;
  void Function_GetReward() override;
  void Function_CloseView() override;
  void Function_PaidSince() override;

  static void Describe(Type<StaffView_SkinManualPanel>& type);
  void OnEnable() override;

 private:
  void Init();
  void ShowAllSkins(const std::vector<int>& all);
  void ShowOwned(const std::vector<int>& all, const std::vector<int>& owned);
  void UpdateRewardUI();
  void UpdateClaimButton();
  void ShowItemsFly(const 皮肤图鉴表_Entity& stage);
  Routine CountDown();

  Ref<SceneObject> entryTemplate, rewardRoot, rewardFx, itemFlyPos;
  Ref<engine::ScrollView> scrollView;
  Ref<engine::Image> rewardProgressBar, rewardIcon;
  Ref<engine::Text> rewardCount;

  int ownedSkinCount = 0;  // number of owned skins when the grid was built
  const 皮肤图鉴表_Entity* claimed_ = nullptr;
  RoutineHandle countDown_;
};
