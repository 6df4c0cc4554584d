#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "framework/engine_names.h"

namespace engine {
class Blades;
class Material;
class Texture;
}  // namespace engine

// A field of single blades of grass. An eraser removes them as it passes.
class Grass : public Component {
 public:
  enum class Level { 矩形, 圆形 };  // 圆形 has no layout yet: all its blades are at the world's origin
  enum class GrassUp { 朝上, 朝下, 朝左, 朝右, 朝前, 朝后 };

  void Sow();  // sows all blades again; call it only after OnStart
  // The positions of the blades cut since the last call; nullopt if none.
  std::optional<std::vector<Vec3>> CheckNewCutPos();

  Level _level = Level::矩形;
  float width = 1, height = 1;
  GrassUp grassUp = GrassUp::朝上;
  Vec3 offset{};            // the field's centre in world space
  Ref<SceneObject> eraser;  // may be null; its height above the field doesn't matter
  float _eraserRadius = 0.5f;
  std::shared_ptr<engine::Material> _grassMaterial;
  int _grassCount = 1024;
  std::shared_ptr<engine::Texture> maskTexture;  // nothing grows where it is transparent

  static void Describe(Type<Grass>& type);
  void OnStart() override;
  void OnFrame() override;

 private:
  Vec3 _grassUpDirection = kUp;
  Ref<engine::Blades> blades_;
  std::vector<int> _list_cutIdx;
};

DESCRIBED_ENUM(Grass::Level, 矩形, 圆形)
DESCRIBED_ENUM(Grass::GrassUp, 朝上, 朝下, 朝左, 朝右, 朝前, 朝后)

// Grows a Grass field over the first shrub platform, with the player as its eraser.
class CutGrassHandler_CS : public Component {
 public:
  void OnStart() override;

  Ref<Grass> _com_grass;
};
