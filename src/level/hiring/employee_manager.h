#pragma once

#include "framework/vela/singleton.h"

class Src_BaseRoleControl;
class Src_PlayerControl;
namespace engine {
class Animator;
class Image;
class Text;
}  // namespace engine

// Workers for hire wait in front of the door, each behind an area with a price. A player who stays in the
// area until its bar is full hires the worker for the rest of the days in this city. No level calls Init at
// present.
class EmployeeManager : public SingleTemplate<EmployeeManager> {
 public:
  static constexpr char kTrigger[] = "HireTrigger";

  enum class CostType { Coin, Diamond, Advert };
  struct Offer {
    int row = 0;  // its row in 员工属性表
    CostType costType = CostType::Coin;
    int price = 0;
    Ref<SceneObject> area;
    Ref<engine::Image> progressBar;
    Ref<engine::Animator> priceAnimator;  // shakes the price
    Ref<engine::Text> priceTM;
    Ref<Src_PlayerControl> employee;
  };

  std::vector<int> unlockIDList;  // the rows that have a price
  std::vector<Offer> offers;      // one for each row in `unlockIDList`; empty before the day `hr_unlock`
  int totalEmployeeCount() const { return static_cast<int>(unlockIDList.size()); }

  void Init();  // call it once the level is built
  void ShowHireTrigger();
  void CreateEmployeeWaitList();
  static Src_PlayerControl* CreateEmployee(int id);  // ids start at 1; a negative one gets the player's model
  void HireMan(int index);

  void SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role);
  void SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role);
  void SelfUpdate();
  void AdLoadCbk(bool hasAd);
  void StopHireCortoniue() { refreshRemainTimeRoutine.Stop(); }
  void Clear();

 private:
  Offer CreateOffer(int row, int index);
  int IndexOf(const Collider* trigger) const;  // -1 if `trigger` isn't a hire area
  void Join(int index, bool besidePlayer);
  static Routine RefreshRemainTime(int index);

  Vec3 hireTriggerSize{};
  int lastTriggerEnterIndex = -1;
  RoutineHandle refreshRemainTimeRoutine;  // started on the player's component
  Ref<Component> listener_;                // is told when an advert becomes ready
};
