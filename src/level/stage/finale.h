#pragma once

#include "framework/engine_names.h"

class Src_PlayerControl;
namespace engine {
class HeldFace;
}

enum class FinaleMood { Cheers, Calm, Sad };  // a park's time was up: with a gift, or before the first one

// The day's last picture, like a family's photo, taken where the day began: the hero in the middle, his
// client and his party beside him, all facing us before the work.
class Finale : public Component {
 public:
  ~Finale() override;

  void Begin(Src_PlayerControl* hero, SceneObject* client, FinaleMood mood);  // `client` may be none

 private:
  void ThrowConfetti(SceneObject& confetti, Vec3 hero) const;

  std::vector<std::unique_ptr<engine::HeldFace>> faces_;
};
