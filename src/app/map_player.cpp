/*
 * Taps the first control on a short list that accepts a tap, provided that the world map's manager
 * has been initialised.
 */
#include "app/map_player.h"

#include "engine/interface/pointer.h"
#include "world_map/world_scene_manager.h"

namespace {

// The order is the priority: any_of stops at the first tap that succeeds, so one call makes at
// most one successful tap.
constexpr std::string_view kWaysOn[] = {"Panel_OffLine/collect", "unlock_ui/drive_on"};

}  // namespace

bool MapPlayer::Attend() {
  return WorldSceneManager::IsInitialized() && std::ranges::any_of(kWaysOn, [](std::string_view name) {
           return engine::FeedTap(engine::FindControl(name));
         });
}
