#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

namespace engine {

// The file with all save documents, and its previous version. The documents share one file so that a
// purchase, which changes several of them, reaches the disk completely or not at all.
// A SaveFile locks its folder while it exists: a second one on the same folder can only read.
class SaveFile {
 public:
  // Returns an error message, or nothing if it accepts the text. `inPart` is true when no copy is intact:
  // then any text with valid parts will do.
  using Accept = std::function<std::string(const std::string& text, bool inPart)>;

  explicit SaveFile(std::filesystem::path folder);
  SaveFile(const SaveFile&) = delete;
  ~SaveFile();

  // Offers the newest copy to `accept`. If that is refused or has a wrong checksum, it is kept under another
  // name and the previous copy is offered. If both are refused, they are offered again with `inPart`. A copy
  // that can't be opened may still be intact, so it is left alone and nothing is written.
  void Load(const Accept& accept);

  const std::string& WhyReadOnly() const { return whyReadOnly_; }  // empty when it may be written
  bool MustSaveAgain() const { return mustSaveAgain_; }            // because no intact copy is left
  const std::string& OlderText() const { return olderText_; }      // the copy before the loaded one, if any

  // Keeps a copy of what was loaded under another name; further calls make no more copies. Returns a few
  // words about it for the log, or nothing.
  std::string BackUpLoaded();

  // `text` is a JSON object whose last line is its closing brace; the file gets a checksum as its last
  // member. Returns an error message or nothing. Even if this fails or the process ends meanwhile, Load finds
  // an intact copy: the new one if it was complete, or else the one before.
  std::string Replace(std::string text);

 private:
  enum class Outcome { Absent, Taken, Refused, Closed };
  struct Copy {
    std::filesystem::path path;
    std::string raw{};    // as on the disk
    std::string text{};   // without the checksum
    std::string fault{};  // why it is refused
  };

  std::string LockFolder();
  std::string WriteNext(std::string_view text);
  std::string TakeOver();
  Outcome TryLoad(const std::filesystem::path& path, const Accept& accept, Copy& copy);
  void MoveAside(Copy& copy);
  void BecomeReadOnly(std::string why);

  const std::filesystem::path folder_;
  const std::filesystem::path current_;
  const std::filesystem::path next_;
  const std::filesystem::path previous_;
  int lock_ = -1;  // file descriptor of the folder
  std::string whyReadOnly_;
  bool mustSaveAgain_ = false;
  bool isNextNewest_ = false;
  std::string loadedText_;
  std::string olderText_;
  std::filesystem::path keptAs_;
};

}  // namespace engine
