#pragma once

#include <vector>

#include "state/tables/enums.h"
#include "views/view_base_button_ads.h"

namespace engine {
struct PointerEvent;
}
class StaffUI_AchieveTaskRewardNode;

// The task book: a page for each task, opened at the current one. Earlier pages show the rewards granted,
// later ones are still secret.
class StaffView_AchieveTask : public ViewBase_ButtonAdsTest {
 public:
  Ref<SceneObject> bg_mask, pageArea, pageView, rewardNode, AdGroupRoot;
  Ref<SceneObject> everybody;  // the characters who wave on the last page
  Ref<engine::Text> txt_name, txt_desc, txt_buyHouse, txt_notBuyHouse, txt_page;
  Ref<engine::Image> img_icon_bg;
  Ref<SceneObject> img_received, obj_notBuyHouse;
  Ref<SceneObject> btn_buyHouse, btn_collect, btn_last, btn_next, btn_go;
  Ref<engine::Animator> ani;
  std::vector<Ref<StaffUI_AchieveTaskRewardNode>> taskRewardNodeList;

  void Init();
  void Show();
  void Hide();
  // Whether the book offers the first reward, which is multiplied for free. False once the guide's finger has
  // pointed at it.
  static bool IsFirstReward();
  SceneObject* ForceGuideObj() const { return button_RootTs; }

  void Refresh(bool receiveReward);
  void RefreshBtn(bool receiveReward);
  void LastPage();  // turns back one page
  void NextPage();
  void OnPageEnd();
  bool IsTurning() const { return state_ == State::Turning; }

  void Collecting(int multiple);
  float RefreshRewardAmount(int multiple);  // returns the seconds that the counting takes
  bool HasCurrencyReward() const;
  Vec3 GetCurrencyRewardPos(ECurrencyType currencyType) const;

  std::function<void()> SoldGoods() override;  // gives the multiplied reward
  void Function_GetReward() override;
  void Function_CloseView() override;

  static void Describe(Type<StaffView_AchieveTask>& type);
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  enum class State {
    Reading,
    Turning,
    Paying,  // a reward is being paid: the book can't be closed, nor its pages turned
  };

  int ShownTask() const { return _allTaskList.at(_sortId); }
  void SetState(State state);
  void BeginTurning();
  void TurnToCurrentTask();
  void ShowPet();  // `everybody` has a child "pets_<id>" for each dog
  void ShowRewards();
  void ShowWayOn();
  void OfferReward();
  void ShowPayout(int multiple);

  void OnGetTask(Component* sender, int taskId);
  void OnDragStart(const engine::PointerEvent& data);
  void OnDragEnd(const engine::PointerEvent& data);
  void OnClickCollect();
  void OnClickBuyHouse();
  void OnClickLastRecord();
  void OnClickNextRecord();
  void OnClickGo();

  int _curTaskId = 0;
  int _curTaskSortId = 0;  // index of the current task's page
  int _sortId = 0;         // index of the page on show
  std::vector<int> _allTaskList;
  int number_MultipleRate = 1;
  Ref<SceneObject> _lastPage;  // when turning back, a copy of the page being covered
  State state_ = State::Reading;
  Vec2 _dragStartPos{};
};

// Called by the book's animation clips.
class Staff_AchieveTaskEvent : public Component {
 public:
  Ref<StaffView_AchieveTask> staffView_AchieveTask;

  void OnPageNext() { staffView_AchieveTask->Refresh(false); }
  void OnPageNextEnd() { staffView_AchieveTask->OnPageEnd(); }
  void OnPageLastEnd() { staffView_AchieveTask->OnPageEnd(); }
  void OpenGuide();

  static void Describe(Type<Staff_AchieveTaskEvent>& type);
};
