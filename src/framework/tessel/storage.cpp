/*
 * Keeps JSON records in the save folder, filled at first from shipped files. Seeding writes a
 * shipped file only where no file exists yet, and later reads use that writable copy. Read fills a
 * record, which the header's templates then register under its class. Saving takes the file name
 * from that entry, so a record has to be read before it can be saved.
 */
#include "framework/tessel/storage.h"

#include <stdexcept>

#include "engine/assets/content.h"
#include "engine/storage/files.h"
#include "engine/storage/saves.h"

namespace Tessel {
namespace {

constexpr char kSeedFolder[] = "streaming/";

std::filesystem::path WritablePath(const std::string& fileName) {
  // With an empty folder, the path would become relative to the working directory.
  if (engine::Saves::Folder().empty()) throw std::runtime_error("no data folder for " + fileName);
  return engine::Saves::Folder() / fileName;
}

std::optional<std::string> ReadSeed(const std::string& fileName) {
  const std::string address = kSeedFolder + fileName;
  return engine::HasAddress(address) ? engine::ReadContent(address) : std::nullopt;
}

}  // namespace

std::string Storage::ReadStreamAssetBytes(const std::string& file) {
  const std::optional<std::string> bytes = ReadSeed(file);
  if (!bytes) Error("ReadStreamAssetsFail => ", file);
  return bytes.value_or("");
}

void Storage::checkConfig(const std::string& fileName) {
  // A failed read gives an empty string, which writeJsonBybe ignores, so no empty file is created.
  writeJsonBybe(ReadStreamAssetBytes(fileName), fileName);
}

Routine Storage::checkConfig2(std::string fileName, std::function<void()> cbk) {
  co_await NextFrame();
  const std::string shownName = std::filesystem::path(fileName).filename();
  if (const std::optional<std::string> bytes = ReadSeed(fileName)) {
    Log(shownName, ":\nReceived: ", *bytes);
    writeJsonBybe(*bytes, fileName);
  } else {
    Log(shownName, ": Error: ", "no such file is shipped");
  }
  // Runs after a missing file too, so the call is no proof that the file exists.
  if (cbk) cbk();
}

void Storage::writeJsonBybe(std::string_view jsonByte, const std::string& fileName) {
  if (jsonByte.empty() || std::filesystem::exists(WritablePath(fileName))) return;
  Log("not exist config");
  Write(fileName, jsonByte);
}

const StorageData& Storage::EntryOf(const std::type_info& type) {
  const auto found = _dic->find(type);
  if (found == _dic->end()) throw std::logic_error(engine::NameOfClass(type) + " has not been read");
  return found->second;
}

// readJsonData registers the record only after this returns. If it throws, an earlier record of
// the class stays in use.
void Storage::Read(const std::string& fileName, const engine::TypeInfo& type, void* record) {
  std::string text;
  if (engine::ReadFile(WritablePath(fileName), text) != 0)
    throw std::runtime_error(fileName + " cannot be opened");
  std::string problem;
  const engine::JsonPlace place{.file = fileName, .skipUnknown = true, .problem = &problem};
  const std::shared_ptr<const engine::Json> json = engine::ParseJson(text, place);
  if (!json || !engine::ReadRecord(type, record, *json, place))
    throw std::runtime_error(Concat(fileName, " is unfit: ", problem));
}

// Writes to a second file and renames it, so that a failed write leaves the old file intact.
void Storage::Write(const std::string& fileName, std::string_view text) {
  // The side file lies in the same folder, so the rename stays within one file system. For
  // "a.json" it is "a.json.next".
  const std::filesystem::path path = WritablePath(fileName), side = path.string() + ".next";
  std::filesystem::create_directories(path.parent_path());
  if (!engine::WriteFile(side, text).empty()) throw std::runtime_error(fileName + " cannot be written");
  std::filesystem::rename(side, path);
}

}  // namespace Tessel
