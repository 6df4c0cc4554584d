// Tests the faces of the game's characters.
#include "engine/animation/animator.h"
#include "engine/graphics/renderer.h"
#include "engine/mesh/mesh.h"
#include "support/game_test.h"

namespace engine {
namespace {

constexpr float kLongestPause = 5;  // between two blinks

// Reads a face from its bones, since the expressions are made by moving, scaling and turning them.
struct Face {
  SceneObject* Bone(const char* name) const { return person->NeedInChildren(name); }
  // Shapes that aren't wanted sit further back, inside the head, so the depth tells which one can
  // be seen.
  bool Shows(const char* shape) const { return Bone(shape)->LocalPosition().z > 0.195f; }
  bool IsBlinking() const { return Bone("eyes")->LocalScale().y < 0.5f; }
  // A sad mouth is the usual one turned upside down.
  bool IsSad() const { return Bone("mouth")->Up().y < -0.5f; }

  // Must come before animator, which is looked up from it when only the person is given.
  SceneObject* person;
  Animator* animator = person->Get<Animator>();
};

class FaceTest : public GameTestBase {
 protected:
  // Both texts are pasted into the JSON as they are. The controller may therefore be an object,
  // and a file name has to bring its own quotes, as the default does.
  Face Meet(std::string_view who, std::string_view controller = R"("motion/worker.controller")") {
    return {Spawn(Concat(R"({"model": "character", "who": ")", who,
                         R"(", "components": [{"type": "Animator", "controller": )", controller, "}]}"))};
  }
};

TEST_F(FaceTest, EverybodyBlinksAtTheirOwnPaceEvenWithRestingArms) {
  const Face faces[] = {Meet("worker"), Meet("employee_1"), Meet("owner_1", R"("motion/owner.controller")"),
                        Meet("player", R"({"motion": "motion/humanoid.motion", "face": "calm",
                                           "states": {"poses": {"arms": "still_wave"}}})")};
  // Counts frames with shut eyes, not blinks. The loop lasts twice the longest pause, so that
  // everybody is sure to blink, and together counts the frames that two or more share.
  int blinks[4] = {}, together = 0;
  for (float time = 0; time < 2 * kLongestPause; time += Time::FrameSeconds()) {
    int shut = 0;
    for (int i = 0; i < 4; i++) {
      if (!faces[i].IsBlinking()) continue;
      ++blinks[i];
      ++shut;
    }
    if (shut > 1) ++together;
    Frames();
  }
  for (const int frames : blinks) EXPECT_GT(frames, 2);
  EXPECT_LT(together, 6);
}

TEST_F(FaceTest, AStateHasItsFaceAndARequestedFaceStaysUntilItIsReleased) {
  const Face hero = Meet("worker");
  Frames(5);
  EXPECT_TRUE(hero.Shows("mouth"));
  EXPECT_TRUE(hero.Shows("eyes"));
  EXPECT_FALSE(hero.Shows("mouth_open"));
  EXPECT_FALSE(hero.IsSad());
  hero.animator->SetTrigger("success");
  RunFor(1);
  EXPECT_TRUE(hero.Shows("mouth_open"));
  EXPECT_TRUE(hero.Shows("eyes_happy"));
  EXPECT_FALSE(hero.Shows("mouth"));

  // An optional lets the test choose the moment of release: the face is held until reset destroys
  // the holder.
  std::optional<HeldFace> face(std::in_place, hero.animator, "sad");
  RunFor(0.3f);
  EXPECT_TRUE(hero.IsSad());
  EXPECT_TRUE(hero.Shows("mouth"));
  EXPECT_FALSE(hero.Shows("mouth_open"));
  hero.animator->SetTrigger("move");
  // Hiding resets an animator to its first state, but a held face has to survive that as well as
  // the new trigger.
  hero.person->SetActive(false);
  hero.person->SetActive(true);
  RunFor(0.3f);
  EXPECT_TRUE(hero.IsSad());
  face.reset();
  RunFor(0.3f);
  EXPECT_TRUE(!hero.IsSad() && hero.Shows("mouth"));
}

TEST_F(FaceTest, AFaceIsCheapToDrawAndThrowsNoShadow) {
  const SceneObject* body = Spawn(R"({"model": "character", "who": "worker"})");
  const Mesh& mesh = *body->Need<Renderer>()->GetMesh();
  EXPECT_LT(mesh.Data().vertices.size(), 7000u);
  std::vector<std::string> casting;
  // Collects the bones that the coarse mesh still has vertices for. The head must be among them,
  // and the small parts of the face must not.
  for (const Vertex& vertex : mesh.Coarse().vertices) casting.push_back(mesh.Bones()[vertex.bone].name);
  EXPECT_THAT(casting, testing::Contains("head"));
  EXPECT_THAT(casting, testing::Not(testing::Contains(testing::AnyOf("eyes", "mouth", "brow.L"))));
}

}  // namespace
}  // namespace engine
