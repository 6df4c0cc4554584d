#pragma once

#include <span>

#include "framework/engine_names.h"
#include "level/stage/sight.h"
#include "level/stage/stage_plan.h"

class Src_PlayerControl;
namespace engine {
class HeldFace;
}

enum class FinaleMood { Cheers, Calm, Sad };  // a park's time was up: with a gift, or before the first one

// The day's last picture, like a family's photo: the hero in the middle, his client and his party beside him,
// all facing us before the work. What they worked with leaves it, and whatever else stands before them.
class Finale : public Component {
 public:
  ~Finale() override;

  void Begin(Src_PlayerControl* hero, SceneObject* client, FinaleMood mood);  // `client` may be none

 private:
  void ClearStage(const Src_PlayerControl& hero);
  void Leave(SceneObject* thing, float delay = 0);
  bool IsLeaving(const SceneObject* part) const;
  std::vector<SceneObject*> PrepareOutlook();
  void ThrowConfetti(SceneObject& confetti, Vec3 hero) const;

  void NoteFamily(const StagePlan::Result& plan);
  void NoteWork();
  float ShareOfWorkBehind(Vec3 middle, Vec3 lens) const;
  float CostOfView(Vec3 hero, float most) const;  // of what hides the family, or spoils the picture
  void ClearView(Vec3 lens);                      // what hides somebody all the same steps aside
  bool IsFree(Vec3 place);
  bool IsFreeBeside(Vec3 hero, Vec2 offset);
  bool IsWayFree(Vec3 from, Vec3 to, const SceneObject* leapsOver = nullptr);
  Vec3 HerosPlace(Vec3 from);
  // The first free one; the last if none is.
  Vec3 PlaceNear(Vec3 hero, std::span<const Vec2> offsets, Vec3 now);
  Vec3 Beside(Vec3 hero, Vec2 offset) const { return hero + view_ * Vec3(offset.x, 0, offset.y); }

  void Hop(SceneObject* figure, Vec3 place) const;
  void Leap(SceneObject* hero, Vec3 place) const;
  Routine BringClient(Ref<SceneObject> client, Vec3 hero, Vec3 place, bool claps);

  // Only while the picture is being arranged.
  std::vector<SceneObject*> leaving_;
  Sight sight_;
  std::vector<Vec3> seen_;   // places that matter, to the right, up, and away from the hero
  std::vector<Vec3> taken_;  // by somebody
  std::vector<Vec3> work_;   // pieces of today's
  std::vector<Collider*> found_;
  std::vector<std::unique_ptr<engine::HeldFace>> faces_;
  Quat view_ = kNoRotation;  // level, from the camera to the hero
  bool isAlone_ = false;
};
