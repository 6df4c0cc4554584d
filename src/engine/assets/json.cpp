#include "engine/assets/json.h"

#include <nlohmann/json.hpp>

#include <charconv>

#include "engine/debug/log.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {

constexpr size_t kLongestQuote = 60;
constexpr int kDeepestNesting = 200;  // whoever walks the value recurses

PerRun<std::function<std::optional<Color>(std::string_view)>> palette;

// Asked of the text, since the parser itself recurses when it copies what it has read so far.
bool NestsTooDeep(std::string_view text) {
  int depth = 0;
  for (size_t at = 0; at < text.size(); ++at) {
    const char letter = text[at];
    if (letter == '"') {
      while (++at < text.size() && text[at] != '"') at += text[at] == '\\';
    } else if (letter == '/') {
      const bool isBlock = text.substr(at).starts_with("/*");
      at =
          std::min(isBlock ? text.find("*/", at + 2) : text.find_first_of("\r\n", at), text.size()) + isBlock;
    } else if (letter == '[' || letter == '{') {
      if (++depth > kDeepestNesting) return true;
    } else if (letter == ']' || letter == '}') {
      --depth;
    }
  }
  return false;
}

std::string Quote(const Json& json) {
  std::string text = json.dump(-1, ' ', false, Json::error_handler_t::replace);
  if (text.size() <= kLongestQuote) return text;
  size_t cut = kLongestQuote;
  while ((text[cut] & 0xC0) == 0x80) --cut;  // not inside a character
  return text.substr(0, cut) + "...";
}

}  // namespace

Place Place::Node(std::string_view name) const {
  Place inner = *this;
  inner.node = node.empty() ? std::string(name) : Concat(node, "/", name);
  inner.field.clear();
  return inner;
}

Place Place::Field(std::string_view name) const {
  Place inner = *this;
  if (!field.empty()) inner.field += '.';
  inner.field += name;
  return inner;
}

Place Place::Element(size_t index) const {
  Place inner = *this;
  inner.field += Concat("[", index, "]");
  return inner;
}

bool Place::Fail(std::string_view what) const {
  std::string line = file;
  if (!node.empty()) line += ", node " + node;
  if (!field.empty()) line += ", field " + field;
  line += Concat(line.empty() ? "" : ": ", what);
  if (!problem) {
    Error(line);
  } else if (problem->empty()) {
    *problem = line;
  }
  return false;
}

bool Place::Expected(std::string_view what, const Json& found) const {
  return Fail(Concat("expected ", what, ", found ", Quote(found)));
}

std::shared_ptr<const Json> ParseJson(std::string_view text, const Place& place) {
  if (NestsTooDeep(text)) {
    place.Fail("broken JSON: nested too deeply");
    return nullptr;
  }
  try {
    return std::make_shared<Json>(Json::parse(text, nullptr, true, /*ignore_comments=*/true));
  } catch (const Json::exception& failure) {
    const std::string_view what = failure.what();
    place.Fail(
        Concat("broken JSON: ", what.substr(what.find("] ") + 2)));  // without the library's error number
  }
  return nullptr;
}

const Json* FindMember(const Json& object, std::string_view key) {
  if (!object.is_object()) return nullptr;
  for (const auto& [name, value] : object.get_ref<const Json::object_t&>()) {
    if (name == key) return &value;
  }
  return nullptr;
}

std::optional<Color> ParseColor(std::string_view text) {
  if (!text.starts_with('#')) return *palette ? (*palette)(text) : std::nullopt;
  uint32_t bits = 0;
  const char* end = text.data() + text.size();
  if (std::from_chars(text.data() + 1, end, bits, 16).ptr != end) return std::nullopt;
  if (text.size() == 7) return Color::Hex(bits);
  if (text.size() == 9) return Color::Hex(bits >> 8, (bits & 255) / 255.f);
  return std::nullopt;
}

void SetPalette(std::function<std::optional<Color>(std::string_view)> colours) {
  *palette = std::move(colours);
}

}  // namespace engine
