#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/assets/numbers.h"
#include "engine/scene/time.h"

namespace Cloudmere {

// Stored days are always yyyy-MM-dd: a changed device language must not change what they mean.
std::string DayText(const engine::Date& date);
std::optional<engine::Date> ParseDay(std::string_view text);
engine::Date Today();  // local, at midnight

std::string LastFour(std::string_view secret);  // the part of an id that the log may show
std::string PercentEncoded(std::string_view value);

using engine::ParseNumber;

}  // namespace Cloudmere
