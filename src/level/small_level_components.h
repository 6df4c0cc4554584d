// Small components for the level's templates.
#pragma once

#include "framework/engine_names.h"

namespace engine {
struct MeshData;
}

// Reports whether more than one collider is inside its trigger.
class Src_AreaChecker : public Component {
 public:
  bool colliding = false;

  void OnEnable() override { SetColliding(0); }
  void OnDisable() override { SetColliding(0); }
  void OnTriggerEnter(Collider* other) override { SetColliding(enterIndex_ + 1); }
  void OnTriggerExit(Collider* other) override { SetColliding(enterIndex_ - 1); }

 private:
  void SetColliding(int inside);

  int enterIndex_ = 0;
};

// Lists the bones of a bending surface when it wakes.
class BendBoneSurface : public Component {
 public:
  Ref<SceneObject> Transfrom_BoneRoot;
  std::vector<Ref<SceneObject>> List_AllBone;  // depth first, without the root

  SceneObject* GetNearesBone(Vec3 point) const;  // the first of equally near ones; null without bones

  static void Describe(Type<BendBoneSurface>& type);
  void OnWake() override;

 private:
  void AddBonesBelow(const SceneObject* parent);
};

// Attaches its object to the nearest bone of a BendBoneSurface.
class MoveWithBone : public Component {
 public:
  Ref<::BendBoneSurface> BendBoneSurface;

  void Stick();
  void UnStick();

  static void Describe(Type<MoveWithBone>& type);
  void OnStart() override { Stick(); }

 private:
  Ref<SceneObject> _stickBone;
};

class RecalculateSmoothNormals {
 public:
  // Gives all vertices at one position the same tangent, the average of their normals. An outline drawn
  // along these tangents doesn't tear at sharp edges. Vertices for which `tangents` had no entry get zero.
  // The tangents are not part of the mesh, as vertices have no room for them.
  static void SaveSmoothNormalsByMesh(const engine::MeshData& mesh, std::vector<engine::Vec4>& tangents);
};
