/*
 * Combines two coloured boards into one skinned body and checks the result in a screenshot. The
 * body is built first with a material for each part and then with a single one, and both must look
 * the same. Points on the boards are projected through the main camera, and the pixels found there
 * are reduced to colour letters.
 */
#include "characters/u_combine_skinned_mgr.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/texture.h"
#include "engine/host/display.h"
#include "engine/host/screen.h"
#include "support/game_test.h"

using engine::SkinnedMeshRenderer;
using Vela::Skin::UCombineSkinnedMgr;

namespace {

class CombiningTest : public GameTestBase {
 protected:
  CombiningTest() {
    engine::Screen::SetSize(135, 240);
    SceneObject* camera = Spawn(
        R"({"tag": "MainCamera", "at": [0, 1, -8], "components": [{"type": "Camera", "background": "#000000"}]})");
    camera->Need<engine::Camera>()->fieldOfView = 30;
  }

  // Attaches a board to the bone. A texture of the colour `picture` covers the board's lower half.
  SkinnedMeshRenderer* Board(std::string_view bone, Color picture, Color tint) {
    SceneObject* board = Spawn(Concat(
        R"({"model": "character", "active": false, "parts": [{"box": [0.3, 0.3, 0.1], "colour": "white",
                   "picture": [0, 0, 1, 1], "bone": ")",
        bone, R"("}]})"));
    auto* renderer = board->Need<SkinnedMeshRenderer>();
    // The upper half stays transparent, and the tint is expected to show there. The painted lower
    // half must keep its own colour.
    auto texture = std::make_shared<engine::Texture>(64, 64, Color{0, 0, 0, 0});
    for (int y = 0; y < 32; y++)
      for (int column = 0; column < 64; column++) texture->SetPixel(column, y, picture);
    renderer->OwnMaterial()->SetTexture("_MainTex", texture);
    renderer->SetTint(tint);
    return renderer;
  }

  static std::string SeenAt(const engine::Screenshot& picture, Vec3 point) {
    const glm::ivec2 at = engine::Camera::Main()->WorldToScreen(point);
    // Screen points count y from the bottom, but the picture's rows start at the top. In a picture
    // 240 high, y = 0 is row 239. Each pixel takes four bytes.
    const uint8_t* pixel = &picture.pixels[((picture.height - 1 - at.y) * picture.width + at.x) * 4];
    // Names the channels brighter than 110 of 255, so shading does not matter as long as a colour
    // stays clearly lit. Red and green together give "rg".
    return Concat(pixel[0] > 110 ? "r" : "", pixel[1] > 110 ? "g" : "", pixel[2] > 110 ? "b" : "");
  }
};

TEST_F(CombiningTest, ABodyKeepsThePicturesAndTintsOfItsParts) {
  SceneObject* skeleton = Spawn(R"({"model": "character"})");
  SkinnedMeshRenderer* const parts[] = {Board("hand.L", {1, 0, 0}, {0, 1, 0}),
                                        Board("hand.R", {0, 0, 1}, {1, 1, 0})};
  // Both passes use the same skeleton, so the second must replace the two materials of the first
  // with one.
  for (const bool combine : {false, true}) {
    SCOPED_TRACE(combine);
    UCombineSkinnedMgr::CombineObject(skeleton, parts, combine);
    EXPECT_EQ(skeleton->Need<SkinnedMeshRenderer>()->MaterialCount(), combine ? 1 : 2);
    Frames();
    const engine::Screenshot picture = engine::Display::TakeScreenshot();
    const auto seen = [&](std::string_view bone, float height) {
      // The box is 0.1 deep, so -0.05 is its face towards the camera. Heights of 0.08 up and down
      // lie well inside its half height of 0.15.
      return SeenAt(picture, skeleton->NeedInChildren(bone)->ToWorld({0, height, -0.05f}));
    };
    EXPECT_EQ(seen("hand.L", -0.08f), "r");
    EXPECT_EQ(seen("hand.R", -0.08f), "b");
    EXPECT_EQ(seen("hand.L", 0.08f), "g");
    EXPECT_EQ(seen("hand.R", 0.08f), "rg");
  }
  // The last pass was the combining one, so this texture is the shared atlas. It must be
  // COMBINE_TEXTURE_MAX wide and high.
  const auto& atlas = skeleton->Need<SkinnedMeshRenderer>()->SharedMaterial()->GetTexture("_MainTex");
  EXPECT_EQ(atlas->Size(), glm::ivec2(UCombineSkinnedMgr::COMBINE_TEXTURE_MAX));
}

}  // namespace
