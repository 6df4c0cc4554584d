/*
 * Turns JSON text into a tree that keeps its members in order, and reports errors with the file,
 * node and field they concern. ParseJson first measures the nesting, then lets the library's
 * parser feed TreeBuilder, and hands out the finished tree as shared and read-only. A JsonPlace is
 * copied for each step down into a tree; its Fail and Expected write to the log or to the caller's
 * string. Colour names go through the one palette that SetPalette installs.
 */
#include "engine/assets/json.h"

#include <nlohmann/json.hpp>

#include <charconv>

#include "engine/debug/log.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {

constexpr size_t kLongestQuote = 160;
constexpr int kDeepestNesting = 200;  // keeps recursive code from overflowing the stack
constexpr int kFewMembers = 50;       // up to here a linear search is quicker than hashing

PerRun<std::function<std::optional<Color>(std::string_view)>> palette;

// Counts brackets without parsing. Those in strings and comments must not count, so both are
// skipped. 200 open brackets pass, the 201st doesn't. Malformed text is left for the parser to
// report.
bool NestsTooDeep(std::string_view text) {
  int depth = 0;
  for (size_t at = 0; at < text.size(); ++at) {
    const char letter = text[at];
    if (letter == '"') {
      ++at;
      while (at < text.size() && text[at] != '"') at += text[at] == '\\' ? 2 : 1;
    } else if (letter == '/') {
      const bool isBlock = text.substr(at).starts_with("/*");
      at =
          std::min(isBlock ? text.find("*/", at + 2) : text.find_first_of("\r\n", at), text.size()) + isBlock;
    } else if (letter == '[' || letter == '{') {
      ++depth;
      if (depth > kDeepestNesting) return true;
    } else if (letter == ']' || letter == '}') {
      --depth;
    }
  }
  return false;
}

// Builds each list and object when it closes, at its exact size. The library's own builder grows objects
// member by member. Because keys are const, each growth copies all members with everything below them.
class TreeBuilder final : public Json::json_sax_t {
 public:
  Json TakeTree() { return std::move(values_.back()); }
  const std::string& Failure() const { return failure_; }

  bool null() override { return Add(nullptr); }
  bool boolean(bool value) override { return Add(value); }
  bool number_integer(number_integer_t value) override { return Add(value); }
  bool number_unsigned(number_unsigned_t value) override { return Add(value); }
  bool number_float(number_float_t value, const string_t&) override { return Add(value); }
  bool string(string_t& value) override { return Add(value); }
  bool binary(binary_t& value) override { return Add(value); }
  bool start_array(size_t) override { return Open(); }
  bool start_object(size_t) override { return Open(); }

  bool key(string_t& name) override {
    keys_.push_back(name);
    return true;
  }

  // For [1, {"a": 2}], values_ grows to 1, 2 while starts_ holds 0, 1. Closing the object replaces
  // the 2 by {"a": 2}, and closing the list replaces everything from 0 by the whole list.
  bool end_array() override {
    const auto first = Close();
    return Replace(first, Json::array_t(std::move_iterator(first), std::move_iterator(values_.end())));
  }

  bool end_object() override {
    const auto first = Close();
    const auto count = values_.end() - first;
    // Inner objects have already removed their keys, so the last `count` keys are this object's
    // own, in step with its values.
    const auto names = keys_.end() - count;
    Json object = Json::object();
    auto& members = object.get_ref<Json::object_t&>();
    members.reserve(count);
    if (count <= kFewMembers) {
      for (ptrdiff_t i = 0; i < count; ++i)
        members[names[i]] = std::move(first[i]);  // the last duplicate counts
    } else {
      // Holds views into keys_, which must stay untouched until this map is gone. As in the branch
      // above, a duplicate keeps the first one's position: a = 1, b = 2, a = 3 becomes a = 3, b =
      // 2.
      std::unordered_map<std::string_view, size_t> places;
      for (ptrdiff_t i = 0; i < count; ++i) {
        const auto [place, isNew] = places.try_emplace(names[i], members.size());
        if (isNew) members.emplace_back(names[i], nullptr);
        members.begin()[place->second].second = std::move(first[i]);
      }
    }
    keys_.erase(names, keys_.end());
    return Replace(first, std::move(object));
  }

  bool parse_error(size_t, const std::string&, const Json::exception& failure) override {
    const std::string_view what = failure.what();
    failure_ = what.substr(what.find("] ") + 2);  // without the library's error number
    return false;
  }

 private:
  using Values = std::vector<Json>;

  bool Add(Json value) {
    values_.push_back(std::move(value));
    return true;
  }

  bool Open() {
    starts_.push_back(values_.size());
    return true;
  }

