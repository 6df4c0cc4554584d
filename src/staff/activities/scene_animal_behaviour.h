#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "staff/activities/side_activities.h"

class VenueAnimal;

// Times are in seconds, speeds in units per second, radii in units.
struct OpenParams_MetaVenueAnimal : engine::Asset {
  float chicken_moveDuration{}, chicken_idleDuration{}, chicken_defaultMoveSpd{}, chicken_goToEatMoveSpd{},
      chicken_EatAreaRadius{};
  float pig_moveDuration{}, pig_idleDuration{}, pig_defaultMoveSpd{}, pig_goToEatMoveSpd{},
      pig_EatAreaRadius{};

  static void Describe(Type<OpenParams_MetaVenueAnimal>& type);
};

struct SceneAnimalStorageData {
  bool hasShownGuide = false;  // set once the player has spread feed

  static void Describe(Type<SceneAnimalStorageData>& type);
};

// Puts animals into the farm's coop and pigsty, depending on their furniture, and lets the player feed them.
class SceneAnimalBehaviour : public Component {
 public:
  using Kind = MetaHandler::SceneAnimal::Kind;

  std::shared_ptr<OpenParams_MetaVenueAnimal> op;
  bool isAffect = false;  // whether the farm is shown and set up

  void Init();
  std::optional<Kind> GetTypeFromScrFurnNode(const StaffFurnitureNode* node) const;
  void ChangeFurnAnimal(Kind kind, int furnLv);  // level 0 has no animals
  void EnterOrExitRoom(int roomId, bool isEnter);
  void SetInScope(Kind kind, bool isIn) { venues_[kind].isInScope = isIn; }
  void CheckCanSpread(Kind kind);  // sets canSpread to whether this kind can be fed, ignoring the other kind
  void CreateRiceEvent();
  void CheckShowGuideArrow();

  static void Describe(Type<SceneAnimalBehaviour>& type);
  void OnWake() override;
  void OnFrame() override;

 private:
  struct Venue {
    Ref<SceneObject> room;
    Ref<StaffFurnitureNode> furniture;
    std::vector<Ref<VenueAnimal>> animals;
    bool isInScope = false;  // the player is in the room
  };

  Routine CheckVenue();
  void Begin();
  void InstallFeedEvent();
  void CreateAnimal(Kind kind, const std::string& path);
  void Puff(Vec3 position);

  SceneAnimalStorageData storage_;
  std::array<Venue, MetaHandler::SceneAnimal::kKinds> venues_;
  Ref<SceneObject> container_;
  Ref<SceneObject> guideArrow_;
  Ref<SceneObject> feedEffect_;
};

// Belongs on the object of an animator. Runs its action near the start of one clip, each time the clip plays.
class ScrAniEventReceiver : public Component {
 public:
  std::string eventName;

  ScrAniEventReceiver* SetEventName(std::string name);
  ScrAniEventReceiver* SetClipName(std::string name);
  ScrAniEventReceiver* SetAction(std::function<void()> action);
  void HandleAnimationEvent(std::string message);

  static void Describe(Type<ScrAniEventReceiver>& type);
  void OnStart() override;

 private:
  std::string _clipName;
  std::function<void()> _action;
};
