// Plays with damaged saves and content files. tools/damage tries hundreds of such cases; these are a few.
#include <nlohmann/json.hpp>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "app/day_bot.h"
#include "engine/assets/content.h"
#include "framework/tessel/event_system.h"
#include "level/game_manager.h"
#include "level/main_game_scene.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "staff/house/staff_furniture_node.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_room.h"
#include "staff/shop/staff_gift_manager.h"
#include "staff/wardrobe/staff_ui_item_popup.h"
#include "staff/wardrobe/staff_view_change_skin.h"
#include "state/save/equipment_manager.h"
#include "state/save/game_data.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_save_data.h"
#include "support/careers.h"
#include "support/game_test.h"
#include "support/tables.h"

namespace {

using engine::Json;
using testing::AllOf;
using testing::Contains;

// An undamaged save. Money is regularly stored as a string, such as "4356", so only what WriteSave
// changes counts as damage.
constexpr char kSave[] = R"({
  "Player": {"chapter": 13, "gold": "4356", "adCoupon": "3", "petList": [101], "nearGenerateSkillBoxLevel": 12},
  "Item": {"ItemData": {"11107": {"Count": 2}, "11207": {"Count": 1}}},
  "StaffSaveData": {
    "Key_Staff_Coins": "43", "Key_Staff_Unlock_House_List": [1], "Key_Staff_Role_Friends": [1],
    "Key_Staff_Function_Unlock": {"女友系统": true, "宠物系统": true},
    "Key_Staff_UsingFurniture_2": {"1": ["UnLock", "Using", "Lock", "Lock"], "2": ["UnLock", "Lock", "Using", "Lock"]},
    "Key_Staff_Furniture_Costed_Value": {"3": 5},
    "RoleSkinEquipment": {"0": {"Hat": 11107, "Cloth": 11207}, "1": {"Hat": 11108}}}})";

// Removes the first node or component with this name.
bool Drop(Json& node, const std::string& name) {
  // Components are matched by type and nodes by name. A node's own components are searched before
  // its children, and each child is searched to the bottom before its next sibling.
  for (const auto& [list, key] : {std::pair("components", "type"), {"nodes", "name"}}) {
    if (!node.contains(list)) continue;
    for (auto entry = node[list].begin(); entry != node[list].end(); ++entry) {
      if (entry->value(key, "") == name) {
        // Erasing invalidates the loop's iterator, so the search must stop here.
        node[list].erase(entry);
        return true;
      }
      if (Drop(*entry, name)) return true;
    }
  }
  return false;
}

class Damage : public GameTestBase {
 protected:
  static constexpr int kPack = 2001, kHat = 11107;
  static constexpr unsigned kPatienceSeconds = 120;

  // Returns false when the time runs out, which some callers accept. The order of the condition
  // matters: gameStart is asked only once a PlayManager exists.
  bool ReachesWork(float maxSeconds) {
    OpenScene("LoadingScene");
    DayBot::Begin(1);
    return RunUntil([] { return PlayManager::instance && GameManager::gameStart(); }, maxSeconds);
  }

  // Opens the windows at home that a player only sees late in a game.
  void SeeWindows() {
    OpenScene("Staff_MainScene");
    const auto isHome = [] {
      return StaffView_MainUI::Instance() && StaffView_MainUI::Instance()->IsMainUIShown();
    };
    // If home doesn't show within 8 seconds, no window is opened and nothing fails here; the
    // callers judge by the logged errors or by the exit of the process.
    if (RunUntil(isHome, 8)) {
      // The order matters: the wardrobe must be open before its item popup is filled, and the
      // popup before btn_wear is tapped.
      const std::function<void()> windows[] = {
          [] {
            const Ref<StaffRoom> room = StaffManager::Instance()->GetRoomByRoomId(1);
            StaffView_MainUI::Instance()->ShowFurnitureChoose(
                1, 0, 4, room->StaffFurnitureNodes().at(0)->GroupName(), {});
          },
          [] { Tessel::EventSystem::goEvent("On_Refresh_Money"); },
          [] { StaffView_MainUI::Instance()->HideAllPopUI(); },
          [] { StaffView_MainUI::Instance()->ShowChangeSkin(); },
          [] {
            const Ref<StaffUI_ItemPopup> hat = StaffView_MainUI::View_ChangeSkin->staffUI_ItemPopup;
            hat->Object()->SetActive(true);
            hat->Init(kHat, /*sortIndex=*/0, /*isWearing=*/false, /*isOnlyShow=*/false);
          },
          [this] { static_cast<void>(TapOn("btn_wear")); },
          [] { StaffView_MainUI::Instance()->HideAllPopUI(); },
          [] { StaffView_MainUI::Instance()->ShowSpecialOrderUI(); },
          [] { StaffGiftManager::Instance()->ShowGiftUIAfterGet(kPack, 1, /*isFromGiftTrigger=*/true); },
          [] { StaffView_MainUI::Instance()->HideAllPopUI(); },
      };
      for (const auto& open : windows) {
        // Each window is opened through its own guard, so that one which throws doesn't keep the
        // later ones from being tried.
        engine::Guarded(nullptr, open);
        RunFor(0.3f);
      }
    }
  }

