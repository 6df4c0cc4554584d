/*
 * Checks what each role wears, which changes are announced and what survives a relaunch. Changes
 * go through EquipmenetSkin, which updates the role's skins and reports the difference through the
 * showAttributeChange callback. Several tips may follow one change, so the tests let time pass
 * before they compare the tips with the skins that are worn.
 */
#include "state/save/equipment_manager.h"

#include "framework/tessel/core.h"
#include "staff/wardrobe/staff_ui_item_popup.h"
#include "state/role_data.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_save_data.h"
#include "state/scene_common.h"
#include "support/game_test.h"

namespace {

using enum ESkinPart;
using Equipment = GameTestBase;

// Skins, with the percentage that each adds.
constexpr int kHat = 11107, kTop = 11207, kTrousers = 11307;  // 2
constexpr int kSuit = 12101;                                  // 5
constexpr int kBlueSuit = 12102;                              // 10

EquipmentManager& Wardrobe() { return *EquipmentManager::Instance(); }

TEST_F(Equipment, ASuitIsPutOnAndTakenOffAsAWhole) {
  SceneCommon::Init();
  Tessel::Entrance();
  std::string tips;
  Wardrobe().showAttributeChange = [&](std::string_view attribute, float value) {
    tips += Concat(attribute, value, " ");
  };
  // Every row starts from the state that the row before left, so their order matters. From the
  // blue suit to kTop, load goes from 10 to 2 and speed from 10 to 0, hence -8 and -10. From kSuit
  // to kTrousers, load goes from 5 to 0 and speed from 5 to 2, hence -5 and -3. Equal changes of
  // both share one tip.
  const struct {
    int item;
    ESkinPart part;
    RoleSkinData worn;
    const char* tips;
  } changes[] = {
      {kHat, 头部, {false, -1, kHat, -1, -1}, "Capacity2 "},
      {kSuit, 上衣, {true, kSuit, kHat, kSuit, kSuit}, "SpeedCapacity5 "},
      {kBlueSuit, 上衣, {true, kBlueSuit, kHat, kBlueSuit, kBlueSuit}, "SpeedCapacity5 "},
      {-1, 上下装, {true, kBlueSuit, kHat, kBlueSuit, kBlueSuit}, ""},
      {kTop, 上衣, {false, -1, kHat, kTop, -1}, "负重-8 速度-10 "},
      {kSuit, 裤子, {true, kSuit, kHat, kSuit, kSuit}, "负重3 速度5 "},
      {kTrousers, 裤子, {false, -1, kHat, -1, kTrousers}, "负重-5 速度-3 "},
      {kSuit, 裤子, {true, kSuit, kHat, kSuit, kSuit}, "负重5 速度3 "},
      {-1, 裤子, {false, -1, kHat, -1, -1}, "SpeedCapacity-5 "},
      {-1, 鞋子, {false, -1, kHat, -1, -1}, ""},
  };
  for (const auto& change : changes) {
    Wardrobe().EquipmenetSkin(0, change.item, change.part);
    // Long enough for a second tip to follow the first.
    RunFor(1.1f);
    EXPECT_EQ(Wardrobe().GetRoleSkinData(0), change.worn) << change.tips;
    // Empties the collected tips as it compares them, so the next change starts clean.
    EXPECT_EQ(std::exchange(tips, ""), change.tips);
  }
}

// Tries every ordered pair of changes, including taking a part off, and compares the announced sum
// with the real difference. Wrong tips that depend on what was worn before are found this way.
TEST_F(Equipment, EveryChangeIsAnnouncedAsItIs) {
  SceneCommon::Init();
  Tessel::Entrance();
  Vec2 announced{};  // speed and load, in percent
  Wardrobe().showAttributeChange = [&](std::string_view attribute, float value) {
    const std::string_view name = StaffUI_ItemPopup::AttributeName(attribute);
    // The two checks are independent because one name may hold both words, and its value then
    // counts for speed and for load.
    if (name.find("速度") != name.npos) announced.x += value;
    if (name.find("负重") != name.npos) announced.y += value;
  };
  // With a base of 100, a difference between two results is already in percent.
  const auto real = [] {
    const auto worn = SkinData::GetSkinData(0, 100, 100, 100);
    return Vec2(worn.moveSpd, worn.capacity);
  };

  std::vector<std::pair<int, ESkinPart>> changes{{-1, 头部}, {-1, 上衣}, {-1, 裤子}, {-1, 鞋子}};
  for (const int skin : ItemDataSystem::GetTypeItems(ItemTypeEnum::皮肤)) changes.emplace_back(skin, 上衣);
  for (const auto& first : changes) {
    for (const auto& second : changes) {
      for (const auto& [skin, part] : {first, second}) {
        // The clothes carry over from pair to pair, so the real values are read again before each
        // change.
        const Vec2 before = real();
        announced = {};
        Wardrobe().EquipmenetSkin(0, skin, part);
        RunFor(1.1f);
        ASSERT_LT(Distance(announced, real() - before), 0.01f) << first.first << ", then " << second.first;
      }
    }
  }
}

TEST_F(Equipment, ListsEachCopyThatIsWorn) {
  SceneCommon::Init();
  for (int role : {0, 1}) Wardrobe().EquipmenetSkin(role, kHat, 头部);
  Wardrobe().EquipmenetSkin(1, kSuit, 上衣);
  Relaunch();
  SceneCommon::Init();
  // Both hats are listed because two roles wear one each, while the suit appears once although it
  // fills two slots.
  EXPECT_THAT(Wardrobe().GetAllRoleUsedEquip(), ElementsAre(kHat, kSuit, kHat));
  EXPECT_THAT(Wardrobe().GetOtherRoleUsedEquip(1), ElementsAre(kHat));
  EXPECT_THAT(Wardrobe().GetAllRoleUsedEquip(上衣, 1), ElementsAre(kSuit));
  EXPECT_THAT(Wardrobe().GetAllRoleUsedEquip(头部, 2), IsEmpty());
}

TEST_F(Equipment, TheControlledCompanionSwapsLooksWithThePlayer) {
  SceneCommon::Init();
  Wardrobe().SaveCurrentControlRoleID(1);
  // Taking control of role 2 first gives role 1 her own look back, so only 0 and 2 remain
  // exchanged.
  Wardrobe().SaveCurrentControlRoleID(2);
  // The second pass checks the state after a relaunch, which must neither lose the exchange nor
  // apply it again.
  for (int run = 0; run < 2; ++run) {
    EXPECT_EQ(Wardrobe().GetUsingSkinRoleID(0), 2);
    EXPECT_EQ(Wardrobe().GetUsingSkinRoleID(1), 1);
    EXPECT_EQ(StaffSaveData::GetDisplaySexById(2), ESex::男);
    Relaunch();
    SceneCommon::Init();
  }
}

}  // namespace
