/*
 * Adds to the wardrobe fixture what tests of payments need: a count of the skins owned, adverts
 * with a chosen outcome, and a return to the game after a given time.
 */
#pragma once

#include "framework/tessel/ui.h"
#include "support/wardrobe_test.h"

// The windows at home in which the player pays for something, or gets it for an advert.
class PayingTestBase : public WardrobeTestBase {
 protected:
  using Outcome = engine::AdvertOutcome;

  static SceneObject* Node(std::string_view name) { return Tessel::UI::container()->NeedInChildren(name); }
  static std::string TextOf(const SceneObject* node) {
    return node->NeedInChildren<engine::Text>(true)->GetText();
  }
  static int SkinCount() {
    int count = 0;
    for (const int skin : AllSkins()) count += ItemDataSystem::GetStackCount(skin);
    return count;
  }

  void WatchAdvert(std::string_view control, Outcome outcome) {
    // Set before the tap, so that the advert finds it. The wait lasts one second longer than the
    // advert.
    Adverts().outcome = outcome;
    TapTwice(control);
    RunFor(engine::DesktopAdverts::kSeconds + 1);
  }
  void ComeBackAfter(int64_t seconds) {
    // Taken before the relaunch, and set before the house is entered, so that the game starts at
    // the later time.
    const int64_t then = Time::UtcSeconds() + seconds;
    Relaunch();
    Time::Script(then);
    EnterAndWait();
  }
};
