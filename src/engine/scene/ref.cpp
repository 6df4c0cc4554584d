#include "engine/scene/ref.h"

#include <stdexcept>
#include <string>

#include "engine/assets/type_info.h"
#include "engine/debug/log.h"

namespace engine {
namespace {

// Plain arrays: they outlive every static object, and pages that are never touched cost nothing.
uint32_t freeSlots[detail::kMaxTracked];
uint32_t freeCount = 0;
uint32_t usedCount = 1;  // slot 0 belongs to empty Refs

}  // namespace

uint32_t detail::generations[kMaxTracked];

void detail::ThrowNull(const std::type_info& pointer, const std::string* leftOut) {
  PrintCallers();
  const std::string name = NameOfClass(pointer);
  throw std::runtime_error(
      Concat("used a reference to a ", name.substr(0, name.find_first_of(" *")),
             leftOut ? " that is left out in " + *leftOut : " that is empty or whose object is gone"));
}

Tracked::Tracked() {
  if (freeCount == 0 && usedCount == detail::kMaxTracked) throw std::length_error("too many objects");
  slot_ = freeCount > 0 ? freeSlots[--freeCount] : usedCount++;
  generation_ = detail::generations[slot_];
}

void Tracked::Untrack() {
  if (!IsAlive()) return;
  ++detail::generations[slot_];
  freeSlots[freeCount++] = slot_;
}

}  // namespace engine
