#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

// These read and write whole files in a folder that others may have tampered with. They never wait for a
// pipe, read an endless device, or write through a link.

// Appends the file to `text`. Returns the system's error number or 0.
int ReadFile(const std::filesystem::path& path, std::string& text);
// Returns an error message, or nothing once the text is safely on the disk.
std::string WriteFile(const std::filesystem::path& path, std::string_view text);

}  // namespace engine
