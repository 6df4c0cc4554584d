#pragma once

#include "framework/engine_names.h"

class Src_PlayerControl;
namespace engine {
class HeldFace;
}

// Calm and Sad are for dinosaur parks in which the time ran out. The player is sad if no gift was won.
enum class FinaleMood { Cheers, Calm, Sad };

// The end of a day, arranged like a family photo where the day began: the player in the middle, the owner of
// the house and the party on both sides, all facing the camera.
class Finale : public Component {
 public:
  ~Finale() override;

  void Begin(Src_PlayerControl* hero, SceneObject* client, FinaleMood mood);  // `client` may be null

 private:
  void ThrowConfetti(SceneObject& confetti, Vec3 hero) const;

  std::vector<std::unique_ptr<engine::HeldFace>> faces_;
};