  // Opens everything that may depend on a designer's file: the windows at home, and then a day of work up to
  // the photo.
  void SeeAll() {
    SeeWindows();
    // The bot goes on from home to the end of a day. Whether it gets there in 90 seconds is
    // ignored, since a missing file may cost the day but must not crash the program.
    const Ref<DayBot> player = DayBot::Begin(1);
    static_cast<void>(RunUntil([&] { return player->HasEnded(); }, 90));
  }

  void WriteSave(const char* name, std::span<const std::pair<const char*, Json>> damages = {}) {
    Json save = Json::parse(kSave);
    // A JSON pointer also creates what isn't there yet: index 1 appends house 77 to a list of one,
    // and Shoes becomes a new key beside Hat and Cloth.
    for (const auto& [path, value] : damages) save[Json::json_pointer(path)] = value;
    // The temporary stream is closed at the end of this statement, so the file is complete before
    // the next start reads it.
    std::ofstream(dataFolder / name) << save;
  }
};

TEST_F(Damage, ASaveFullOfBadValuesLosesNothingAndLeadsToWork) {
  const std::pair<const char*, Json> damages[] = {
      {"/Player/chapter", 0},
      {"/Player/gold", 5000.5},
      {"/Player/adCoupon", ""},
      {"/Player/petList/0", 1},
      {"/Player/nearGenerateSkillBoxLevel", INT32_MIN},
      {"/Item/ItemData/11107/Count", "2"},
      {"/Item/ItemData/11207/Count", INT32_MAX},
      {"/StaffSaveData/Key_Staff_Coins", "43x6"},
      {"/StaffSaveData/Key_Staff_Unlock_House_List/1", 77},
      {"/StaffSaveData/Key_Staff_Role_Friends/0", nullptr},
      {"/StaffSaveData/Key_Staff_UsingFurniture_2/1/1", "Usinh"},
      {"/StaffSaveData/Key_Staff_UsingFurniture_2/2/0", "Lock"},
      {"/StaffSaveData/Key_Staff_Furniture_Costed_Value/3", INT32_MIN},
      {"/StaffSaveData/RoleSkinEquipment/0/Shoes", 99999},
  };
  Quit();
  WriteSave("save.json", damages);
  // The second file holds the same save without damage. Values that are refused in the first must
  // be restored from here, which is why the checks below expect the numbers of kSave.
  WriteSave("save.json.previous");
  Relaunch();
  SaveAllAsSeen();
  SetLawnDays();
  ASSERT_TRUE(ReachesWork(30));

  const std::vector<std::string> errors = TakeErrors();
  // One error for each damaged value, so none may be passed over, reported twice or cause a
  // follow-up error.
  EXPECT_EQ(errors.size(), std::size(damages));
  for (const auto& [path, value] : damages) {
    // Cuts the document's name off the path, and the check below cuts off what follows the field:
    // /Player/petList/0 becomes petList/0 and then petList, which an error must mention.
    const std::string_view inDocument =
        std::string_view(path).substr(std::string_view(path).find('/', 1) + 1);
    EXPECT_THAT(errors,
                Contains(AllOf(HasSubstr("Save: "), HasSubstr(inDocument.substr(0, inDocument.find('/'))))));
  }
  EXPECT_TRUE(std::filesystem::exists(dataFolder / "save.json.damaged1"));
  EXPECT_EQ(GameData::CurrLevel(), 13);
  EXPECT_EQ(GameData::CurrGold(), 4356u);
  EXPECT_EQ(GameData::CurrAdCoupon(), 3u);
  EXPECT_EQ(StaffSaveData::CurrCoins(), 43u);
  EXPECT_EQ(ItemDataSystem::GetStackCount(11107), 2);
  EXPECT_EQ(ItemDataSystem::GetStackCount(11207), 1);
  EXPECT_THAT(StaffSaveData::RolePets(), ElementsAre(101));
  EXPECT_THAT(StaffSaveData::RoleFriends(), ElementsAre(1));
  EXPECT_EQ(StaffSaveData::CurrentHouseId(), 1);
  // House 77 is reported but kept in the list, while the current house stays 1.
  EXPECT_THAT(StaffSaveData::UnlockHouseList(), ElementsAre(1, 77));
  EXPECT_EQ(StaffSaveData::GetUsingFurniture(1), 1);
  EXPECT_EQ(StaffSaveData::GetUsingFurniture(2), 2);
  // This group has one "UnLock" and one "Using" in the undamaged save, which makes 2; with the
  // damaged "Lock" it would be 1.
  EXPECT_EQ(StaffSaveData::GetPurchasedCountByGroup(2), 2);
  EXPECT_EQ(StaffSaveData::GetCostForFurniture(3), 5);
  EXPECT_EQ(EquipmentManager::Instance()->GetRoleSkinData(0), (RoleSkinData{.Hat = 11107, .Cloth = 11207}));
}

