/*
 * Checks the game's tables for mistakes that would otherwise show only in play: names without a
 * file, ids that lead to no row, amounts that can't be read, and orders or chains that break. Each
 * table becomes a Sheet, which holds the typed rows together with the parsed file, so that an
 * error can name its row and column. Check holds the sheets and goes through the rules by topic;
 * many rules join several tables. A broken rule is reported and the check goes on, unless the next
 * step needs the row that is missing.
 */
#include "support/table_check.h"

#include <set>

#include "engine/assets/assets.h"
#include "engine/assets/content.h"
#include "engine/assets/template.h"
#include "framework/vela/list_extensions.h"
#include "level/challenges/game_task_type.h"
#include "level/plot/garden_names.h"
#include "level/plot/level_config.h"
#include "level/props/prop_kinds.h"
#include "state/global_data.h"
#include "state/save/saved_amount.h"
#include "state/save/staff_const.h"
#include "state/save/staff_task_data.h"
#include "state/staff_global_data.h"
#include "state/tables/new_config.h"
#include "state/tables/staff_excel_config.h"

namespace {

using enum EnumGameStepType;
using engine::ParseEnum;

constexpr char kLayouts[] = "Assets/Game/ArtAsset/房间_关卡/Garden/";
constexpr char kPictures[] = "Assets/Arts/房间装扮/GreenholdMataUI/Texture/";
constexpr char kGiftModels[] = "Assets/Arts/装扮皮肤功能/礼包_世界.prefab";
// Ends in the middle of a file name: the story "x" is the file 剧情_x.prefab in this folder.
constexpr char kStory[] = "Assets/GameStaff/ArtConfig/剧情_";

// The keys that the common table must hold, and the only ones it may hold, so a key added there
// must be added here too. The pieces are joined into one text, so each piece but the last must end
// with a comma; without it, two keys would melt into one.
constexpr char kCommonKeys[] =
    "circulate_level,base_turn,hr_unlock,offline_min,bag_littering_range,flooring_effect_rate,"
    "flooring_get_time,flooring_put_num,flooring_range,flooring_stack_angle_max,flooring_stack_angle_min,"
    "guide_interval,hire_time,throw_time,tile_hand_time,auto_num,bag_trash,cockroach_speed,level_complete,"
    "mowing_hedge_drop_percent,mowing_lawn_drop_percent,mowing_shrub_drop_percent,animal_exclamation_time,"
    "animal_fast,animal_fast_cd,animal_fast_limited,animal_fast_time,auto_num_pers,bonus_car_show_delay,"
    "bonus_recycle_lookat_time,bonus_show_delay,bucket_cement_supply,bucket_spread_max_radius,"
    "bucket_spread_speed,car1_move_speed,car1_move_turn,car2_move_speed,car2_move_turn,car1_move_speed_ani,"
    "car2_move_speed_ani,cockroach_move_time_max,cockroach_move_time_min,cockroach_stay_time_max,"
    "cockroach_stay_time_min,diamond_show_delay,diamond_total_show_time,employee_view_range,flooring_get_num,"
    "flooring_put_speed,furniture_debris_num_max,furniture_debris_num_min,hand_clap_over_time,"
    "push_spread_forward_distance,push_spread_forward_speed,smash_apart_power,item_cd,item_cd_b,"
    "item_countdown_red,item_initial_time,item_stay_time,item_trigger_interval_max,item_trigger_interval_min,"
    "item_trigger_max,item_trigger_min,truck_initial_time,free_upgrade_time,free_upgrade_unlock,map_unlock,"
    "nothanks_time,offline_earning,offline_max,people_num,people_num_add,tools_unlock";

// A table read from its file. It can report errors with their row and column.
template <class Row>
class Sheet : public TableRows<Row> {
 public:
  // Loads the table and at once checks what holds for all tables: the columns, the ids and the
  // numbers. A file that can't be read is parsed as empty text.
  explicit Sheet(std::string_view name) {
    const std::string address = Concat("Assets/Greenhold/tables/", name, ".csv");
    file_ = engine::Table::Parse(engine::ReadContent(address).value_or(""), address);
    TableRows<Row>::operator=({address, file_->Records<Row>()});

    const auto& fields = engine::TypeOf<Row>().fields;
    // Column i is compared with field i, so the order counts too. The names are compared only if
    // there are as many columns as fields; otherwise i could run past the end of the columns.
    for (size_t i = 0; fields.size() == file_->columns.size() && i < fields.size(); ++i) {
      Require(fields[i].name == file_->columns[i], file_->columns[i], "expected the column ", fields[i].name);
    }
    // A lookup by id gives one row. If that isn't the row the id was taken from, two rows share
    // the id.
    for (const Row& row : *this) Require(this->Get(row.id) == &row, row, "id", row.id, " appears twice");
    RequireNumbers();
  }

