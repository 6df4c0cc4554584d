/*
 * Reads CSV text into a Table and copies its cells into the fields of described records. Parse
 * cuts the text from the front: TakeRow and TakeCell shorten the same string_view, which thus
 * marks how far parsing has got. Broken rows are reported and left out, and the others stay
 * usable. ReadRecords matches columns to fields by name.
 */
#include "engine/assets/table.h"

#include "engine/assets/assets.h"
#include "engine/debug/log.h"
#include "engine/interface/utf8.h"

namespace engine {
namespace {

constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";

bool Skip(std::string_view& text, std::string_view prefix) {
  const bool found = text.starts_with(prefix);
  if (found) text.remove_prefix(prefix.size());
  return found;
}

// Removes one cell from the front of the text, up to its comma or line end. Empty if its quotes are wrong.
std::optional<std::string> TakeCell(std::string_view& text) {
  const bool isQuoted = Skip(text, "\"");
  std::string cell;
  // Each turn takes the text up to the next quote. A second quote right behind it stands for one
  // quote, and the cell goes on: "a ""b""" gives a "b". Commas and line ends inside the quotes are
  // kept.
  while (isQuoted) {
    const size_t quote = text.find('"');
    if (quote == std::string_view::npos) return std::nullopt;
    cell += text.substr(0, quote);
    text.remove_prefix(quote + 1);
    if (!Skip(text, "\"")) break;
    cell += '"';
  }
  const std::string_view rest = text.substr(0, text.find_first_of(",\r\n"));
  text.remove_prefix(rest.size());
  if (isQuoted && !rest.empty()) return std::nullopt;
  cell += rest;
  return cell;
}

// Removes one row from the front of the text. Empty if the row is broken.
std::optional<std::vector<std::string>> TakeRow(std::string_view& text) {
  std::vector<std::string> cells;
  bool isWhole = true;
  do {
    const std::optional<std::string> cell = TakeCell(text);
    isWhole &= cell.has_value();
    cells.push_back(cell.value_or(""));
  } while (Skip(text, ","));
  // After a good row nothing is left to drop here. After a broken cell this removes the rest of
  // the line, so parsing resumes at the next.
  text.remove_prefix(std::min(text.find_first_of("\r\n"), text.size()));
  Skip(text, "\r");
  Skip(text, "\n");
  return isWhole ? std::optional(cells) : std::nullopt;
}

}  // namespace

std::shared_ptr<Table> Table::Parse(std::string_view text, std::string_view address) {
  auto table = std::make_shared<Table>();
  table->address = address;
  if (ToUtf8(FromUtf8(text)) != text)
    Error(address, ": the file isn't UTF-8; save it again as \"CSV UTF-8\"");
  // Otherwise the mark would become part of the first column's name.
  Skip(text, kByteOrderMark);
  // Counts rows, not lines, as a quoted cell may contain line ends. Blank and broken rows count
  // too.
  for (int number = 1; !text.empty(); ++number) {
    std::optional<std::vector<std::string>> cells = TakeRow(text);
    if (!cells) {
      Error(address, ", row ", number, ": a quote is not closed, or text follows it");
    } else if (number == 1) {
      table->columns = std::move(*cells);
    } else if (std::ranges::all_of(*cells, &std::string::empty)) {
      continue;
    } else if (cells->size() != table->columns.size()) {
      Error(address, ", row ", number, ": expected ", table->columns.size(), " cells, found ", cells->size());
    } else {
      // Each stored row has as many cells as there are columns; ReadRecords indexes them without a
      // check.
      table->rows.push_back({number, std::move(*cells)});
    }
  }
  return table;
}

JsonPlace Table::PlaceOf(size_t rowIndex, std::string_view column) const {
  return {.file = Concat(address, ", row ", rowIndex < rows.size() ? rows[rowIndex].number : 1, ", column ",
                         column)};
}

// `records` must hold at least rows.size() objects of the described type, `stride` bytes apart.
void Table::ReadRecords(const TypeInfo& type, void* records, size_t stride) const {
  const size_t heading = rows.size();
  for (const TypeInfo::Field& field : type.fields) {
    if (std::ranges::count(columns, field.name) == 0)
      PlaceOf(heading, field.name).Fail("this column is missing");
  }
  for (size_t column = 0; column < columns.size(); ++column) {
    const TypeInfo::Field* field = type.FindField(columns[column]);
    if (!field) {
      PlaceOf(heading, columns[column]).Fail(type.name + " has no such column");
      continue;
    }
    for (size_t row = 0; row < rows.size(); ++row) {
      const std::string& cell = rows[row].cells[column];
      void* record = static_cast<char*>(records) + row * stride;
      // An empty cell leaves the field as it was, so values set beforehand survive.
      if (!cell.empty()) ReadText(*field->type, field->In(record), cell, PlaceOf(row, field->name));
    }
  }
}

// Table::Parse must not use shared state such as the content entries, because a worker thread may
// call it.
void detail::AddTableLoader() {
  AddAssetLoader(
      {.extension = ".csv", .isJson = false, .runsOnWorker = true, .load = [](AssetSource& source) {
         return Table::Parse(source.bytes, source.address);
       }});
}

}  // namespace engine
