#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// For headers that declare `static void Describe(Type<T>&)` or name the values of an enumeration. The .cpp
// that defines Describe includes describe.h.
namespace engine {

class Component;
struct TypeInfo;
template <class T>
class Type;

// Defined by DESCRIBED(T) in T's .cpp.
template <class T>
const TypeInfo& TypeOf();

namespace detail {
template <class T>
T* OwnerOf(void (*describe)(Type<T>&));
}  // namespace detail

template <class T>
concept HasDescription = requires { detail::OwnerOf(&T::Describe); };
// T itself, or the base class from which it inherits Describe.
template <class T>
using DescribedAs = std::remove_pointer_t<decltype(detail::OwnerOf(&T::Describe))>;

struct EnumInfo {
  struct Entry {
    std::string_view name;
    int64_t value;
  };

  EnumInfo(std::string_view enumName, std::string_view nameList, std::vector<int64_t> values);
  std::string NameOf(int64_t value) const;                      // the number, if it has no name
  std::optional<int64_t> ValueOf(std::string_view text) const;  // a name or a decimal number

  std::string_view name;
  std::vector<Entry> entries;
};

template <class E>
concept DescribedEnum = std::is_enum_v<E> && requires(E value) { DescribeEnum(value); };

template <DescribedEnum E>
std::string EnumName(E value) {
  return DescribeEnum(value).NameOf(static_cast<int64_t>(value));
}

template <DescribedEnum E>
std::optional<E> ParseEnum(std::string_view text) {
  const std::optional<int64_t> value = DescribeEnum(E{}).ValueOf(text);
  return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}

template <DescribedEnum E>
std::vector<E> EnumValues() {
  std::vector<E> values;
  for (const EnumInfo::Entry& entry : DescribeEnum(E{}).entries)
    values.push_back(static_cast<E>(entry.value));
  return values;
}

namespace detail {
template <class E>
std::vector<int64_t> NumbersOf(std::initializer_list<E> values) {
  std::vector<int64_t> numbers;
  for (E value : values) numbers.push_back(static_cast<int64_t>(value));
  return numbers;
}
}  // namespace detail

}  // namespace engine

// Write this below the enumeration, in its namespace, or below the class that contains it:
// DESCRIBED_ENUM(Mood, 开心, 生气)
#define DESCRIBED_ENUM(E, ...)                                                                               \
  [[maybe_unused]] inline const ::engine::EnumInfo& DescribeEnum(E) {                                        \
    using enum E;                                                                                            \
    static const ::engine::EnumInfo described(#E, #__VA_ARGS__, ::engine::detail::NumbersOf({__VA_ARGS__})); \
    return described;                                                                                        \
  }