  // Reports a broken rule at the row's cell and returns whether the rule held, so that a caller
  // can stop. The row's number is worked out from its address, so `row` must be an element of this
  // sheet, not a copy. The pieces are joined only on failure.
  template <class... Pieces>
  bool Require(bool holds, const Row& row, std::string_view column, const Pieces&... what) const {
    return holds || file_->PlaceOf(&row - &(*this)[0], column).Fail(Concat(what...));
  }
  // For errors that concern a whole column.
  template <class... Pieces>
  bool Require(bool holds, std::string_view column, const Pieces&... what) const {
    // The size as a row number points just past the last row, since no single row is to blame.
    return holds || file_->PlaceOf(this->size(), column).Fail(Concat(what...));
  }

  // Ids must rise by one from `first` without a gap: with 5001, the third row must have the id
  // 5003.
  void RequireCountingIds(int first = 1) const {
    Require(this->size() > 0, "id", "there is no row");
    for (int i = 0; i < this->size(); ++i)
      Require((*this)[i].id == first + i, (*this)[i], "id", "expected ", first + i, "; a new row goes last");
  }

  // There must be a file at this address, in which {0} stands for the cell's text.
  void RequireFile(const Row& row, std::string_view column, std::string_view address) const {
    const std::string file = engine::FormatText(address, Cell<std::string>(row, column));
    Require(engine::HasAddress(file), row, column, "there is no ", file);
  }
  void RequireFiles(std::string_view column, std::string_view address) const {
    for (const Row& row : *this) RequireFile(row, column, address);
  }

  // The column must contain each of these keys once, and no others.
  void RequireKeys(std::string_view column, const std::vector<std::string>& keys) const {
    std::set<std::string> missing(keys.begin(), keys.end());
    for (const Row& row : *this) {
      const std::string& key = Cell<std::string>(row, column);
      const bool isKnown = std::ranges::count(keys, key) > 0;
      // erase() finds nothing both for a key that was met before and for one that was never
      // wanted; isKnown tells the two apart for the message. What is left in `missing` after the
      // loop has no row.
      Require(missing.erase(key) > 0, row, column, key, isKnown ? " appears twice" : " is not a known key");
    }
    for (const std::string& key : missing) Require(false, column, key, " is missing");
  }

  // Finds the row that a cell refers to in another sheet. Null means that the error has been
  // reported already, so callers only need to skip the checks on the target.
  template <class Other, class Id>
  const Other* Follow(const Row& row, std::string_view column, const Id& id,
                      const Sheet<Other>& other) const {
    const Other* target = other.Get(id);
    Require(target, row, column, other.Address(), " has no row ", id);
    return target;
  }

  // Text that is no amount is reported at its cell and then counts as 0, so the caller can go on.
  // Many callers want only this check and drop the number.
  uint64_t Amount(const Row& row, std::string_view column) const {
    try {
      return ParseAmount(Cell<std::string>(row, column));
    } catch (const std::invalid_argument& mistake) {
      Require(false, row, column, mistake.what());
      return 0;
    }
  }

  // The cell must contain the name of a value of E other than None.
  template <class E>
  void RequireNameOf(const Row& row, std::string_view column) const {
    const std::string& found = Cell<std::string>(row, column);
    // Collects the names for the message. A match returns early, so the list is complete whenever
    // it is printed. None is passed over, so a cell that says None fails as well.
    std::string names;
    for (const E value : engine::EnumValues<E>()) {
      if (EnumName(value) == "None") continue;
      if (EnumName(value) == found) return;
      names += Concat(" ", EnumName(value));
    }
    Require(false, row, column, "expected one of", names, ", found ", found);
  }

  // `column` must name a field of the type V, because the pointer found is used without a test.
  template <class V>
  static const V& Cell(const Row& row, std::string_view column) {
    return *engine::FieldByName<V>(row, column);
  }

  const std::string& Address() const { return file_->address; }

 private:
  // An empty cell would count as 0.
  void RequireNumbers() const {
    // Reads the raw cells, since a typed row can't tell an empty cell from a written 0. Columns of
    // text are passed over; where one of them must not be empty, its own rule says so, as Props()
    // does for "num".
    for (size_t i = 0; i < file_->columns.size(); ++i) {
      const auto* field = engine::TypeOf<Row>().FindField(file_->columns[i]);
      if (!field || !IsNumber(*field->type)) continue;
      for (int row = 0; row < this->size(); ++row)
        Require(!file_->rows[row].cells[i].empty(), (*this)[row], field->name, "a number is missing");
    }
  }

  static bool IsNumber(const engine::ValueType& type) {
    using enum engine::ValueType::Kind;
    return type.kind == Integer || type.kind == Unsigned || type.kind == Float || type.kind == Double;
  }

