#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

// Whole files in a folder that others may have tampered with: neither of these waits for a pipe, reads an
// endless device, or writes through a link.

int ReadFile(const std::filesystem::path& path, std::string& text);  // gives the system's error number, or 0
// Once this has succeeded the text is on the disk. Gives an error text or nothing.
std::string WriteFile(const std::filesystem::path& path, std::string_view text);

}  // namespace engine
