/*
 * Dresses role generators in clothes and checks the single skinned mesh that results. The fixture
 * loads the skin assets into a dictionary that the tests share, then each test spawns a generator,
 * calls Init, changes its clothes and looks at the renderer on its first child. Clothes go two
 * ways: through the saved equipment and ChangeEquipment, or as pieces handed straight to
 * RefreshSkinData3. Pieces with equal materials must end up in one sub-mesh, and equal clothes
 * must give equal meshes.
 */
#include "characters/staff_role_generator.h"

#include "engine/assets/assets.h"
#include "engine/assets/content.h"
#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "framework/tessel/res.h"
#include "state/save/equipment_manager.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_save_data.h"
#include "state/tables/new_config.h"
#include "support/game_test.h"

namespace {
using engine::SkinnedMeshRenderer;

constexpr int kSuit = 12101, kCanvasTop = 11207, kCanvasHat = 11107;

class RoleBodyTest : public GameTestBase {
 protected:
  RoleBodyTest() {
    Copy(engine::BuiltIn("SceneCommon"));
    StaffSaveData::InitData();
    for (const std::string& address : engine::AddressesBelow("Assets/Arts/装扮皮肤功能/"))
      (*Res::objDic)[address] = engine::LoadAnyNow(address);
  }

  // Each call spawns a new object, so two roles with the same id can be compared with each other.
  // The base names the prefab, and Init must run before the role is used.
  StaffRoleGenerator* Role(int id, std::string_view base = "DressedHumanoid") {
    auto* role =
        Spawn(Concat(R"({"like": "Assets/Greenhold/base/)", base, R"(.prefab"})"))->Get<StaffRoleGenerator>();
    role->Init(id, true, "");
    return role;
  }

  static SkinnedMeshRenderer* BodyOf(const Component* generator) {
    return generator->Object()->Child(0)->Get<SkinnedMeshRenderer>();
  }

  // The skin is first recorded in the equipment and then put on this role. Without the first step,
  // a role that is spawned later would not know of it. A skinId of -1 takes the part off.
  static void Wear(StaffRoleGenerator* role, ESkinPart part, int skinId) {
    EquipmentManager::Instance()->EquipmenetSkin(role->id, skinId, part);
    role->ChangeEquipment(role->id, part, skinId);
  }

  // The sum of all vertex colours, which doesn't depend on the order of the vertices.
  static uint64_t LookOf(const SkinnedMeshRenderer* body) {
    // The colour is packed before it is added: red 1, green 2 and blue 3 count as 65536 + 512 + 3
    // = 66051. Different looks can share a sum, so equal sums are only a strong hint.
    uint64_t sum = 0;
    for (const engine::Vertex& vertex : body->GetMesh()->Data().vertices)
      sum += vertex.red << 16 | vertex.green << 8 | vertex.blue;
    return sum;
  }
};

TEST_F(RoleBodyTest, WithoutSkinsRolesLookLikeTheirModelsAndHaveOneSubMesh) {
  const std::tuple<int, std::string, std::string> cases[] = {{0, "DressedHumanoid", "player"},
                                                             {0, "WorkingHumanoid", "worker"},
                                                             {1, "DressedHumanoid", "companion"}};
  for (const auto& [id, base, who] : cases) {
    const StaffRoleGenerator* role = Role(id, base);
    const SkinnedMeshRenderer* body = BodyOf(role);
    const SceneObject* drawn = Spawn(R"({"model": "character", "who": ")" + who + "\"}");
    EXPECT_EQ(LookOf(body), LookOf(drawn->Get<SkinnedMeshRenderer>())) << who;
    EXPECT_EQ(body->GetMesh()->SubMeshCount(), 1);
    EXPECT_EQ(role->root->GetAll<SkinnedMeshRenderer>().size(), 1u);
    EXPECT_EQ(body->GetMesh(), BodyOf(Role(id, base))->GetMesh());
    // Bone i of the renderer has to be the node of this very role that bears the name of the
    // mesh's bone i, since skinning pairs them by index.
    for (size_t i = 0; i < body->GetMesh()->Bones().size(); i++)
      EXPECT_EQ(body->Bones().at(i).Get(), role->root->FindInChildren(body->GetMesh()->Bones()[i].name));
  }
}

