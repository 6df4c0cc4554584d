#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/value_type.h"

class JsonExtension {
 public:
  template <class T>
  static std::string Serialize(const T& value) {
    return engine::ToJsonText(value);
  }

  // Unknown members are skipped. Throws if the text isn't valid JSON for T.
  template <class T>
  static T Deserialize(std::string_view text) {
    T value{};
    std::string problem;
    if (!engine::FromJsonText(value, text, {.skipUnknown = true, .problem = &problem})) {
      throw std::runtime_error(problem);
    }
    return value;
  }
};

class ListExtension {
 public:
  template <class T>
  static T Last(const std::vector<T>& list) {
    return list.empty() ? T{} : list.back();
  }
};

class StringExtension {
 public:
  // Returns the text unchanged, because the log has no colours.
  static std::string Color(std::string text, std::string_view color) { return text; }
};
