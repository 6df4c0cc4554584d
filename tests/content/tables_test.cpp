/*
 * Runs the table check on the shipped tables, which must pass, and on tables with one mistake
 * each, which must be refused with file, row and column. The mistakes come as whole texts, single
 * cells or replaced rows, and all go through one helper that puts the shipped table back
 * afterwards. Two more tests guard the row numbers that saves refer to and the rules for the days
 * that repeat.
 */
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
  const auto expectComplaint = [&](std::string_view table, std::string_view complaint,
                                   const std::function<void()>& make) {
    // The text is kept before the mistake is made and written back at the end, so that each case
    // starts from shipped tables and shows only its own mistake.
    const std::string address = TableAddress(table), shipped = engine::ReadContent(address).value();
    make();
    CheckTables();
    // One mistake can cause several errors. It is enough that one of them contains the address
    // followed by the complaint.
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr(Concat(address, ", ", complaint))));
    engine::SetContent(address, shipped);
  };

  const struct {
    const char *table, *text, *complaint;
  } headings[] = {
      {"工具升级花费表", "id,price\n1,1\n", "row 1, column cost: this column is missing"},
      {"道具礼包表", "id,gift_id,weight,item_id\n1,2001,1,2011\n",
       "row 1, column weight: expected the column item_id"},
  };
  for (const auto& [table, text, complaint] : headings)
    expectComplaint(table, complaint, [&] { engine::SetContent(TableAddress(table), text); });

  // The number is the row's id, while complaints count the heading as row 1, so id 2 is reported
  // as row 3. The complaint may also point at another row: if task 2 leads on to 4, it is task 3
  // in row 4 that is never reached.
  const struct {
    const char* table;
    int id;
    const char *column, *value, *complaint;
  } cells[] = {
      {"任务表", 2, "next", "1", "row 3, column next: must be above the task's own id"},
      {"任务表", 2, "next", "77", "row 3, column next: Assets/Greenhold/tables/任务表.csv has no row 77"},
      {"任务表", 2, "next", "4", "row 4, column id: the chain never reaches this task"},
      {"任务表", 1, "type", "到达天数", "row 2, column type: expected one of 解锁指定家具 "},
      {"任务表", 1, "story_name", "ReadyToHouse9", "row 2, column story_name: there is no such story"},
      {"新关卡表", 1, "step", "铺草皮", "row 2, column step: 铺草皮 cannot be finished"},
      {"新关卡表", 2, "id", "200", "row 3, column id: expected 2"},
      {"新关卡表", 2, "task_type", "限时间",
       "row 3, column task_type: expected one of 无 花花点位 瞌睡点位 限时, found 限时间"},
      {"Meta房间经验表_1", 2, "lvExp", "4000", "row 3, column lvExp"},
      {"meta家具表_1", 2, "exp", "", "row 3, column exp: a number is missing"},
      {"meta家具表_1", 2, "unlockAll_cost", "-160", "row 3, column unlockAll_cost: \"-"},
      {"meta家具表_2", 3, "item_name", "门厅_鞋柜", "row 4, column item_name"},
  };
  for (const auto& [table, id, column, value, complaint] : cells)
    expectComplaint(table, complaint, [&] { SetTableCell(table, id, column, value); });

  // These rows replace all rows below the heading. That is why a table can also be refused for
  // what it now lacks, as with throw_time, and why the same misspelt row appears twice, once for
  // each of its complaints.
  const struct {
    const char *table, *row, *complaint;
  } rows[] = {
      {"任务表", "1,1,,,0,解锁指定家具,4,40,0,0,0,0,0,0,pic_work,,\n", "row 2, column value"},
      {"任务表", "1,1,,,0,敬请期待,1,0,0,0,0,0,0,0,pic_work,,\n",
       "row 1, column system_unlock: no task unlocks 商城系统"},
      {"商城表", "1,1,shop_money_1,1,two,0,0,0,60\n", "row 2, column item_params"},
      {"商城表", "1,1,shop_money_1,1,1,0,0,0,60\n1,1,shop_money_1,1,1,0,0,0,60\n",
       "row 3, column id: 1 appears twice"},
      {"商城表", "1,1,shop_money_1,2009,1,0,0,0,60\n",
       "row 2, column item_id: Assets/Greenhold/tables/道具表.csv has no row 2009"},
      {"道具礼包表", "1,3001,3001,1\n", "row 2, column item_id: a pack in a pack"},
      {"道具表", "11107,帆布_头部_1,皮肤,头部,1,0,99,帆布_头部_1,,,\n", "row 2, column property"},
      {"通用表", "1,Throw_time,1\n", "row 2, column key: Throw_time is not a known key"},
      {"通用表", "1,Throw_time,1\n", "row 1, column key: throw_time is missing"},
      {"通用表", "1,circulate_level,99\n", "row 2, column value: there is no such level"},
      {"工具表", "1,锤子,1,锤子,,,0,1,\"5,10\",5,2,5\n", "row 2, column rankup_up"},
      {"meta家具表_1", "1,客厅_地板,1,10,9,9,9,0,0,0,100\n", "row 2, column cost1: one variant must be free"},
  };
  for (const auto& [table, row, complaint] : rows)
    expectComplaint(table, complaint, [&] { SetTableRows(table, row); });
}

// Checks the last row of each kind: its number would change if somebody inserted a row above it and
// renumbered the rest.
TEST_F(DesignerTables, KeepTheNumbersThatSavesReferTo) {
  const struct {
    const char* table;
    int id;
    const char *column, *name;
  } known[] = {
      {"meta家具表_1", 16, "item_name", "浴室_洗手台"},
      {"meta家具表_2", 16, "item_name", "阳台_吊椅"},
      {"meta家具表_3", 16, "item_name", "露台_热水池"},
      {"meta家具表_4", 11, "item_name", "果园_树3"},
      {"道具表", 103, "url", "属性提升"},
      {"道具表", 2003, "url", "box3"},
      {"道具表", 11113, "url", "探险_头部_3"},
      {"道具表", 11213, "url", "探险_上衣_3"},
      {"道具表", 11313, "url", "探险_裤子_3"},
      {"道具表", 11412, "url", "探险_鞋子_3"},
      {"道具表", 12102, "url", "恐龙_上下装_蓝"},
  };
  for (const auto& [table, id, column, name] : known) {
    // The row is found by its id and not by its position, so adding rows at the end doesn't
    // disturb this.
    EXPECT_EQ(FindCell(*ReadTable(table), id, column), name)
        << "in the row " << id << " of " << table
        << ": a new row must take a new number and leave the others alone";
  }
}

TEST_F(DesignerTables, OfTheWholeGameNeedASupplyDayAndAllKindsAmongTheRepeatedDays) {
  // Of these three days only the third is repeated. Its 吸垃圾 is therefore covered, while 铺地板 from
  // day 2 never comes again.
  SetDays({{"割草_草坪"}, {"铺地板"}, {"吸垃圾"}}, 3);
  CheckTables();
  const std::vector<std::string> errors = TakeErrors();
  // Day 3 stands in row 4, below the heading.
  EXPECT_THAT(errors, Contains(HasSubstr("row 4, column step: day 3 must offer")));
  EXPECT_THAT(errors, Contains(HasSubstr("the repeated days lack 铺地板")));
  // A check that simply complained about every kind of work would pass the lines above, but not
  // this one.
  EXPECT_THAT(errors, Not(Contains(HasSubstr("lack 吸垃圾"))));
}

}  // namespace
