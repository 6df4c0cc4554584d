/*
 * Checks how renderers are swapped to a see-through material and later given their own back. The
 * fixture sets up an environment whose transparent material is glass, and the tests compare shared
 * materials after each change. Two tests call the environment directly, two move a character and
 * let frames run so that scene components react, and the last swaps one object's materials through
 * its own component.
 */
#include "level/plot/src_environment.h"

#include "engine/graphics/renderer.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "support/game_test.h"
#include "support/physics_props.h"

namespace {

using engine::Material;
using engine::Renderer;

class SeeThrough : public GameTestBase {
 protected:
  SeeThrough() { environment->transMat = glass; }

  static Renderer* Thing(std::shared_ptr<Material> material, SceneObject* parent = nullptr, Vec3 at = {}) {
    Renderer* renderer = props::Node("thing", at, parent)->Add<engine::MeshRenderer>();
    renderer->SetMaterial(std::move(material));
    return renderer;
  }

  // A level with nothing but its player's capsule.
  SceneObject* AddPlayer() {
    // The level is switched off as soon as it is added and serves to hold the environment and the
    // player.
    PlayManager* level = SceneObject::Create("level")->Add<PlayManager>();
    level->SetEnabled(false);
    level->environment = environment;
    SceneObject* player = props::Character("player", {0, 0, -3})->Object();
    level->player = player->Add<Src_PlayerControl>();
    return player;
  }

  const std::shared_ptr<Material> glass = std::make_shared<Material>();
  const std::shared_ptr<Material> wood = std::make_shared<Material>();
  const std::shared_ptr<Material> brick = std::make_shared<Material>();
  Src_Environment* environment = SceneObject::Create("builder")->Add<Src_Environment>();
};

TEST_F(SeeThrough, EachRendererGetsItsOwnMaterialBackEvenIfAnotherIsGone) {
  // The materials are mixed so that a shift shows: if originals were matched by position once gone
  // is destroyed, table would get the brick of wall.
  Renderer *box = Thing(wood), *gone = Thing(brick), *wall = Thing(brick), *table = Thing(wood);
  environment->AddToTransparentList({box, gone, wall, table});
  DestroyNow(gone->Object());
  environment->Transparency();
  // The second call finds glass in place and must not remember it as the original.
  environment->Transparency();
  EXPECT_EQ(wall->SharedMaterial(), glass);

  // box leaves the list while it is glass, so Opaque no longer reaches it.
  environment->RemoveFromTransparetList({box});
  environment->Once();
  environment->Opaque();
  EXPECT_EQ(box->SharedMaterial(), glass);
  EXPECT_EQ(wall->SharedMaterial(), brick);
  EXPECT_EQ(table->SharedMaterial(), wood);
}

TEST_F(SeeThrough, AWallComesBackInTheMaterialOfItsFirstRenderer) {
  Renderer *wall = Thing(brick), *frame = Thing(wood, wall->Object()), *other = Thing(brick);
  environment->AddIntersectWalls(2, {wall->Object()});
  environment->AddIntersectWalls(3, {other->Object()});
  // Group 2 has not been made transparent yet, so this must not paint frame in the brick of wall.
  environment->Opaque(2);
  EXPECT_EQ(frame->SharedMaterial(), wood);

  environment->Transparency(0);
  environment->Transparency(2);
  EXPECT_EQ(frame->SharedMaterial(), glass);
  EXPECT_EQ(other->SharedMaterial(), brick);
  environment->Opaque(2);
  EXPECT_EQ(frame->SharedMaterial(), brick);
}

TEST_F(SeeThrough, EachChildFollowsTheSideThatThePlayerIsOn) {
  SceneObject* things = SceneObject::Create("Need_Trans_Obj");
  Renderer *near = Thing(wood, things, {0, 0, 1}), *far = Thing(brick, things, {0, 0, 5});
  things->Add<Src_TransparentObj>();
  SceneObject* player = AddPlayer();
  // At exactly a child's z its look stays as it was: at 1 near is still wood, coming from -3, but
  // at 5 far is still glass, coming from 6. The order of the steps matters.
  const std::tuple<float, std::shared_ptr<Material>, std::shared_ptr<Material>> walk[] = {
      {1, wood, brick}, {2, glass, brick}, {6, glass, glass}, {5, glass, glass}, {0, wood, brick}};
  for (const auto& [z, nearLook, farLook] : walk) {
    player->SetPosition({0, 0, z});
    Frames();
    EXPECT_EQ(near->SharedMaterial(), nearLook) << z;
    EXPECT_EQ(far->SharedMaterial(), farLook) << z;
  }
}

TEST_F(SeeThrough, AGateSwitchesWhenThePlayerAndNobodyElseLeavesIt) {
  SceneObject* gate = props::Trigger("gate", {0, 1, 0})->Object();
  Renderer* arch = Thing(brick, gate);
  gate->Add<Src_TransparentDoor>();
  SceneObject* player = AddPlayer();
  // SetPosition jumps, so the stop at z 0 is what brings the character to the gate before it
  // leaves.
  const auto pass = [&](SceneObject* who, float toZ) {
    for (const float z : {0.f, toZ}) {
      who->SetPosition({0, 0, z});
      Frames(2);
    }
    return arch->SharedMaterial();
  };
  EXPECT_EQ(pass(props::Character("dog", {0, 0, -3})->Object(), 3), brick);
  EXPECT_EQ(pass(player, 3), glass);
  EXPECT_EQ(pass(player, -3), brick);
}

TEST_F(SeeThrough, ATranslucentObjectGetsAllItsMaterialsBack) {
  Renderer* renderer = Thing(wood);
  renderer->SetMaterials({wood, brick});
  TranslucentObject* object = renderer->Add<TranslucentObject>();
  object->TranslucentMaterial = glass;
  object->SetTranslucent();
  // A repeat must not store glass as the original, or wood and brick would be lost.
  object->SetTranslucent();
  EXPECT_THAT(renderer->SharedMaterials(), ElementsAre(glass));
  object->SetOriginMaterial();
  EXPECT_THAT(renderer->SharedMaterials(), ElementsAre(wood, brick));
}

}  // namespace