TEST_F(Damage, MissingContentIsNamedAndTheProgramLives) {
  const struct {
    const char* address;
    const char* piece;  // a node's name or a component's type; null if the whole file is unreadable
  } cases[] = {
      {"Assets/Greenhold/house/lock_badge.prefab", "HouseIcon"},
      {"Assets/Game/UI/View_GameUI.prefab", "play"},
      {"Assets/Game/UI/View_GoldAndDiamond.prefab", "coins"},
      {"Assets/Greenhold/base/ToolSet.prefab", nullptr},
      {"Assets/GameStaff/Prefab/UI/StaffView_GuideCamera.prefab", nullptr},
      {"Assets/DynamicRes/游戏配置/Meta配置.asset", nullptr},
      {"Assets/Game/OpenParams/OpenParams_PeripheralTriggerArea.asset", nullptr},
      {"Assets/Game/Role/人物_1.prefab", "pool"},
      {"builtin/SceneCommon.prefab", "MiniGameTool"},
      {"scenes/Staff_MainScene.scene", "cameras"},
      {"scenes/Staff_MainScene.scene", "Main Camera"},
      {"scenes/GameScene.scene", "LayerManager"},
  };
  for (const auto& [address, piece] : cases) {
    SCOPED_TRACE(address);
    Relaunch();
    Json source = *engine::ReadContentJson(address);
    // Stops if the piece isn't there to remove, since the case would then test intact content.
    if (piece) ASSERT_TRUE(Drop(source, piece));
    engine::SetContent(address, piece ? source.dump() : "");
    // The result is ignored, because work may be out of reach without the piece; what counts is
    // the named error and that the program goes on.
    ReachesWork(6);
    Quit();
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr(piece ? piece : address)));
  }
}

TEST_F(Damage, ADayIsPlayedToItsEndWithoutDecorativeParts) {
  for (const auto& [address, piece] : {std::pair("Assets/Game/OpenParams/OpenParams_GameTask.asset", ""),
                                       {"Assets/Greenhold/house/player.prefab", "ElbowRoom"},
                                       {"Assets/Game/Role/人物_1.prefab", "confetti"}}) {
    Relaunch();
    SaveStoriesAsNew();
    Json source = *engine::ReadContentJson(address);
    // An empty piece means that the whole file is emptied instead of losing one part.
    const bool isWhole = !*piece;
    ASSERT_TRUE(isWhole || Drop(source, piece));
    engine::SetContent(address, isWhole ? "" : source.dump());
    OpenScene("LoadingScene");
    const Ref<DayBot> player = DayBot::Begin(1);
    EXPECT_TRUE(RunUntil([&] { return player->HasEnded(); }, 200));
    EXPECT_EQ(player->stage(), DayBot::Stage::Done) << address;
    Quit();
    // Stories add a missing ElbowRoom, so it must not be reported.
    EXPECT_THAT(TakeErrors(), testing::Not(Contains(HasSubstr("ElbowRoom"))));
  }
}