  // Gives the raw cells, the address and the places for error messages.
  std::shared_ptr<engine::Table> file_;
};

// The two tables of one house. The id is part of their names: house 2 reads Meta房间经验表_2 and
// meta家具表_2.
struct House {
  explicit House(int id) : rooms(Concat("Meta房间经验表_", id)), furniture(Concat("meta家具表_", id)) {}

  Sheet<Meta房间经验表_Entity> rooms;
  Sheet<meta家具表_Entity> furniture;
};

// type_identity_t keeps the list out of the deduction, so T comes from `value` alone. That lets a
// std::string be compared with a list of plain literals.
template <class T>
bool IsOneOf(const T& value, std::initializer_list<std::type_identity_t<T>> list) {
  return std::ranges::count(list, value) > 0;
}

bool Contains(std::string_view text, std::string_view piece) { return text.find(piece) != text.npos; }

class Check {
 public:
  // The sheets are loaded by their initialisers before this body runs. The number of houses comes
  // from the game's own list, so a list of three asks for the tables 1 to 3. House `id` ends up at
  // index id - 1.
  Check() {
    const auto list = engine::LoadNow<MetaHouse配置>("Assets/DynamicRes/游戏配置/MetaHouse配置.asset");
    for (int id = 1; id <= std::ssize(list->houseList); ++id) houses_.emplace_back(id);
  }

  // No step changes a sheet, so the order only decides in which order errors appear.
  void Run() {
    Files();
    Numbers();
    Levels();
    FirstAndRepeatedDays();
    SpecialLevels();
    Upgrades();
    Props();
    Items();
    Packs();
    Offers();
    for (const House& house : houses_) Rooms(house);
    FirstPurchase();
    TaskRows();
    TaskChain();
  }

 private:
  void Files() {
    levels_.RequireFiles("level_name", Concat(kLayouts, "GD_{0}.asset"));
    specials_.RequireFiles("level_name", Concat(kLayouts, "特殊关卡/{0}.asset"));
    tasks_.RequireFiles("photo_pic", Concat(kPictures, "ItemStory/{0}.png"));
    shop_.RequireFiles("name", Concat(kPictures, "ShopUI/ItemShop/{0}.png"));
    tools_.RequireFiles("icon", Concat(GlobalData::RoleToolsIconPath, "{0}_0.png"));
    advertSkins_.RequireFiles("name", Concat(GlobalData::RoleModelSkinPath, "{0}.prefab"));
    miniGames_.RequireFiles("template", "Assets/Game/MiniGame/{0}.prefab");
    miniGames_.RequireFiles("person", Concat(GlobalData::MiniGameAssetPath, "icon_npc/{0}.png"));
    miniGames_.RequireFiles("pic", Concat(GlobalData::MiniGameAssetPath, "pic_color/{0}.png"));
    for (const House& house : houses_)
      house.rooms.RequireFiles("roomId", Concat(StaffGlobalData::ResPath().RoomIconPath, "/Icon{0}.png"));
  }

  void Numbers() {
    common_.RequireKeys("key", ListExtensions::StringToArray<std::string>(kCommonKeys));
    features_.RequireKeys("key", {"Skin", "MiniGame", "RoleTools", "OfflineEarnings"});
    // Each kind of work but None needs its own row, so a kind added to the enum without one is
    // reported.
    std::vector<std::string> kinds;
    for (EnumGameStepType kind : engine::EnumValues<EnumGameStepType>()) {
      if (kind != None) kinds.push_back(EnumName(kind));
    }
    steps_.RequireKeys("id", kinds);
    const auto* bag = common_.GetDic("bag_trash");
    // The same number stands in two tables and must not drift apart. If one of the rows is absent,
    // RequireKeys() has reported that above, and there is nothing to compare.
    if (const auto* garbage = steps_.Get("吸垃圾"); bag && garbage) {
      steps_.Require(garbage->item_spacing == bag->value, *garbage, "item_spacing", "must equal bag_trash");
    }
  }

  // An unknown name becomes None, which IsPlayable() refuses, so a misspelt step fails the same
  // rule as one that can't be played.
  static EnumGameStepType KindOf(std::string_view step) {
    return ParseEnum<EnumGameStepType>(step).value_or(None);
  }
  static bool IsPlayable(EnumGameStepType kind) { return !IsOneOf(kind, {None, 吸灰尘, 铺草皮}); }

