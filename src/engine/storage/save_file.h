#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

namespace engine {

// The file that holds all save documents, and the one before it. One file for all is what makes a purchase,
// which touches several documents, reach the disk whole or not at all.
class SaveFile {
 public:
  explicit SaveFile(std::filesystem::path folder);

  // Offers the newest copy to `accept`, which gives an error text or nothing. A refused copy is kept aside
  // under another name and the one before it is offered.
  void Load(const std::function<std::string(const std::string& text)>& accept);

  // Gives an error text or nothing. Whenever this fails or the process ends, Load finds a whole copy.
  std::string Replace(std::string_view text) const;

 private:
  std::filesystem::path folder_;
  std::filesystem::path current_;
  std::filesystem::path next_;
  std::filesystem::path previous_;
};

}  // namespace engine
