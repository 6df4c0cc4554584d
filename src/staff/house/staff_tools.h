#pragma once

#include <functional>
#include <vector>

#include "framework/engine_names.h"

class StaffTools {
 public:
  // A free spot on this piece of floor, away from its edges; the last one tried if none is free.
  static Vec3 GetRandomPositionInPlane(const SceneObject* plane);
  // A free spot near the player, in the same room; the player's own position if none is free.
  static Vec3 GetNearestOpenSpace(bool containsPlayerCollider);
  static bool JudgePosition(int roomId, Vec3 point, bool containsPlayerCollider);  // true if NOT usable

  // Turns a piece of interface into a sign in the world, such as a buy tip or a lock: it gets a canvas, a
  // billboard, the layer UI_3D and a hundredth of its size.
  static void MakeWorldSign(Ref<SceneObject> sign);
};

struct SFlyRange {
  float range1 = 0, range2 = 0;

  float Pick() const { return Random::Range(range1, range2); }
  static void Describe(Type<SFlyRange>& type);
};

struct SFlyIntRange {
  int range1 = 0, range2 = 0;  // range2 is excluded

  int Pick() const { return Random::Range(range1, range2); }
  static void Describe(Type<SFlyIntRange>& type);
};

// Stars that burst from a point in the house and then fly into a node of the interface.
class Fly3DToUI : public Component {
 public:
  Ref<SceneObject> particleTemplate;
  SFlyIntRange particleCount{15, 30};
  SFlyRange diffuseTime{1, 2};
  SFlyRange diffuseRange{0, 2};  // world units
  SFlyRange flyToTargetTime{1, 2};

  void Fly(Vec3 origin, SceneObject* node, std::function<void()> callback);
  void Stop();  // a burst that is still spreading never calls its callback

  static void Describe(Type<Fly3DToUI>& type);
  void OnDestroy() override { Stop(); }

 private:
  void FlyHome(std::function<void()> callback);

  std::vector<Ref<SceneObject>> list;
};
