/*
 * Checks the lookups that throw instead of returning null, first with things that are there, then
 * by the text of the error. A shed with a door and a knob below it serves both tests.
 */
#include "engine/graphics/camera.h"
#include "engine/physics/collider.h"
#include "support/game_test.h"

namespace {

using engine::BoxCollider;
using engine::Camera;
using testing::ThrowsMessage;

class Insisting : public GameTestBase {
 protected:
  const Ref<SceneObject> shed = Spawn(R"({"name": "shed", "nodes": [
      {"name": "door", "components": [{"type": "BoxCollider"}], "nodes": [{"name": "knob"}]}]})");
};

TEST_F(Insisting, GivesWhatIsThere) {
  const SceneObject* door = shed->Child(0);
  EXPECT_EQ(shed->NeedChild(0), door);
  EXPECT_EQ(shed->NeedChild("door/knob"), door->Child(0));
  EXPECT_EQ(shed->NeedInChildren("knob"), door->Child(0));
  EXPECT_EQ(shed->NeedInChildren<Collider>(), door->Need<BoxCollider>());
  EXPECT_EQ(door->Child(0)->NeedInParents<Collider>(), door->Get<BoxCollider>());
}

TEST_F(Insisting, NamesWhatIsMissingAndWhere) {
  const SceneObject* door = shed->Child(0);
  const std::pair<std::function<void()>, const char*> cases[] = {
      {[&] { door->NeedChild(1); }, "shed/door needs a child number 1"},
      {[&] { shed->NeedChild("knob"); }, "shed needs a child \"knob\""},
      {[&] { door->NeedInChildren("door"); }, "shed/door needs a node \"door\""},
      {[&] { shed->Need<BoxCollider>(); }, "shed needs a BoxCollider on it"},
      {[&] { door->NeedInChildren<Camera>(); }, "shed/door needs a Camera on or below it"},
      {[&] { shed->NeedInParents<Collider>(); }, "shed needs a Collider on or above it"},
      {[] { Ref<const Camera>()->Object(); }, "a reference to a Camera that is empty"},
  };
  for (const auto& [lookUp, message] : cases) {
    EXPECT_THAT(lookUp, ThrowsMessage<std::runtime_error>(HasSubstr(message)));
  }
}

}  // namespace
