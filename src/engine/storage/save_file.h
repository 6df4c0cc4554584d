#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

namespace engine {

// The file that holds all save documents, and the one before it. One file for all is what makes a purchase,
// which touches several documents, reach the disk whole or not at all.
// It owns its folder for as long as it lives: a second one on the same folder can only read.
class SaveFile {
 public:
  // Gives an error text or nothing. `inPart`: no copy is whole, so whatever is sound of the text will do.
  using Accept = std::function<std::string(const std::string& text, bool inPart)>;

  explicit SaveFile(std::filesystem::path folder);
  SaveFile(const SaveFile&) = delete;
  ~SaveFile();

  // Offers the newest copy to `accept`. One that is refused or has a wrong checksum is kept aside under
  // another name and the one before it is offered; when none is left, the newest is offered once more, in
  // part. A copy that cannot be opened may well be sound: it is left alone, and nothing is written.
  void Load(const Accept& accept);

  const std::string& WhyReadOnly() const { return whyReadOnly_; }  // empty when it may be written
  bool IsMissing() const { return isMissing_; }  // what was loaded stands under no name that Load looks for
  const std::string& OlderText() const { return olderText_; }  // the copy before the loaded one, if any

  // Keeps what was loaded under another name, once. Gives a few words on that for the log, or nothing.
  std::string BackUpLoaded();

  // `text` is a JSON object that ends in a line of its own; the file gets its checksum as a last member.
  // Gives an error text or nothing. Whenever this fails or the process ends, Load finds a whole copy, and the
  // new one if that was complete.
  std::string Replace(std::string text);

 private:
  enum class Outcome { Absent, Taken, Refused, Closed };
  struct Copy {
    std::filesystem::path path;
    std::string raw{};    // as on the disk
    std::string text{};   // without the checksum
    std::string fault{};  // why it is refused
  };

  std::string OwnFolder();
  std::string WriteNext(std::string_view text);
  std::string TakeOver();
  Outcome TryLoad(const std::filesystem::path& path, const Accept& accept, Copy& copy);
  void MoveAside(Copy& copy);
  void BecomeReadOnly(std::string why);

  const std::filesystem::path folder_;
  const std::filesystem::path current_;
  const std::filesystem::path next_;
  const std::filesystem::path previous_;
  int lock_ = -1;  // the open folder
  std::string whyReadOnly_;
  bool isMissing_ = false;
  bool isNextNewest_ = false;
  std::string loadedText_;
  std::string olderText_;
  std::filesystem::path keptAs_;
};

}  // namespace engine
