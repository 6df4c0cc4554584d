#pragma once

#include <span>

#include "framework/engine_names.h"

class Src_PlayerControl;

// The day's last picture. The cheering hero hops clear of tools and props, his client and his party join him,
// and the camera closes in from low enough to have the client's house behind them.
class Finale : public Component {
 public:
  void Begin(Src_PlayerControl* hero,
             SceneObject* client);  // after the tools are let go of; `client` may be none

 private:
  struct Mark {  // a circle on the ground that somebody or something takes up
    Vec3 middle;
    float radius;
  };

  void NoteParkedTools();
  void NoteFlowers();
  int CountInForeground(Vec3 hero);
  bool IsFree(Vec3 place);
  bool IsWayFree(Vec3 from, Vec3 to);
  Vec3 HerosPlace(Vec3 from);
  Vec3 PlaceNear(Vec3 hero, std::span<const Vec3> offsets);  // the first free one; the last if none is

  void Hop(SceneObject* figure, Vec3 place) const;
  Routine BringClient(Ref<SceneObject> client, Vec3 hero, Vec3 place);

  std::vector<Mark> taken_;
  std::vector<Collider*> found_;
  Quat view_ = kNoRotation;  // level, from the camera to the hero
};
