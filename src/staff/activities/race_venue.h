// The track that the race's pop-ups show: a small scene far from the house, with a camera of its own.
#pragma once

#include <optional>
#include <vector>

#include "staff/activities/race_rules.h"

namespace engine {
class Animator;
class CameraBlender;
class Mesh;
class Texture;
class VirtualCamera;
}  // namespace engine
class RaceEventBehaviour;
class StaffNpcGenerator;

struct Man {
  int runner = -1;  // index in the race's `npcs`
  Ref<SceneObject> object;
  Vec3 origin{};       // the runner's position on the start line
  float moveDist = 0;  // length of one step
  Ref<StaffNpcGenerator> generator;
  Ref<engine::Animator> animator;
  bool canCheer = false;
  std::vector<std::shared_ptr<const engine::Mesh>> toBake{};  // the figure's meshes still to prepare
  RoutineHandle walk;
};

// The runners' figures. When the track is shown, they walk the steps taken since the player last saw it.
class ManHandler {
 public:
  ManHandler(RaceEventBehaviour* race, const SceneObject* venue);

  SceneObject* playerObj() const { return mans_.at(kPlayerLane).object; }
  void ShowMan();
  bool BuildNext();  // builds the next missing piece; false if all are ready
  void DestroyMans();

 private:
  void Build(int lane);
  static void ListMeshes(Man& man);
  bool DressPlayer();                     // false if the figure already wears the player's clothes
  bool Animate(Man& man, ManData& data);  // returns whether the runner has steps to walk

  Ref<RaceEventBehaviour> race_;
  Ref<SceneObject> roleNode_, arrow_;
  Vec3 startPos_, endPos_;
  std::array<Man, kRaceLanes> mans_;  // by lane
};

// When the track is shown, cuts to the first camera and then glides to the second.
class CameraHandler {
 public:
  CameraHandler(RaceEventBehaviour* race, const SceneObject* venue);

  void DoAni(SceneObject* playerObj);

 private:
  void Lead(int camera);

  Ref<RaceEventBehaviour> race_;
  std::vector<Ref<engine::VirtualCamera>> cameras_;
  // The first blender is the one in use. The one at index 1 + i only stores the blend for camera i.
  std::vector<Ref<engine::CameraBlender>> brains_;
};

class MiniGame {
 public:
  explicit MiniGame(RaceEventBehaviour* race);

  std::shared_ptr<engine::Texture> renderTexture;
  ManDataHandler manDataHandler;
  std::optional<ManHandler> manHandler;  // created with the venue, like cameraHandler
  std::optional<CameraHandler> cameraHandler;

  // Prepares the venue before it is shown, one piece per frame, so that showing it doesn't freeze the game.
  // Returns false when everything is ready.
  bool PrepareNext();
  void ShowVenue(engine::Image* rawImage);
  void HideVenue();

 private:
  void BuildVenue();

  Ref<RaceEventBehaviour> race_;
  Ref<SceneObject> venue_;  // null until it is first needed
};

// Moves a piece of the venue's decoration in circles around its original position.
class RaceManRandomMove : public Component {
 public:
  void OnStart() override;
  void OnFrame() override;

 private:
  Vec3 centre_{};
  float depth_ = 0;
  float seconds_ = 0;
};
