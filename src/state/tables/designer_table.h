#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/table.h"

namespace designer_table {
[[noreturn]] void ThrowNoRow(std::string_view table, std::string_view key);
}

// The rows of a table, in the order of its file. They never change, so pointers to them stay valid.
template <class Row>
class TableRows {
 public:
  TableRows() = default;
  TableRows(std::string address, std::vector<Row> rows)
      : address_(std::move(address)), rows_(std::move(rows)) {}

  // The first row with this `id` or `key`, or null.
  const Row* Get(int id) const { return First(&Row::id, id); }
  const Row* Get(std::string_view id) const { return First(&Row::id, id); }
  const Row* GetDic(std::string_view key) const { return First(&Row::key, key); }

  // For rows that must exist: these throw and name the table.
  const Row& At(int id) const {
    const Row* row = Get(id);
    return row ? *row : Missing(std::to_string(id));
  }
  const Row& At(std::string_view id) const {
    const Row* row = Get(id);
    return row ? *row : Missing(id);
  }
  const Row& AtKey(std::string_view key) const {
    const Row* row = GetDic(key);
    return row ? *row : Missing(key);
  }

  const Row& operator[](int index) const { return rows_.at(index); }
  int size() const { return static_cast<int>(rows_.size()); }
  auto begin() const { return rows_.begin(); }
  auto end() const { return rows_.end(); }

 private:
  template <class Column, class Value>
  const Row* First(Column Row::* column, Value value) const {
    for (const Row& row : rows_) {
      if (row.*column == value) return &row;
    }
    return nullptr;
  }
  [[noreturn]] const Row& Missing(std::string_view key) const { designer_table::ThrowNoRow(address_, key); }

  std::string address_;
  std::vector<Row> rows_;
};

// The base class of a table; `Self` is the table's own type. In content files, a field of that type contains
// the address of a .csv file, which is read into typed rows.
template <class Self, class Row>
struct DesignerTable : engine::Asset {
  DesignerTable() = default;
  DesignerTable(const DesignerTable&) = delete;

  static std::shared_ptr<Self> FromAsset(std::shared_ptr<engine::Asset> asset) {
    const auto* file = dynamic_cast<const engine::Table*>(asset.get());
    if (!file) return nullptr;
    auto table = std::make_shared<Self>();
    table->address = file->address;
    table->rows = {file->address, file->Records<Row>()};
    return table;
  }

  TableRows<Row> rows;
};