TEST_F(Damage, AFieldMissingInALayoutIsNamedWithItsFile) {
  for (const auto& [day, file, field] : {std::tuple(1, "GD_1_1.asset", "/list_savePos_byNeedList/0/pos"),
                                         {1, "GD_1_1.asset", "/list_savePos_byNeedList/0/name"},
                                         {1, "GD_1_1.asset", "/groundSize"},
                                         {13, "GD_1_4.asset", "/levelDatas"},
                                         {13, "GD_1_4.asset", "/levelDatas/0/houseData"},
                                         {16, "GD_1_5.asset", "/hasSwimmingPool"}}) {
    Relaunch();
    const std::string address = Concat("Assets/Game/ArtAsset/房间_关卡/Garden/", file);
    const Json::json_pointer place(field);
    Json layout = *engine::ReadContentJson(address);
    // Splits the pointer to erase the field from its owner: for /levelDatas/0/houseData the key
    // houseData goes from the first entry, and for /groundSize the owner is the whole document.
    layout.at(place.parent_pointer()).erase(place.back());
    engine::SetContent(address, layout.dump());
    engine::Saves::Player().Set("chapter", day);
    MainGameScene::mayStartAlone = true;
    OpenScene("GameScene");
    RunFor(5);
    EXPECT_THAT(TakeErrors(), Contains(AllOf(HasSubstr(file), HasSubstr(place.back()))));
    // Without its pool or its ground the day can't go on.
    const bool opens = place.back() != "hasSwimmingPool" && place.back() != "groundSize";
    // Here metRoomMaster tells whether the day got going; the other four fields may be missing
    // without stopping it.
    EXPECT_EQ(PlayManager::instance->player->metRoomMaster, opens) << field;
  }
}

TEST_F(Damage, AWindowWithoutAComponentEndsAlone) {
  for (const auto& [address, type] :
       {std::pair("Assets/Greenhold/house/furniture_card_hotel.prefab", "StaffUI_FurnitureNode2"),
        {"Assets/GameStaff/Prefab/UI/StaffView_FurnitureChoosePopup_B.prefab",
         "StaffView_FurnitureChoose"}}) {
    Relaunch();
    Json source = *engine::ReadContentJson(address);
    ASSERT_TRUE(Drop(source, type));
    engine::SetContent(address, source.dump());
    SeeWindows();
    Quit();
    EXPECT_THAT(TakeErrors(), testing::Not(IsEmpty())) << type;
  }
}

constexpr int kSlices = 16;  // ./test runs them in parallel
class DamagedFiles : public Damage, public testing::WithParamInterface<int> {};

// Each file is tried in its own process, so that a crash names the file and doesn't stop the others.
TEST_P(DamagedFiles, AnyTuningTableOrLookFileMayBeMissing) {
  std::vector<std::string> files = engine::AddressesBelow("");
  // Keeps tables, looks and tuning assets. The layouts below 房间_关卡 are left out, as a day may not
  // open without them: OpenParams_GameTask.asset stays, GD_1_1.asset goes.
  std::erase_if(files, [](const std::string& file) {
    const bool isTuning = file.ends_with(".asset") && file.find("/房间_关卡/") == file.npos;
    return !isTuning && !file.ends_with(".csv") && !file.starts_with("look/");
  });
  // A filter that matched next to nothing would let the slices pass without trying a file.
  ASSERT_GT(files.size(), 50);
  SaveCareerOn(42);
  // Gives him the pack and the hat that SeeWindows shows.
  for (const int item : {kPack, kHat}) ItemDataSystem::AddStackableItem(item, 1);
  Quit();
  const std::filesystem::path save = dataFolder / "save.json", first = dataFolder / "first";
  // The career is built once and copied back for each file, because a child plays on and may
  // change save.json.
  std::filesystem::rename(save, first);
  // Slice 0 takes files 0, 16, 32 and so on, slice 1 takes 1, 17, 33; together the slices try each
  // file once.
  for (size_t i = GetParam(); i < files.size(); i += kSlices) {
    const std::string& file = files[i];
    std::filesystem::copy_file(first, save, std::filesystem::copy_options::overwrite_existing);
    const pid_t child = RunInChild([&] {
      // SIGALRM ends a child that hangs, so the wait below returns and the file is reported.
      alarm(kPatienceSeconds);
      Relaunch();
      SetLawnDays();
      // Dropped in the child alone, so the parent and the other cases keep the file.
      engine::DropContent(file);
      SeeAll();
    });
    // A negative id must stop here, since waitpid would take -1 to mean any child.
    ASSERT_GE(child, 0);
    int status = 0;
    waitpid(child, &status, 0);
    // The raw status is 0 only for a normal exit with code 0; a signal or another code makes it
    // nonzero.
    EXPECT_EQ(status, 0) << "without " << file;
  }
}
INSTANTIATE_TEST_SUITE_P(Slices, DamagedFiles, testing::Range(0, kSlices));

}  // namespace
