/*
 * Replaces secrets in log lines in two passes. Masked first hides the values of certain JSON
 * members by name, then searches for the texts that MaskFromNowOn and HideFromNowOn have
 * registered in `secrets`, each with the function that masks it.
 */
#include "sdk/web/masking.h"

#include <map>

#include "framework/engine_names.h"
#include "sdk/texts.h"

namespace Cloudmere {
namespace {

using Mask = std::string (*)(std::string_view);

constexpr size_t kShortestSecret = 5;  // shorter ones would be found in any word
constexpr size_t kLongestSecret = 256;
constexpr size_t kLongestLine = 32'768;  // longer lines are cut, as searching them would delay a frame

PerRun<std::map<std::string, Mask>> secrets;

std::string Hidden(std::string_view) { return "***"; }

// Registers the encoded form too, because a URL holds "a+b/c" as "a%2Bb%2Fc". Registering a text
// again replaces its mask.
void Keep(const std::string& secret, Mask mask) {
  for (const std::string& form : {secret, PercentEncoded(secret)}) {
    if (form.size() >= kShortestSecret) (*secrets)[form] = mask;
  }
}

// The length of the JSON text or number at the start of `rest`.
size_t ValueLength(std::string_view rest, bool isQuoted) {
  if (!isQuoted) return std::min(rest.find_first_of(",}]"), rest.size());
  // A backslash is skipped together with the next character, so an escaped quote doesn't end the
  // text. If the line breaks off after a backslash, `end` passes the size, hence the std::min.
  size_t end = 0;
  while (end < rest.size() && rest[end] != '"') end += rest[end] == '\\' ? 2 : 1;
  return std::min(end, rest.size());
}

// With LastFour, "openId":"abcdef12" becomes "openId":"***ef12". A text without a closing quote is
// masked to the end of the line.
std::string WithoutMember(std::string_view text, std::string_view name, Mask mask) {
  const std::string key = Concat('"', name, '"');
  std::string shown;
  for (size_t found = text.find(key); found != text.npos; found = text.find(key)) {
    size_t start = text.find_first_not_of(" \t\r\n:", found + key.size());
    if (start == text.npos) break;
    const bool isQuoted = text[start] == '"';
    if (isQuoted) ++start;
    const size_t length = ValueLength(text.substr(start), isQuoted);
    shown.append(text.substr(0, start)).append(mask(text.substr(start, length)));
    text.remove_prefix(start + length);
  }
  return shown.append(text);
}

// The secret must not be empty, or the search would find it at 0 forever. The minimum length in
// Keep ensures this.
std::string Without(std::string_view text, std::string_view secret, Mask mask) {
  std::string shown;
  for (size_t found = text.find(secret); found != text.npos; found = text.find(secret)) {
    shown.append(text.substr(0, found)).append(mask(secret));
    text.remove_prefix(found + secret.size());
  }
  return shown.append(text);
}

}  // namespace

std::string Masked(std::string_view line) {
  const bool isCut = line.size() > kLongestLine;
  std::string shown(line.substr(0, kLongestLine));
  for (const char* name : {"accessToken", "sessionKey"}) shown = WithoutMember(shown, name, Hidden);
  for (const char* name : {"openId", "from", "contact"}) shown = WithoutMember(shown, name, LastFour);
  for (const auto& [secret, mask] : *secrets) shown = Without(shown, secret, mask);
  // The cut may have split a secret, so drop as much as the longest secret from the end.
  if (isCut) shown.replace(shown.size() - std::min(shown.size(), kLongestSecret), shown.npos, "...");
  return shown;
}

void MaskFromNowOn(const std::string& id) { Keep(id, LastFour); }
void HideFromNowOn(const std::string& key) { Keep(key, Hidden); }

std::string WithoutQuote(const std::exception& jsonFailure) {
  const std::string_view what = jsonFailure.what();
  // A marker that isn't found gives npos, the largest value, so the earlier marker wins, and
  // without either the whole message stays.
  return std::string(what.substr(0, std::min(what.find("; last read"), what.find(", found "))));
}

}  // namespace Cloudmere
