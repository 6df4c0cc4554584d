#include "support/tables.h"

#include "state/scene_common.h"
#include "state/tables/new_config.h"
#include "support/game_test.h"
#include "support/table_check.h"

namespace {

using DesignerTables = GameTestBase;
using testing::Contains;

TEST_F(DesignerTables, AsShippedPassTheCheck) {
  CheckTables();
  SceneCommon::Init();
  EXPECT_EQ(NewConfig::data_SkillBuffConfig().skill_unlock_level, 0) << "the skill of day 1 needs its panel";
  for (const BaseSkillData& skill :
       {NewConfig::data_SkillBuffConfig().skill_1_data, NewConfig::data_SkillBuffConfig().skill_2_data,
        NewConfig::data_SkillBuffConfig().skill_3_data}) {
    EXPECT_GT(skill.coins, 0u) << "skill " << skill.ID << " would always be free";
  }
}

TEST_F(DesignerTables, WithAMistakeAreRefusedWithFileRowAndColumn) {
  const struct {
    const char *table, *from, *to, *complaint;
  } mistakes[] = {
      {"工具升级花费表", "id,cost", "id,price", "row 1, column cost: this column is missing"},
      {"道具礼包表", "item_id,weight", "weight,item_id", "row 1, column weight: expected the column item_id"},
      {"商城表", "3,2,shop_money_2,1,2", "3,2,shop_money_2,1,two", "row 4, column item_params"},
      {"商城表", "3,2,shop_money_2", "2,2,shop_money_2", "row 4, column id: 2 appears twice"},
      {"商城表", "shop_box1,2001", "shop_box1,2009",
       "row 9, column item_id: Assets/Greenhold/tables/道具表.csv has no row 2009"},
      {"任务表", "2 件家具,3,", "2 件家具,1,", "row 3, column next: must be above the task's own id"},
      {"任务表", "2 件家具,3,", "2 件家具,77,",
       "row 3, column next: Assets/Greenhold/tables/任务表.csv has no row 77"},
      {"任务表", "2 件家具,3,", "2 件家具,4,", "row 4, column id: the chain never reaches this task"},
      {"任务表", "坚持工作到第 5 天,2,达到天数", "坚持工作到第 5 天,2,到达天数",
       "row 2, column type: expected one of 解锁指定家具 "},
      {"任务表", "解锁指定家具,4,4", "解锁指定家具,4,40", "row 26, column value"},
      {"任务表", "ReadyToHouse2", "ReadyToHouse9", "row 10, column story_name: there is no such story"},
      {"任务表", "UnlockGameShop,商城系统", "UnlockGameShop,",
       "row 1, column system_unlock: no task unlocks 商城系统"},
      {"道具礼包表", "59,3001,102", "59,3001,3001", "row 60, column item_id: a pack in a pack"},
      {"道具表", "皮肤,头部,1,0,1,", "皮肤,头部,1,0,99,", "row 23, column property"},
      {"通用表", "throw_time", "Throw_time", "row 1, column key: throw_time is missing"},
      {"通用表", "circulate_level,", "circulate_level,99", "row 2, column value: there is no such level"},
      {"新关卡表", "1,割草_草坪", "1,铺草皮", "row 2, column step: 铺草皮 cannot be finished"},
      {"新关卡表", "\n2,", "\n200,", "row 3, column id: expected 2"},
      {"工具表", "\"5,15\"", "5", "row 2, column rankup_up"},
      {"meta家具表_2", "玄关_鞋柜", "门厅_鞋柜", "row 4, column item_name"},
  };
  const struct {
    const char *table, *column, *value, *complaint;
  } wrongCells[] = {
      {"新关卡表", "task_type", "限时间",
       "row 3, column task_type: expected one of 无 花花点位 瞌睡点位 限时, found 限时间"},
      {"Meta房间经验表_1", "lvExp", "4000", "row 3, column lvExp"},
      {"meta家具表_1", "cost1", "9", "row 3, column cost1: one variant must be free"},
      {"meta家具表_1", "unlockAll_cost", "-160", "row 3, column unlockAll_cost: \"-"},
  };
  const auto expectComplaint = [&](const auto& mistake, const std::function<void()>& make) {
    const std::string address = TableAddress(mistake.table);
    const std::string shipped = engine::ReadContent(address).value();
    make();
    CheckTables();
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr(Concat(address, ", ", mistake.complaint))));
    engine::SetContent(address, shipped);
  };
  for (const auto& mistake : mistakes)
    expectComplaint(mistake, [&] { EditTable(mistake.table, mistake.from, mistake.to); });
  for (const auto& wrong : wrongCells)
    expectComplaint(wrong, [&] { SetTableCell(wrong.table, 2, wrong.column, wrong.value); });
}

// Checks the last row of each kind: its number would change if somebody inserted a row above it and
// renumbered the rest.
TEST_F(DesignerTables, KeepTheNumbersThatSavesReferTo) {
  const std::pair<const char*, std::vector<const char*>> known[] = {
      {"meta家具表_1", {"16,浴室_洗手台"}},
      {"meta家具表_2", {"16,阳台_吊椅"}},
      {"meta家具表_3", {"16,露台_热水池"}},
      {"meta家具表_4", {"11,果园_树3"}},
      {"道具表",
       {"103,属性提升", "2003,豪华礼盒", "11113,探险_头部_3", "11213,探险_上衣_3", "11313,探险_裤子_3",
        "11412,探险_鞋子_3", "12102,恐龙_上下装_蓝"}},
  };
  for (const auto& [table, rows] : known) {
    const std::string text = engine::ReadContent(TableAddress(table)).value();
    for (const char* row : rows)
      EXPECT_TRUE(text.find(Concat("\n", row, ",")) != text.npos)
          << table << " had the row " << row
          << ": a new row must take a new number and leave the others alone";
  }
}

TEST_F(DesignerTables, OfTheWholeGameNeedASupplyDayAndAllKindsAmongTheRepeatedDays) {
  SetDays({{"割草_草坪"}, {"铺地板"}, {"吸垃圾"}}, 3);
  CheckTables();
  const std::vector<std::string> errors = TakeErrors();
  EXPECT_THAT(errors, Contains(HasSubstr("row 4, column step: day 3 must offer")));
  EXPECT_THAT(errors, Contains(HasSubstr("the repeated days lack 铺地板")));
  EXPECT_THAT(errors, Not(Contains(HasSubstr("lack 吸垃圾"))));
}

}  // namespace
