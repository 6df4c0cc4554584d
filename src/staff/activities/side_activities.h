// The functions through which the rest of the game uses the farm's activities and the advert after a
// purchase, without access to their components. They work only in the house's scene.
#pragma once

#include <array>
#include <string>

#include "framework/engine_names.h"

class StaffFurnitureNode;

namespace MetaHandler {

struct SceneAnimal {
  enum Kind { kChicken, kPig, kKinds };

  struct OpenData {
    static inline PerRun<bool> canSpread;  // the player stands where animals are fed
    static inline PerRun<int> no;          // animals that have reached the feed since it was last spread
    static inline PerRun<std::array<float, kKinds>> audioLength;  // seconds left of each kind's sound
  };

  struct Sender {
    static void Init();                                  // called at each arrival in a house
    static void SelectFurnScr(StaffFurnitureNode* scr);  // call it when `scr` shows another variant
    static void EnterOrExitRoom(int roomId, bool isEnter);
    static void CanShowGuideArrow();  // shows the arrow, unless the player has already fed the animals
  };
};

struct WaterPlant {
  struct OpenData {
    static inline PerRun<bool> canWater;  // the player stands on planted soil
  };

  struct Sender {
    static void Init();  // called at each arrival in a house
  };
};

struct BuyNoAdFurn {
  struct Sender {
    static void BuyFurn(int roomId, int groupIndex, int idx);  // called before the purchase is applied
  };
};

}  // namespace MetaHandler

// Triggers an interstitial advert after some purchases of furniture for gold.
class BuyNoAdFurnBehaviour : public Component {
 public:
  void BuyFurn(int roomId, int groupIndex, int idx);

  static void Describe(Type<BuyNoAdFurnBehaviour>& type);
};

// Ends when all assets with this address or label are in the resource cache, or have failed to load.
Routine LoadedIntoCache(std::string key);