  void Levels() {
    levels_.RequireCountingIds();
    std::set<std::pair<int, int>> housesSeen;
    std::set<std::string> kindsInHouse;
    std::pair<int, int> house;
    for (const auto& level : levels_) {
      // A new pair of city and house starts a new group and forgets the kinds seen so far. With
      // rows of house 1, house 2 and house 1 again, the third row fails, because its house is in
      // housesSeen already. Without that rule, a kind could come twice in one house unnoticed.
      if (house != std::pair(level.city, level.house)) {
        house = {level.city, level.house};
        kindsInHouse.clear();
        levels_.Require(housesSeen.insert(house).second, level, "house",
                        "the rows of a house must be together");
      }
      if (levels_.Follow(level, "step", level.step, steps_)) {
        levels_.Require(IsPlayable(KindOf(level.step)), level, "step", level.step, " cannot be finished");
      }
      levels_.Require(kindsInHouse.insert(level.step).second, level, "step",
                      "this house already has a day of ", level.step);
      levels_.Require(level.level_drop > 0, level, "level_drop", "must be above 0");
      // Called for its report only; the amounts themselves aren't compared.
      levels_.Amount(level, "drop");
      levels_.Amount(level, "completed_drop");
      levels_.RequireNameOf<GameTaskType>(level, "task_type");
      RequireChallengeSpots(level);
      // 0 stands for no gift, so only other ids must lead to an item.
      if (level.task_gift_id != 0) levels_.Follow(level, "task_gift_id", level.task_gift_id, items_);
    }
  }

  // If the layout lacks the challenge's points, the game silently leaves out the challenge.
  void RequireChallengeSpots(const 新关卡表_Entity& level) {
    using Kind = Constants_GameTaskType;
    if (level.task_type != Kind::花花点位 && level.task_type != Kind::瞌睡点位) return;
    const std::string name = Concat("GD_", level.level_name);
    // The layout's point set is named after both the challenge and the work: challenge A on a day
    // of step B needs "AunderB" followed by the suffix.
    const std::string spots = Concat(level.task_type, "under", level.step, garden::kPointSetSuffix);
    const auto layout = engine::LoadNow<LevelConfig>(Concat(kLayouts, name, ".asset"));
    // A layout that can't be loaded counts as one without the points.
    const bool hasSpots = layout && std::ranges::count(layout->list_savePos_byNeedList, spots,
                                                       &LevelConfig::SavePosData::name) > 0;
    levels_.Require(hasSpots, level, "task_type", "the layout ", name, " has no ", spots);
  }

  // Days 1 and 3 each give a skill to try, and day 1 pays for the first furniture.
  void FirstAndRepeatedDays() {
    if (const auto* day = levels_.Get(1)) {
      const bool recycles =
          IsOneOf(KindOf(day->step), {吸垃圾, 抛光, 割草_草坪, 割草_草墙, 割草_灌木, 铲草皮, 破碎地面});
      levels_.Require(recycles, *day, "step", "day 1 must offer 快速回收");
      // FirstPurchase() allows the first group a price of 100 at most, so this pay covers it.
      // Change the two limits together.
      levels_.Require(SystemStringExtension::ToInt(day->drop) >= 100, *day, "drop",
                      "day 1 must pay at least 100");
    }
    const auto* repeat = common_.GetDic("circulate_level");
    // Numbers() has reported the missing key already.
    if (!repeat) return;
    common_.Require(repeat->value >= 1 && repeat->value <= levels_.size(), *repeat, "value",
                    "there is no such level");

    if (const auto* day = levels_.Get(3)) {
      levels_.Require(IsOneOf(KindOf(day->step), {铺地板, 放家具, 长草_草坪}), *day, "step",
                      "day 3 must offer 快速补给");
    }
    // The days from circulate_level to the last row come again and again, so these rows alone must
    // offer each playable kind. With 40 rows and a value of 11, a kind found only on day 7 fails.
    for (EnumGameStepType kind : engine::EnumValues<EnumGameStepType>()) {
      const bool repeats = std::ranges::any_of(
          levels_, [&](const auto& day) { return day.id >= repeat->value && KindOf(day.step) == kind; });
      levels_.Require(repeats || !IsPlayable(kind), "step", "the repeated days lack ", kind);
    }
  }

  void SpecialLevels() {
    specials_.RequireCountingIds(5001);
    specials_.Require(specials_.size() >= 5, "id", "the last five rows repeat, so five are needed");
    for (const auto& level : specials_) {
      specials_.Require(IsPlayable(KindOf(level.step)), level, "step", level.step, " cannot be played");
      specials_.Amount(level, "drop");
      // The threshold of the gift before. Each must be higher than the last: 30, 60, 99 passes,
      // while 30, 30, 60 fails at the second gift. The first must be above 0.
      int reached = 0;
      for (const std::string gift : {"gift_1", "gift_2", "gift_3"}) {
        if (const auto* item = specials_.Follow(level, gift, specials_.Cell<int>(level, gift), items_)) {
          specials_.Require(IsOneOf(item->id, {1, 4}) || Contains(item->url, "box"), level, gift,
                            "must be gold, coins or a box");
        }
        const int percent = specials_.Cell<int>(level, gift + "_progress");
        specials_.Require(percent > reached && percent <= 99, level, gift + "_progress",
                          "must rise and stay below 100");
        reached = percent;
      }
    }
  }

