#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/assets/value_type.h"

namespace engine {

// A .csv file as a spreadsheet writes it: the first row names the columns.
class Table : public Asset {
 public:
  struct Row {
    int number;  // its number in the spreadsheet, where row 1 has the names of the columns
    std::vector<std::string> cells;
  };

  std::vector<std::string> columns;
  std::vector<Row> rows;

  // A broken row is reported and left out.
  static std::shared_ptr<Table> Parse(std::string_view text, std::string_view address);

  // Returns a record for each row, with its fields named after the columns. Missing or unknown columns and
  // invalid cells are reported with file, row and column. The field then keeps its default, as it does for an
  // empty cell. Lists are written as "5,10" or as JSON.
  template <class Record>
  std::vector<Record> Records() const {
    std::vector<Record> records(rows.size());
    ReadRecords(TypeOf<Record>(), records.data(), sizeof(Record));
    return records;
  }

  JsonPlace PlaceOf(size_t rowIndex, std::string_view column) const;  // for reporting errors

 private:
  void ReadRecords(const TypeInfo& type, void* records, size_t stride) const;
};

namespace detail {
void AddTableLoader();
}

}  // namespace engine
