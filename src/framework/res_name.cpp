/*
 * Picks one address out of all those below the game folder by comparing their endings, and settles
 * several matches with a folder-aware order, so that the result doesn't depend on the order of the
 * addresses.
 */
#include "framework/res_name.h"

#include <algorithm>

#include "engine/assets/content.h"
#include "engine/debug/log.h"

namespace {

constexpr std::string_view kGameFolder = "Assets/Game/";

// Returns upper case, so that "_" sorts after letters and digits, and unsigned values, so that Chinese sorts
// last.
unsigned char Folded(char letter) { return letter >= 'a' && letter <= 'z' ? letter - 'a' + 'A' : letter; }

bool ComesBefore(std::string_view a, std::string_view b) {
  while (true) {
    const size_t slashA = a.find('/');
    const size_t slashB = b.find('/');
    const bool isFileA = slashA == std::string_view::npos;
    const bool isFileB = slashB == std::string_view::npos;
    if (isFileA != isFileB) return isFileA;
    const std::string_view headA = a.substr(0, slashA);
    const std::string_view headB = b.substr(0, slashB);
    // Equal folder names are cut off and the rest is compared: of "UI/a.png" and "UI/Icons/b.png",
    // "a.png" has no slash left and wins.
    if (isFileA || headA != headB)
      return std::ranges::lexicographical_compare(headA, headB, {}, Folded, Folded);
    a.remove_prefix(slashA + 1);
    b.remove_prefix(slashB + 1);
  }
}

}  // namespace

std::string ResName::Find(std::string_view name, std::string_view extension) {
  const std::string ending = engine::Concat(name, '.', extension);
  std::string first;
  for (const std::string& path : engine::AddressesBelow(kGameFolder)) {
    // Only the ending counts, so "Icon" with "png" also matches "BigIcon.png".
    if (path.ends_with(ending) && (first.empty() || ComesBefore(path, first))) first = path;
  }
  return first;
}