  void Upgrades() {
    upgrades_.RequireCountingIds();
    for (const auto& row : upgrades_) {
      for (const char* price : {"power_price", "capacity_price", "speed_price"}) upgrades_.Amount(row, price);
    }
    // A tool's id is the number of its EToolsType value, so each value but None must have a row.
    for (EToolsType kind : engine::EnumValues<EToolsType>()) {
      tools_.Require(kind == EToolsType::None || tools_.Get(static_cast<int>(kind)), "id", kind,
                     " is missing");
    }
    for (const auto& tool : tools_) {
      // Counts the numbers in a cell like "5,10,15", which gives 3. Text that can't be split into
      // whole numbers is reported here and counts as 0.
      const auto count = [&](const char* column) -> size_t {
        try {
          return ListExtensions::StringToArray<int>(tools_.Cell<std::string>(tool, column)).size();
        } catch (const std::invalid_argument&) {
          tools_.Require(false, tool, column, "expected whole numbers with commas between them");
          return 0;
        }
      };
      tools_.Require(count("rankup_up") == count("rankup_lv"), tool, "rankup_up",
                     "needs one bonus for each rank");
    }
    advertSkins_.Require(advertSkins_.Get(1), "id", "every player owns skin 1");
  }

  void Props() {
    for (const auto& prop : props_) {
      const auto kind = static_cast<EItemsType>(prop.id);
      props_.Require(prop.name == EnumName(kind), prop, "name", "expected ", kind);
      // Checked by hand, because this column is text, which RequireNumbers() passes over.
      props_.Require(!prop.num.empty(), prop, "num", "a number is missing");
      for (const std::string& step : ListExtensions::StringToArray<std::string>(prop.step)) {
        // An empty piece is accepted, so the cell may stay blank.
        props_.Require(IsOneOf(step, {"", "通用"}) || KindOf(step) != None, prop, "step", step,
                       " is not a kind of work");
      }
    }
  }

  void Items() {
    for (const auto& bonus : bonuses_) {
      bonuses_.Require(Contains(bonus.attributeType, "Speed") || Contains(bonus.attributeType, "Capacity"),
                       bonus, "attributeType", "expected Speed or Capacity");
    }
    // These skills are found by number but must also carry the enum's name, both as their name and
    // as their url.
    for (ESkillBuffType skill :
         {ESkillBuffType::快速补给, ESkillBuffType::快速回收, ESkillBuffType::属性提升}) {
      const auto* item = items_.Get(static_cast<int>(skill));
      if (items_.Require(item, "id", skill, " is missing")) {
        for (const char* column : {"name", "url"}) {
          const bool isRight = items_.Cell<std::string>(*item, column) == EnumName(skill);
          items_.Require(isRight, *item, column, "expected ", skill);
        }
      }
    }
    for (const auto& item : items_) {
      // The rules below are for skins alone.
      if (item.type != ItemTypeEnum::皮肤) continue;
      const std::optional<ESkinPart> part = ParseEnum<ESkinPart>(item.subtype);
      items_.Require(part.has_value(), item, "subtype", item.subtype, " is no part of the body");
      // An empty `part` also differs from 上下装, so an unknown subtype isn't reported a second time
      // here.
      items_.Require(part != ESkinPart::上下装 || Contains(item.name, "上下装"), item, "name",
                     "a suit's must hold 上下装");
      items_.RequireFile(item, "name", Concat(StaffGlobalData::ResPath().RolePartIconPath, "/{0}.png"));
      items_.Require(item.url == item.name, item, "url", "must equal the name");
      // The quality is filled in now and the cell's text later: frame "x" with quality 3 needs the
      // file x_3.png.
      const std::string frame = Concat(kPictures, "item_frame_dinosaur/{0}_", item.quality, ".png");
      if (!item.frame.empty()) items_.RequireFile(item, "frame", frame);
      items_.Follow(item, "property", item.property, bonuses_);
    }
    // All rows lie in one array, so comparing their addresses compares their places in the sheet.
    // The wanted order isn't that of the ids: 12101 must stand above 11107, and that above 11412.
    const 道具表_Entity* before = nullptr;
    for (int id : {12101, 11107, 11412}) {
      const auto* skin = items_.Get(id);
      if (!items_.Require(skin && skin->type == ItemTypeEnum::皮肤, "id", "the album needs the skin ", id))
        return;
      items_.Require(!before || before < skin, *skin, "id",
                     "the album needs 12101, 11107 and 11412 in this order");
      before = skin;
    }
  }

