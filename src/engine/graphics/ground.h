// Things on the ground that have no mesh. Each follows its object's position, heading and scale.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/scene/component.h"

namespace engine {

struct DrawView;

// Meadow, pavement or road: a flat rectangle with soft patches of two similar colours. All are drawn in one
// call.
class GroundPatch : public Component {
 public:
  Vec2 size{10, 10};
  Color colour;
  std::optional<Color> patches;
  float patchScale = 1;  // patches per unit

  static void DrawAll(const DrawView& view);

  void OnEnable() override;
  void OnDisable() override;
  static void Describe(Type<GroundPatch>& type);
};

// Marks a place with a ring or rounded rectangle: a rim with a white edge, and a fill that fades towards the
// centre. All marks are drawn in one call.
class GroundMark : public Component {
 public:
  Vec2 size{2, 2};
  float round = 1;       // radius of the corners; with half of `size`, the mark is a circle
  float rim = 0.1f;      // width of the rim; 0 fills the whole shape evenly
  bool hem = true;       // draws the white edge
  float height = 0.03f;  // above its object, to be visible on lawns and floors
  Color colour = Color::Hex(0xFFB43A);

  static void DrawAll(const DrawView& view);

  void OnEnable() override;
  void OnDisable() override;
  static void Describe(Type<GroundMark>& type);
};

// Loose clumps of grass in strips along fences and kerbs.
class LooseTufts : public Component {
 public:
  struct Strip {
    Vec2 from{}, to{};  // x and z
    int clumps = 10;
    int tufts = 3;  // per clump
    float spread = 0.1f;
    uint32_t seed = 5;
    std::vector<Vec4> without;  // rectangles (x, z, x, z) without tufts

    static void Describe(Type<Strip>& type);
  };

  float height = 0.17f, halfWidth = 0.03f, lean = 0.6f;
  Color root = Color::Hex(0x6DB656), middle = Color::Hex(0x78C45C), tip = Color::Hex(0xA2DB72);
  std::vector<Strip> strips;  // later changes only show after the component is enabled again

  static void DrawAll(const DrawView& view);

  void OnEnable() override;
  void OnDisable() override;
  static void Describe(Type<LooseTufts>& type);

 private:
  struct Scattered;
  std::shared_ptr<Scattered> scattered_;
};

}  // namespace engine
