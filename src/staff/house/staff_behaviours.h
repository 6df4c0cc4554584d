// The house's small components.
#pragma once

#include "engine/interface/pointer.h"
#include "framework/vela/singleton.h"

// Names of EventSystem events.
namespace StaffEventName {
inline constexpr char On_Refresh_Coin[] = "On_Refresh_Coin";
inline constexpr char On_Refresh_Money[] = "On_Refresh_Money";
inline constexpr char On_Show_Furniture_BuyUI[] = "On_Show_Furniture_BuyUI";
}  // namespace StaffEventName

// Saves the player's position every second, so that he returns to it after a level.
class StaffHeartManager : public SingletonBehaviour<StaffHeartManager> {
 public:
  void DoOneSecond();
  void OnFrame() override;

 private:
  float _time_one_second = 0;
};

// The player can't use the stick while any of these components is enabled.
class StaffNotCanOperate : public Component {
 public:
  static void InitStaticData();  // forgets all components that currently block the stick
  static int PopCount() { return *popCount; }
  static void TryMove();
  static void CannotMove();
  static void CanMove();

  void OnEnable() override;
  void OnDisable() override;

 private:
  static inline PerRun<int> popCount;
  static inline PerRun<int> resets_;
  int countedAfter_ = -1;  // value of resets_ when this component was last added to popCount
};

// Passes clicks on to the elements below. For an element that covers others, such as the stick's touch area.
class StaffClickEventPenetration : public Component, public engine::PointerHandler {
 public:
  int bubblingCount = 1;                // how many elements get a click
  bool focusMovedNeedBubbling = false;  // also passes on the click that ends a drag

  bool Handles(engine::PointerEventKind kind) const override {
    return kind == engine::PointerEventKind::Click;
  }
  void OnPointer(const engine::PointerEvent& event) override;

  static void Describe(Type<StaffClickEventPenetration>& type);
};

// A billboard: keeps its object facing the main camera.
class TestObj : public Component {
 public:
  bool IsReverse = false;  // faces the same way as the camera, as a canvas must

  void Reverse() { IsReverse = true; }

  static void Describe(Type<TestObj>& type);
  void OnFrame() override;
};

// Marks a house's surroundings.
class StaffEnvironment : public Component {};