  // Looks only one level down: whether a row of this pack gives an item that is a pack itself.
  bool HoldsAPack(int pack) const {
    return std::ranges::any_of(packs_, [&](const auto& row) {
      const auto* item = items_.Get(row.item_id);
      return row.gift_id == pack && item && item->type == ItemTypeEnum::礼包;
    });
  }
  // Whether the item is a skin, or a pack that only contains skins.
  bool IsClothes(int id) const {
    if (items_.Get(id)->type == ItemTypeEnum::皮肤) return true;
    return std::ranges::all_of(packs_, [&](const auto& row) {
      const auto* item = items_.Get(row.item_id);
      return row.gift_id != id || (item && item->type == ItemTypeEnum::皮肤);
    });
  }

  // A pack's row counts only if its weight is above 0. In the exchange, a place in any of the four
  // columns is enough.
  bool CanBeWon(int skin) const {
    return std::ranges::any_of(packs_,
                               [&](const auto& row) { return row.item_id == skin && row.weight > 0; }) ||
           std::ranges::any_of(exchange_, [&](const auto& row) {
             return IsOneOf(skin, {row.item_1, row.item_2, row.item_3, row.item_4});
           });
  }

  void Packs() {
    for (const auto& row : packs_) {
      if (const auto* pack = packs_.Follow(row, "gift_id", row.gift_id, items_)) {
        packs_.Require(pack->type == ItemTypeEnum::礼包, row, "gift_id", "this is not a pack");
      }
      if (const auto* item = packs_.Follow(row, "item_id", row.item_id, items_)) {
        // A pack may give another pack, but that one must not give a third. If A gives B and B
        // gives C, the row of A that names B fails. This rules out loops too: a pack that gives
        // itself, or two that give each other, break the same rule.
        packs_.Require(!HoldsAPack(item->id), row, "item_id", "a pack in a pack in a pack may never end");
        packs_.Require(row.gift_id != 2001 || IsClothes(item->id), row, "item_id",
                       "the first parcel holds skins");
      }
      packs_.Require(row.weight >= 0, row, "weight", "must not be below 0");
    }
    const auto models = engine::LoadNow<Template>(kGiftModels);
    for (const auto& item : items_) {
      items_.Require(item.type != ItemTypeEnum::皮肤 || CanBeWon(item.id), item, "id",
                     "neither a pack nor the exchange gives this skin");
      if (item.type != ItemTypeEnum::礼包) continue;
      items_.Require(item.url.empty() || models->Root()->FindInChildren(item.url), item, "url", kGiftModels,
                     " has no such model");
      // The -1 stands in for text that is no number, so such text fails, while "0" passes.
      items_.Require(SystemStringExtension::ToInt(item.subtype, -1) >= 0, item, "subtype",
                     "expected the number of draws");
      // Rows with weight 0 don't fill a pack; at least one must be above it.
      const bool filled = std::ranges::any_of(
          packs_, [&](const auto& row) { return row.gift_id == item.id && row.weight > 0; });
      items_.Require(filled, item, "id", "this pack is empty");
    }
  }

  void Offers() {
    album_.RequireCountingIds();
    for (const auto& stage : album_) {
      album_.Follow(stage, "collectReward", stage.collectReward, items_);
      // A stage can't ask for more skins than the item table has: with 30 skins, a stage that
      // wants 31 could never be reached.
      album_.Require(
          stage.collectQuest <= std::ranges::count(items_, ItemTypeEnum::皮肤, &道具表_Entity::type), stage,
          "collectQuest", "there are fewer skins");
    }
    for (const auto& offer : shop_) {
      shop_.Follow(offer, "item_id", offer.item_id, items_);
      // Slots count from 1 without a gap, but may have several offers: 1, 1, 2 passes, while 1, 3
      // fails at the 3.
      shop_.Require(offer.index == 1 || std::ranges::count(shop_, offer.index - 1, &商城表_Entity::index) > 0,
                    offer, "index", "the slot before this one has no offer");
    }
    for (const auto& offer : hires_) {
      hires_.Require(IsOneOf(offer.cost_type, {"coin", "diamond", "ad"}), offer, "cost_type",
                     "expected coin, diamond or ad");
    }
    for (int pack : {1, 2}) {
      exchange_.Require(std::ranges::count(exchange_, pack, &皮肤兑换表_Entity::pack) >= 2, "pack", "pack ",
                        pack, " needs two rows to change between");
    }
    for (const auto& offer : exchange_) {
      exchange_.Require(IsOneOf(offer.pack, {1, 2}), offer, "pack", "expected 1 or 2");
      for (const char* column : {"item_1", "item_2", "item_3", "item_4"}) {
        if (const auto* skin = exchange_.Follow(offer, column, exchange_.Cell<int>(offer, column), items_)) {
          // The quality is one above the pack's number: pack 1 takes skins of quality 2, and pack
          // 2 those of quality 3.
          exchange_.Require(skin->type == ItemTypeEnum::皮肤 && skin->quality == offer.pack + 1, offer,
                            column, "expected a skin of quality ", offer.pack + 1);
        }
      }
    }
  }