  // The iterator is valid only until something is added to values_, so Replace erases from it
  // before it adds the result.
  Values::iterator Close() {
    const auto first = values_.begin() + starts_.back();
    starts_.pop_back();
    return first;
  }

  bool Replace(Values::iterator first, Json whole) {
    values_.erase(first, values_.end());
    return Add(std::move(whole));
  }

  // The values of all lists and objects that are still open, innermost last.
  Values values_;
  std::vector<std::string> keys_;
  std::vector<size_t> starts_;  // where each open list or object begins in `values_`
  std::string failure_;
};

std::string Quote(const Json& json) {
  std::string text = TextOf(json);
  if (text.size() <= kLongestQuote) return text;
  // With a three-byte character in bytes 159 to 161, byte 160 is a continuation byte, so the cut
  // moves back to 159 and drops the character.
  size_t cut = kLongestQuote;
  while ((text[cut] & 0xC0) == 0x80) --cut;  // don't cut inside a character
  return text.substr(0, cut) + "...";
}

}  // namespace

// The field is cleared because it belonged to the outer node; root, skipUnknown and problem carry
// over.
JsonPlace JsonPlace::Node(std::string_view name) const {
  JsonPlace inner = *this;
  inner.node = node.empty() ? std::string(name) : Concat(node, "/", name);
  inner.field.clear();
  return inner;
}

// Steps add up: Field("parts"), Element(2) and Field("x") give parts[2].x.
JsonPlace JsonPlace::Field(std::string_view name) const {
  JsonPlace inner = *this;
  if (!field.empty()) inner.field += '.';
  inner.field += name;
  return inner;
}

JsonPlace JsonPlace::Element(size_t index) const {
  JsonPlace inner = *this;
  inner.field += Concat("[", index, "]");
  return inner;
}

JsonPlace JsonPlace::ToKeep() const { return {.file = file, .node = node, .field = field}; }

std::string JsonPlace::Text() const {
  std::string text = file;
  if (!node.empty()) text += ", node " + node;
  if (!field.empty()) text += ", field " + field;
  return text;
}

// `problem` must point to an empty string at the start, because empty means that there was no
// error yet.
bool JsonPlace::Fail(std::string_view what) const {
  std::string line = Text();
  line += Concat(line.empty() ? "" : ": ", what);
  if (!problem) {
    Error(line);
  } else if (problem->empty()) {
    *problem = line;
  }
  return false;
}

bool JsonPlace::Expected(std::string_view what, const Json& found) const {
  if (problem && !problem->empty()) return false;  // only the first error is kept; there may be thousands
  return Fail(Concat("expected ", what, ", found ", Quote(found)));
}

std::shared_ptr<const Json> ParseJson(std::string_view text, const JsonPlace& place) {
  if (NestsTooDeep(text)) {
    place.Fail("broken JSON: nested too deeply");
    return nullptr;
  }
  TreeBuilder builder;
  if (Json::sax_parse(text, &builder, Json::input_format_t::json, /*strict=*/true, /*ignore_comments=*/true))
    return std::make_shared<Json>(builder.TakeTree());
  place.Fail(Concat("broken JSON: ", builder.Failure()));
  return nullptr;
}

std::string TextOf(const Json& json) {
  // The library's default handler throws on broken UTF-8, which would turn the writing of an error
  // message into an exception.
  return json.dump(/*indent=*/-1, ' ', /*ensure_ascii=*/false, Json::error_handler_t::replace);
}

const Json* FindMember(const Json& object, std::string_view key) {
  if (!object.is_object()) return nullptr;
  for (const auto& [name, value] : object.get_ref<const Json::object_t&>()) {
    if (name == key) return &value;
  }
  return nullptr;
}

void ReportUnknownKeys(const Json& object, std::span<const std::string_view> known, const JsonPlace& place) {
  for (const auto& [key, member] : object.items()) {
    if (!std::ranges::count(known, key)) place.Field(key).Fail("there is no such key");
  }
}

std::optional<Color> ParseColour(std::string_view text) {
  if (!text.starts_with('#')) return *palette ? (*palette)(text) : std::nullopt;
  uint32_t bits = 0;
  const char* end = text.data() + text.size();
  // Too many digits overflow from_chars, but it still stops behind them, and the length checks
  // below then refuse the text. They also refuse a lone "#".
  if (std::from_chars(text.data() + 1, end, bits, 16).ptr != end) return std::nullopt;
  if (text.size() == 7) return Color::Hex(bits);
  // "#FF800080" gives the colour FF8000 with alpha 128 / 255, about 0.5.
  if (text.size() == 9) return Color::Hex(bits >> 8, (bits & 255) / 255.f);
  return std::nullopt;
}

void SetPalette(std::function<std::optional<Color>(std::string_view)> colours) {
  *palette = std::move(colours);
}

}  // namespace engine
