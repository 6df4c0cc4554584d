#pragma once

#include <span>

#include "framework/engine_names.h"

class Src_PlayerControl;

// The day's last picture, like a family's photo: the cheering hero in the middle, his client and his party
// beside him, all facing us before the work. What they worked with leaves the picture.
class Finale : public Component {
 public:
  // After the tools are let go of; `client` may be none.
  void Begin(Src_PlayerControl* hero, SceneObject* client);

 private:
  struct Mark {  // a circle on the ground that somebody takes up
    Vec3 middle;
    float radius;
  };
  struct Thing {
    Bounds box;
    std::vector<Bounds> parts;  // of a large one
  };

  void ClearStage(const Src_PlayerControl& hero);
  void Dismiss(SceneObject* thing);
  void ThrowConfetti(SceneObject& confetti, Vec3 hero) const;
  void ShowOutlook();

  void NoteScenery(Vec3 around);
  int CountHidden(Vec3 hero) const;  // of the places that matter, those behind something
  bool IsFree(Vec3 place);
  bool IsWayFree(Vec3 from, Vec3 to);
  Vec3 HerosPlace(Vec3 from);
  Vec3 PlaceNear(Vec3 hero, std::span<const Vec2> offsets);  // the first free one; the last if none is
  Vec3 Beside(Vec3 hero, Vec2 offset) const { return hero + view_ * Vec3(offset.x, 0, offset.y); }

  void Hop(SceneObject* figure, Vec3 place) const;
  Routine BringClient(Ref<SceneObject> client, Vec3 hero, Vec3 place);

  std::vector<SceneObject*> leaving_;  // only while the picture is being arranged
  std::vector<Thing> scenery_;         // likewise
  std::vector<Mark> taken_;
  std::vector<Collider*> found_;
  Quat view_ = kNoRotation;  // level, from the camera to the hero
  bool isAlone_ = false;
};