  // Counts the variants that cost nothing and give no coins; one that costs 0 but gives 5 coins
  // doesn't count.
  static int FreeVariants(const House& house, const meta家具表_Entity& group) {
    int free = 0;
    for (int variant : {1, 2, 3}) {
      // Read ahead of the condition, so that && can't skip the check of this cell when the variant
      // gives coins.
      const uint64_t cost = house.furniture.Amount(group, Concat("cost", variant));
      if (house.furniture.Amount(group, Concat("get_skillCoin", variant)) == 0 && cost == 0) ++free;
    }
    return free;
  }

  static void Rooms(const House& house) {
    const auto& [rooms, furniture] = house;
    rooms.RequireCountingIds();
    furniture.RequireCountingIds();
    // Experience earned so far and not yet used. Each room first takes its lvExp and then adds
    // what its furniture gives. If three rooms need 0, 20 and 30 and give 25 each, the balance
    // goes 0, 25, 5, 30, 0, 25 and passes; a need of 31 in the third room would fail. Since
    // nothing is earned before the first room, that one can't need any.
    int spareExp = 0;
    for (const auto& room : rooms) {
      spareExp -= room.lvExp;
      rooms.Require(spareExp >= 0, room, "lvExp", "the rooms before it don't give that much experience");
      for (const auto& group : furniture) spareExp += Contains(group.item_name, room.roomId) ? group.exp : 0;
    }
    for (const auto& group : furniture) {
      // The sum above looks for the room's id anywhere in the name, so a name that holds two ids
      // would be counted for both rooms. With rooms A1 and A10, "A10_sofa" holds both ids and is
      // refused.
      const auto named = std::ranges::count_if(
          rooms, [&](const auto& room) { return Contains(group.item_name, room.roomId); });
      const bool begins = std::ranges::any_of(
          rooms, [&](const auto& room) { return group.item_name.starts_with(room.roomId + "_"); });
      furniture.Require(begins && named == 1, group, "item_name",
                        "must begin with its room and name no other");
      furniture.Require(FreeVariants(house, group) > 0, group, "cost1",
                        "one variant must be free and give no coins");
      furniture.Require(furniture.Amount(group, "unlockAll_cost") % 10 == 0, group, "unlockAll_cost",
                        "must be a multiple of 10: it is paid in ten steps");
    }
  }

  // The story of day 2 waits for this purchase.
  void FirstPurchase() {
    const House& house = houses_.front();
    const auto* group = house.furniture.Get(1);
    // Rooms() has reported this already: ids must count from 1.
    if (!group) return;
    const uint64_t price = house.furniture.Amount(*group, "unlockAll_cost");
    // The upper limit is the least that day 1 pays, see FirstAndRepeatedDays().
    house.furniture.Require(price >= 10 && price <= 100, *group, "unlockAll_cost",
                            "the first group costs 10 to 100");
    house.furniture.Require(FreeVariants(house, *group) == 3, *group, "cost1",
                            "the first group's variants are all free");
  }

  // An unknown type becomes None, which matches none of the special cases; RequireNameOf() reports
  // the text itself.
  static StaffTaskTypeEnum KindOf(const 任务表_Entity& task) {
    return ParseEnum<StaffTaskTypeEnum>(task.type).value_or(StaffTaskTypeEnum::None);
  }

  void TaskRows() {
    using Kind = StaffTaskTypeEnum;
    for (const auto& task : tasks_) {
      const Kind kind = KindOf(task);
      tasks_.RequireNameOf<Kind>(task, "type");
      tasks_.Require(
          task.story_name.empty() || engine::HasAddress(Concat(kStory, task.story_name, ".prefab")), task,
          "story_name", "there is no such story");
      for (const char* column : {"reward1", "reward2", "reward3"}) {
        // 0 stands for no reward.
        if (const int reward = tasks_.Cell<int>(task, column)) tasks_.Follow(task, column, reward, items_);
      }
      tasks_.Require(task.system_unlock.empty() || (task.reward2 == 0 && task.reward3 == 0), task, "reward2",
                     "a task that unlocks a feature has one reward");
      // Must come before the lookup below, which uses the number as an index. The rest of this
      // row's rules need the house and are skipped without it.
      if (!tasks_.Require(task.house >= 1 && task.house <= std::ssize(houses_), task, "house",
                          "there is no such house"))
        continue;
      const House& house = houses_[task.house - 1];
      // What `value` refers to depends on the kind of task: a furniture group for these two, a
      // room for the next two, in both cases of the task's own house.
      if (IsOneOf(kind, {Kind::解锁指定家具, Kind::购买指定高级家具}))
        tasks_.Follow(task, "value", task.value, house.furniture);
      if (IsOneOf(kind, {Kind::房间家具全解锁, Kind::房屋达到指定等级}))
        tasks_.Follow(task, "value", task.value, house.rooms);
    }
    // The opposite direction: each file in the story folder must be named by a task, so a story
    // can't be left over.
    for (const std::string& story : engine::AddressesBelow("Assets/GameStaff/ArtConfig/")) {
      const bool isTold = std::ranges::any_of(
          tasks_, [&](const auto& task) { return story == Concat(kStory, task.story_name, ".prefab"); });
      tasks_.Require(isTold, "story_name", "no task names ", story);
    }
  }

