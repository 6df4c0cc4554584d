#pragma once

#include <iomanip>
#include <sstream>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/assets/content.h"
#include "engine/assets/table.h"
#include "engine/debug/log.h"

inline std::string TableAddress(std::string_view table) {
  return engine::Concat("Assets/Greenhold/tables/", table, ".csv");
}

inline std::shared_ptr<engine::Table> ReadTable(std::string_view table) {
  const std::string address = TableAddress(table);
  return engine::Table::Parse(engine::ReadContent(address).value(), address);
}

// The cell in this column of the row with this id. Throws if there is none.
std::string& FindCell(engine::Table& table, const auto& id, std::string_view column) {
  const auto hasId = [id = engine::Concat(id)](const auto& row) { return row.cells[0] == id; };
  const auto row = std::ranges::find_if(table.rows, hasId);
  if (row == table.rows.end()) throw std::out_of_range(engine::Concat(table.address, " has no row ", id));
  return row->cells.at(std::ranges::find(table.columns, column) - table.columns.begin());
}

float TableNumber(std::string_view table, const auto& id, std::string_view column) {
  return std::stof(FindCell(*ReadTable(table), id, column));
}

// Changes one cell until the game ends.
void SetTableCell(std::string_view table, const auto& id, std::string_view column, const auto& value) {
  const auto changed = ReadTable(table);
  FindCell(*changed, id, column) = engine::Concat(value);
  std::ostringstream text;
  const auto write = [&](const std::vector<std::string>& cells) {
    for (const std::string& cell : cells) {
      if (&cell != &cells[0]) text << ',';
      if (cell.find_first_of(",\"\r\n") == cell.npos)
        text << cell;
      else
        text << std::quoted(cell, '"', '"');
    }
    text << '\n';
  };
  write(changed->columns);
  for (const engine::Table::Row& row : changed->rows) write(row.cells);
  engine::SetContent(changed->address, text.str());
}

inline int LastId(std::string_view table) { return std::stoi(ReadTable(table)->rows.back().cells[0]); }

// Replaces a table's rows until the game ends. Its first line stays.
inline void SetTableRows(std::string_view table, std::string_view rows) {
  const std::string shipped = engine::ReadContent(TableAddress(table)).value();
  engine::SetContent(TableAddress(table), engine::Concat(shipped.substr(0, shipped.find('\n') + 1), rows));
}

// Replaces the first `from` in a table with `to` until the game ends. Throws if there is none.
inline void EditTable(std::string_view table, std::string_view from, std::string_view to) {
  std::string text = engine::ReadContent(TableAddress(table)).value();
  engine::SetContent(TableAddress(table), text.replace(text.find(from), from.size(), to));
}

inline void RepeatDaysFrom(int day) {
  constexpr int kCirculateLevel = 1;
  SetTableCell("通用表", kCirculateLevel, "value", day);
}

// Replaces a day's challenge until the game ends. `minutes` is for the kind 限时 only.
inline void SetChallenge(int day, std::string_view kind, int gift = 0, int giftCount = 0, int minutes = 0) {
  SetTableCell("新关卡表", day, "task_type", kind);
  SetTableCell("新关卡表", day, "task_gift_id", gift);
  SetTableCell("新关卡表", day, "task_gift_count", giftCount);
  SetTableCell("新关卡表", day, "task_time", minutes);
}

// A row of the level table, for SetDays.
struct TestDay {
  const char* step;
  int house = 1;
  int city = 1;
};

// Fills the level table with these days. After the last one, the days from `repeatFrom` on repeat.
inline void SetDays(std::initializer_list<TestDay> days, int repeatFrom = 1) {
  std::string rows;
  int id = 0;
  for (const TestDay& day : days) {
    ++id;
    rows += engine::FormatText("{0},{1},{2},{3}_{2},20,150,无,0,0,0,{3},0,0,0,0,0,0,{2}号屋,{0},150\n", id,
                               day.step, day.house, day.city);
  }
  SetTableRows("新关卡表", rows);
  RepeatDaysFrom(repeatFrom);
}

// Only mowing, without challenges: a small, a medium and a large lawn, over and over.
inline void SetLawnDays() {
  SetTableRows("新关卡表",
               "1,割草_草坪,1,1_1,20,150,无,0,0,0,1,0,0,0,0,0,0,1号小草屋,1,150\n"
               "2,割草_草坪,2,1_3,30,175,无,0,0,0,1,0,0,0.05,0,0,0,3号旧草坪,2,175\n"
               "3,割草_草坪,3,2_1,36,200,无,0,0,0,1,0,0,0.08,0,0,0,5号湖边木屋,3,200\n");
  RepeatDaysFrom(1);
}