TEST_F(RoleBodyTest, ASuitIsPutOnAndTakenOffAsAWhole) {
  StaffRoleGenerator* role = Role(0);
  // A copy of the trousers from before the suit, to compare with at the end.
  const PartModel dungarees = role->leg;
  Wear(role, ESkinPart::上下装, kSuit);
  EXPECT_EQ(role->body->Root()->name, "背带_上衣_绿");
  EXPECT_EQ(role->leg->Root()->name, "背带_裤子_绿");
  const PartModel shoes = role->foot;
  role->ChangeEquipment(0, ESkinPart::上下装, -1);  // has no effect: only other clothes replace a suit
  EXPECT_EQ(role->body->Root()->name, "背带_上衣_绿");
  EXPECT_EQ(role->foot, shoes);
  Wear(role, ESkinPart::上衣, kCanvasTop);
  Wear(role, ESkinPart::头部, kCanvasHat);
  EXPECT_EQ(role->leg->Root()->name, "默认_裤子_无背带") << "a bib would poke through the top";
  // The new role is dressed from what Wear recorded, so changing clothes step by step must lead to
  // the same mesh as starting with them.
  EXPECT_EQ(BodyOf(role)->GetMesh(), BodyOf(Role(0))->GetMesh());
  Wear(role, ESkinPart::上衣, -1);
  EXPECT_EQ(role->leg, dungarees);
}

TEST_F(RoleBodyTest, EverySkinHasItsModels) {
  const std::vector<int> skins = ItemDataSystem::GetTypeItems(ItemTypeEnum::皮肤);
  // With an empty list the loops below would pass without checking anything.
  ASSERT_THAT(skins, testing::Not(IsEmpty()));
  for (const int roleId : {0, 1}) {
    StaffRoleGenerator* role = Role(roleId);
    for (const int skin : skins) {
      // The skins are put on one after another without undressing, so each is also tried over
      // whatever the skins before it left behind.
      Wear(role, *engine::ParseEnum<ESkinPart>(NewConfig::data_Items().Items.Get(skin)->subtype), skin);
      ASSERT_TRUE(role->head) << skin;
      ASSERT_TRUE(role->body) << skin;
      ASSERT_TRUE(role->leg) << skin;
      ASSERT_TRUE(role->foot) << skin;
    }
  }
}

TEST_F(RoleBodyTest, SkinPiecesTakeTheBodysMaterialAndEqualMaterialsMerge) {
  engine::SetContent("肤色.mat", "{}");
  engine::SetContent("皮肤/cloth.mat", "{}");
  const auto part = [](const std::string& wear, const std::string& material) {
    engine::SetContent(
        wear + ".prefab",
        Concat(R"({"model": "character", "wear": [")", wear,
               R"("], "components": [{"type": "SkinnedMeshRenderer", "materials": [")", material, "\"]}]}"));
    return engine::LoadNow<Template>(wear + ".prefab");
  };
  StaffRoleGenerator* role = Role(0);
  // Cap and shoes share the cloth, so three pieces give two sub-meshes, in the order in which
  // their materials first appear: cloth 0, skin 1.
  role->RefreshSkinData3(part("cap", "皮肤/cloth.mat"), part("body", "肤色.mat"), nullptr,
                         part("shoes", "皮肤/cloth.mat"));
  ASSERT_EQ(BodyOf(role)->GetMesh()->SubMeshCount(), 2);
  EXPECT_EQ(BodyOf(role)->SharedMaterial(0)->address, "皮肤/cloth.mat");
  EXPECT_EQ(BodyOf(role)->SharedMaterial(1), role->skinColorMaterial_male);

  const engine::SharedMesh before = BodyOf(role)->GetMesh();
  // Without a single piece there is nothing to combine: the call logs this and the old mesh stays.
  role->RefreshSkinData3(nullptr, nullptr, nullptr, nullptr);
  EXPECT_TRUE(Logged("没有装备进行合成！！！"));
  EXPECT_EQ(BodyOf(role)->GetMesh(), before);
}

TEST_F(RoleBodyTest, AFigureIsEmptyUntilItCopiesThePlayer) {
  const StaffRoleGenerator* player = Role(0);
  auto* figure = Spawn(R"({"like": "Assets/Greenhold/base/Humanoid.prefab",
                           "components": [{"type": "StaffNpcGenerator"}]})")
                     ->Get<StaffNpcGenerator>();
  EXPECT_THAT(BodyOf(figure)->GetMesh()->Data().vertices, IsEmpty());
  // Assigning one tie to another copies the four pieces member by member. This has to come before
  // Bind, which builds the mesh from them.
  std::tie(figure->head, figure->body, figure->leg, figure->foot) =
      std::tie(player->head, player->body, player->leg, player->foot);
  figure->Bind();
  EXPECT_EQ(BodyOf(figure)->GetMesh(), BodyOf(player)->GetMesh());
}

}  // namespace