  // Ids must rise along the chain, so it can't loop.
  void TaskChain() {
    using namespace EFunction;
    using Kind = StaffTaskTypeEnum;
    // Features that the chain hasn't unlocked yet. Each leaves the set at the task that unlocks
    // it, so whatever remains at the end is unlocked by no task.
    std::set<std::string> locked{女友系统, 皮肤兑换系统, 宠物系统,        活动关卡系统,
                                 商城系统, 广告券系统,   钞票翻倍增益系统};
    std::set<int> visited;
    Kind before = Kind::None;
    const 任务表_Entity* task = tasks_.Get(1);
    if (!tasks_.Require(task, "id", "the chain begins at 1")) return;
    while (true) {
      const Kind kind = KindOf(*task);
      visited.insert(task->id);
      // Done before the rules below, so that the task that unlocks the companion may tell a story
      // itself.
      const bool wasLocked = locked.erase(task->system_unlock) > 0;
      tasks_.Require(task->system_unlock.empty() || wasLocked, *task, "system_unlock",
                     "this is not a feature, or it is already unlocked");
      tasks_.Require(task->story_name.empty() || !locked.contains(女友系统), *task, "story_name",
                     "the companion must be unlocked first");
      tasks_.Require(task->house < 3 || !locked.contains(宠物系统), *task, "house",
                     "the pet must be unlocked before house 3");
      tasks_.Require(kind != Kind::解锁家具数量 || before == Kind::购买新房屋, *task, "type",
                     "only a house just bought is sure to have new groups");
      // Covers both directions: a last task of another kind fails, and so does a 敬请期待 that has a
      // next task.
      tasks_.Require((task->next == 0) == (kind == Kind::敬请期待), *task, "next",
                     "the chain ends with 敬请期待, and only there");
      if (task->next == 0) break;
      if (!tasks_.Require(task->next > task->id, *task, "next", "must be above the task's own id")) return;
      // Remembers the kind for the next round, where a task that counts new furniture must
      // directly follow the purchase of a house.
      before = kind;
      task = tasks_.Follow(*task, "next", task->next, tasks_);
      if (!task) return;
    }
    // Only a chain that has reached its end gets here. After a break the method has returned, so
    // that one wrong `next` doesn't bring an error for each task behind it.
    for (const auto& row : tasks_)
      tasks_.Require(visited.contains(row.id), row, "id", "the chain never reaches this task");
    for (const std::string& feature : locked)
      tasks_.Require(false, "system_unlock", "no task unlocks ", feature);
  }

  Sheet<随机道具表_Entity> props_{"随机道具表"};
  Sheet<步骤对应倍率表_Entity> steps_{"步骤对应倍率表"};
  Sheet<工具表_Entity> tools_{"工具表"};
  // Neither this sheet nor lowDevices_ has rules of its own. Loading them is enough to check their
  // columns, ids and numbers.
  Sheet<工具升级花费表_Entity> toolCosts_{"工具升级花费表"};
  Sheet<广告皮肤表_Entity> advertSkins_{"广告皮肤表"};
  Sheet<属性倍率表_Entity> upgrades_{"属性倍率表"};
  Sheet<通用表_Entity> common_{"通用表"};
  Sheet<新关卡表_Entity> levels_{"新关卡表"};
  Sheet<员工属性表_Entity> hires_{"员工属性表"};
  Sheet<混色配置表_Entity> miniGames_{"混色配置表"};
  Sheet<功能开放表_Entity> features_{"功能开放表"};
  Sheet<道具表_Entity> items_{"道具表"};
  Sheet<道具皮肤表_Entity> bonuses_{"道具皮肤表"};
  Sheet<道具礼包表_Entity> packs_{"道具礼包表"};
  Sheet<皮肤图鉴表_Entity> album_{"皮肤图鉴表"};
  Sheet<活动关卡表_Entity> specials_{"活动关卡表"};
  Sheet<任务表_Entity> tasks_{"任务表"};
  Sheet<商城表_Entity> shop_{"商城表"};
  Sheet<皮肤兑换表_Entity> exchange_{"皮肤兑换表"};
  Sheet<低端机表_Entity> lowDevices_{"低端机表"};
  std::vector<House> houses_;
};

}  // namespace

// Creating the Check loads the sheets and runs their general checks; Run() adds the rules that are
// special to a table.
void CheckTables() { Check().Run(); }
