#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

inline bool IsGzip(std::string_view bytes) { return bytes.starts_with("\x1F\x8B"); }

std::string Gzip(std::string_view bytes);
// Returns nothing if the bytes are broken, cut short, or unpack to more than `maxBytes`.
std::optional<std::string> Gunzip(std::string_view bytes, size_t maxBytes);

}  // namespace engine
