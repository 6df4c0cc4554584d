#pragma once

#include "engine/interface/canvas.h"
#include "engine/interface/keep_on_screen.h"
#include "engine/interface/pointer.h"
#include "engine/interface/rectangle.h"
#include "staff/views/staff_view_furniture_choose.h"
#include "state/save/game_data.h"
#include "support/gold_save.h"
#include "support/house_test.h"
#include "views/currency_tools.h"

// Buying in the cottage as a player does it: with the finger.
class ShoppingTestBase : public HouseTestBase {
 protected:
  void PrepareSave(uint64_t gold) {
    Quit();
    WriteGoldSave(dataFolder, gold);
    Relaunch();
    SaveAllAsSeen();
  }
  void LaunchWithGold(uint64_t gold) {
    PrepareSave(gold);
    EnterAndWait();
  }
  void EnterAndWait() {
    Enter();
    ASSERT_TRUE(RunUntil([] { return Hub()->isConvertEnd; }));
    Frames(2);
  }

  static uint64_t SavedGold() { return GameData::CurrGold(); }
  static uint64_t ShownGold() { return CurrencyTools::targetGoldCount; }
  static bool HudShows() { return StaffView_MainUI::Instance()->IsMainUIShown(); }
  static StaffView_FurnitureChoose* Choice() { return StaffView_MainUI::View_FurnitureChoose; }
  static bool IsChoosing() { return Choice() && Choice()->IsChoosing(); }

  static engine::Rect SeenBox(const SceneObject* node) {
    const engine::Rect box = node->Need<engine::Rectangle>()->Local();
    const auto* kept = node->Get<engine::KeepOnScreen>();
    const Vec2 shift = kept ? kept->Shift() : Vec2(0);
    return {engine::LocalToScreen(node, box.min + shift).value(),
            engine::LocalToScreen(node, box.max + shift).value()};
  }

  // The bubble of the price tag's visible child; null while the tag is hidden.
  static SceneObject* Bubble(const StaffFurnitureNode* group) {
    if (!group->btnTip || !group->btnTip->IsActive()) return nullptr;
    SceneObject* bubble = group->btnTip->Child(group->btnTip->Child(0)->IsActiveSelf() ? 0 : 1)->Child(0);
    return bubble->LocalScale().x > 0 ? bubble : nullptr;
  }
  static Vec2 TipPoint(const StaffFurnitureNode* group) {
    return engine::ScreenPositionOf(Bubble(group)).value();
  }
  void TapTip(const StaffFurnitureNode* group) { Tap(TipPoint(group)); }

  // Pushes the stick towards the group until the player is near it, for two seconds at most.
  void StepTo(const StaffFurnitureNode* group, float near = 1.3f) {
    constexpr Vec2 kThumb{540, 520};
    const auto toGroup = [&] { return Flat(group->UI3DBuyTrans->Position() - PlayerAt()); };
    Press(kThumb);
    DragTo(kThumb + Vec2(0, 30));
    for (int frame = 0; frame < 100 && Length(toGroup()) > near; frame++) {
      DragTo(kThumb + Normalise(Vec2(toGroup().x, toGroup().z)) * 200.0f);
    }
    Release();
    RunFor(0.6f);
  }

  // Taps the group's price tag, and waits until the cards can be tapped.
  void OpenChoice(const StaffFurnitureNode* group) {
    TapTip(group);
    ASSERT_TRUE(RunUntil(IsChoosing, 3));
    RunFor(0.6f);
  }
};
