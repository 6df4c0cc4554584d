#pragma once

#include <string>
#include <string_view>

// Finds the game's assets by short name. It searches the addresses of all content, so there is no table to
// keep up to date.
class ResName {
 public:
  // The first path below "Assets/Game/" that ends with name, dot and extension; empty when none does. A
  // folder's files come before its sub-folders, both in alphabetical order. It searches all addresses, so
  // keep the result.
  static std::string Find(std::string_view name, std::string_view extension);
};
