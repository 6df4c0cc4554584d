// Times the first opening of some of the house's views, with as many clothes in the wardrobe as after years
// of play. Only a new process starts with empty caches, so run this several times and take the lowest values.
#include "bench.h"
#include "engine/host/display.h"
#include "engine/host/screen.h"
#include "engine/scene/scenes.h"
#include "framework/tessel/launch_coms.h"
#include "framework/tessel/ui.h"
#include "staff/activities/race_event_behaviour.h"
#include "staff/house/staff_manager.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/save/item_data_system.h"

namespace {

constexpr int kCopiesOfEachSkin = 30;
constexpr int kFramesToSettle = 200, kFramesToOpen = 40;

void FirstOpenings(benchmark::State& state) {
  for (auto _ : state) {
    BenchGame bench;
    engine::Screen::SetSize(1080, 2400);
    engine::LoadScene("Staff_MainScene");
    // Runs the given number of frames and returns the thread time of the slowest one in
    // milliseconds. Each frame advances the game by a fixed 1/60 s, however long it really takes,
    // so a slow machine simulates the same game time.
    const auto longestOf = [&](int frames) {
      double most = 0;
      for (int frame = 0; frame < frames; frame++) {
        const double start = ThreadMilliseconds();
        bench.game->Advance(1 / 60.f);
        engine::Display::DrawDry();
        most = std::max(most, ThreadMilliseconds() - start);
      }
      return most;
    };
    while (!StaffManager::Instance() || !StaffManager::Instance()->curStaffScene) longestOf(1);
    for (int copy = 0; copy < kCopiesOfEachSkin; copy++)
      ItemDataSystem::AddStackableItemList(ItemDataSystem::GetTypeItems(ItemTypeEnum::皮肤));
    // The scene and the new items get 200 frames to settle, so that their cost stays out of
    // task_book_ms.
    longestOf(kFramesToSettle);

    // Adds the time of the opening call to that of the slowest of the next 40 frames, because a
    // view may do part of its work after the call returns. A call of 12 ms and a slowest frame of
    // 9 ms give 21. Hiding the view and running 40 more frames keeps the cost of closing out of
    // the next measurement.
    const auto measure = [&](const char* name, const std::function<void()>& open) {
      const double start = ThreadMilliseconds();
      open();
      const double opening = ThreadMilliseconds() - start;
      state.counters[name] = opening + longestOf(kFramesToOpen);
      StaffView_MainUI::Instance()->HideAllPopUI();
      longestOf(kFramesToOpen);
    };
    measure("task_book_ms", [] { StaffView_MainUI::Instance()->ShowTaskAchievePop(); });
    measure("houses_ms", [] { StaffView_MainUI::Instance()->ShowPhotoPop(); });
    measure("wardrobe_ms", [] { StaffView_MainUI::Instance()->ShowChangeSkin(); });

    using Race = MetaHandler::RaceEvent;
    const auto awaitRace = [&] {
      const auto isThere = [] {
        const Ref<RaceEventBehaviour> race = LaunchComs::GetCom<RaceEventBehaviour>();
        return race && race->miniGame;
      };
      while (!isThere()) longestOf(1);
      longestOf(kFramesToSettle);
    };
    awaitRace();
    // The slowest frame while nothing is being opened, as a value to compare race_offer_ms with.
    state.counters["before_race_ms"] = longestOf(kFramesToOpen);
    Race::ShowPopup();
    state.counters["race_offer_ms"] = longestOf(kFramesToOpen);
    measure("race_start_ms", [] {
      Race::Notify::StartMiniGame();
      Race::ShowPopup();
    });
    UI::destroyView<StaffView_MainUI>();  // as happens when the player leaves for work
    engine::LoadScene("Staff_MainScene");
    longestOf(2);
    awaitRace();
    measure("race_at_home_again_ms", [] { Race::ShowPopup(); });
  }
}
// One iteration only: a second would find the caches filled and overwrite the counters.
BENCHMARK(FirstOpenings)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
