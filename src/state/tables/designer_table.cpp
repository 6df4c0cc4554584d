/*
 * Prints the callers before throwing, while the stack that asked for the missing row still exists.
 */
#include "state/tables/designer_table.h"

#include <stdexcept>

#include "engine/debug/log.h"

void designer_table::ThrowNoRow(std::string_view table, std::string_view key) {
  engine::PrintCallers();
  throw std::out_of_range(engine::Concat(table, " has no row ", key));
}
