/*
 * Checks how the main camera takes its view from virtual cameras: it follows one, blends to
 * another and back, and ignores those of another group. Switching near and far on and off drives
 * it, and a frame must run before a result can be read.
 */
#include "engine/cameras/camera_blender.h"

#include "engine/graphics/camera.h"
#include "support/game_test.h"

namespace engine {
namespace {

class CameraBlenderTest : public GameTestBase {
 protected:
  CameraBlenderTest() { Frames(); }
  float X() const { return main->Position().x; }

  // The blender on "far" says 9 seconds, but blends must take the 0.5 s of the one on "main".
  SceneObject* rig = Spawn(R"({"nodes": [
    {"name": "main", "components": [{"type": "Camera"},
      {"type": "CameraBlender", "defaultBlend": {"style": "Linear", "seconds": 0.5}}]},
    {"name": "player"},
    {"name": "near", "components": [
      {"type": "VirtualCamera", "follow": "player", "lookAt": "player", "offset": [0, 10, -10]}]},
    {"name": "far", "at": [10, 10, 0], "turn": [45, 90, 0], "active": false, "components": [
      {"type": "VirtualCamera", "fieldOfView": 60}, {"type": "CameraBlender", "defaultBlend": {"seconds": 9}}]}]})");
  SceneObject *main = rig->Child(0), *player = rig->Child(1), *near = rig->Child(2), *far = rig->Child(3);
  CameraBlender* blender = main->Get<CameraBlender>();
};

TEST_F(CameraBlenderTest, FollowsAndLooksFromTheFirstFrame) {
  EXPECT_EQ(main->Position(), Vec3(0, 10, -10));
  player->SetPosition({3, 0, 0});
  Frames();
  EXPECT_EQ(X(), 3);
  // The camera is 10 above and 10 behind the player, hence 45 degrees.
  EXPECT_NEAR(main->EulerAngles().x, 45, 1e-3);
}

TEST_F(CameraBlenderTest, ShowingTheSameCameraEveryFrameDoesNotRestartTheBlend) {
  for (int frame = 1; frame <= 25; frame++) {
    near->SetActive(false);
    far->SetActive(false);
    far->SetActive(true);
    Frames();
    // A blend of 0.5 s takes 25 frames of 0.02 s, so the 10 units are covered in steps of 0.4.
    ASSERT_NEAR(X(), 0.4f * frame, 1e-3);
    ASSERT_NEAR(main->Right().y, 0, 1e-4) << "the horizon must stay level";
  }
  EXPECT_FALSE(blender->IsBlending());
  EXPECT_EQ(main->Need<Camera>()->fieldOfView, 60);
}

TEST_F(CameraBlenderTest, BlendsBackFromWhereItIsAndReadsTheBlendAtTheEndOfTheFrame) {
  far->SetActive(true);
  Frames(10);
  far->SetActive(false);
  Frames();
  // Ten frames lead to 4; the way back starts there and covers 1/25 of it, 0.16, in its first
  // frame.
  EXPECT_NEAR(X(), 3.84f, 1e-3);

  far->SetActive(true);
  blender->defaultBlend.style = BlendStyle::Cut;
  Frames();
  EXPECT_EQ(X(), 10);
}

TEST_F(CameraBlenderTest, AnotherGroupLeavesTheViewAlone) {
  far->Need<VirtualCamera>()->group = "race";
  far->SetActive(true);
  Frames(5);
  EXPECT_EQ(X(), 0);
}

}  // namespace
}  // namespace engine
