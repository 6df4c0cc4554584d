/*
 * Opens the world map on a chosen day and follows the player from there into a level. OpenMap()
 * prepares the save, loads the scene and waits for the map's interface; ReachLevel() later waits
 * for the opposite change. The other helpers wait for controls, tap them and take pictures.
 */
#pragma once

#include "engine/host/screen.h"
#include "engine/interface/pointer.h"
#include "engine/interface/text.h"
#include "engine/scene/scenes.h"
#include "level/game_manager.h"
#include "level/play_manager.h"
#include "level/views/view_game_ui.h"
#include "state/global_data.h"
#include "state/save/game_data.h"
#include "state/scene_common.h"
#include "support/game_test.h"
#include "world_map/view_world_ui.h"
#include "world_map/world_map_node.h"
#include "world_map/world_scene_manager.h"

// The real world map as the main scene.
class MapTest : public GameTestBase {
 protected:
  // Returns once the map has its buttons. `prepare` changes the save.
  [[nodiscard]] bool OpenMap(int day, const std::function<void()>& prepare = [] {}) {
    // The save is brought to the day and then handed to `prepare` before the scene opens, so the
    // map starts from the finished save. A save that is already past `day` stays there.
    SceneCommon::Init();
    while (GameData::CurrLevel() < day) GameData::LevelIncrease(1);
    prepare();
    OpenScene("WorldScene");
    if (!ReachMap()) return false;
    RunFor(0.3f);
    return true;
  }
  [[nodiscard]] bool ReachMap() {
    return RunUntil([] { return WorldSceneManager::IsInitialized() && MapManager().worldUI; },
                    kMaxLoadSeconds);
  }
  [[nodiscard]] bool ReachLevel() {
    return RunUntil(
        [] {
          // The map must be gone as well as the level's interface present, so that a test doesn't
          // go on between the two scenes.
          return !WorldSceneManager::IsInitialized() && PlayManager::instance &&
                 PlayManager::instance->gameUI;
        },
        kMaxLoadSeconds);
  }
  [[nodiscard]] bool WaitFor(std::string_view control, float seconds = kMaxLoadSeconds) {
    return RunUntil([&] { return engine::FindControl(control) != nullptr; }, seconds);
  }
  [[nodiscard]] bool WaitAndTap(std::string_view control) { return WaitFor(control) && TapOn(control); }

  // Saves a picture for each of a phone, a tall phone and a tablet.
  void KeepPictures(std::string_view name) {
    if (!PicturesAreKept()) return;
    // The ordinary phone comes last, so the test goes on at 540 x 960.
    for (const auto& [ending, width, height] :
         {std::tuple{"_tall", 540, 1200}, {"_tablet", 768, 1024}, {"", 540, 960}}) {
      engine::Screen::SetSize(width, height);
      // Lets the interface take on the new size before the picture.
      Frames(2);
      KeepPicture(Concat(name, ending));
    }
  }

  static std::string TextOf(const SceneObject* object) {
    return object->NeedInChildren<engine::Text>()->GetText();
  }
  static WorldSceneManager& MapManager() { return *WorldSceneManager::Instance(); }
  static World_MapNode& Map() { return *MapManager().mapNode; }
  static View_WorldUI& View() { return *MapManager().worldUI; }
};
