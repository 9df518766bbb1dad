#pragma once

#include <fmt/format.h>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "reflection/Type.h"

namespace Ostra {

template <class T>
concept TextLike = std::is_convertible_v<const T&, std::string_view>;

// A text in a row. It has the size of a pointer and converts to std::string_view. It refers to the table's file or to a
// text that the world keeps, so it is valid as long as the world. In a default-constructed row it is null, which reads
// as empty.
class TableText {
public:
  TableText() = default;
  template <TextLike T>
    requires(!std::is_same_v<T, TableText>)
  TableText(const T& text) : text_(keep(text)) {}

  bool isNull() const { return !text_; }
  size_t size() const { return text_ ? size_t{text_[0]} << 8 | text_[1] : 0; }
  bool empty() const { return size() == 0; }
  std::string_view view() const {
    return text_ ? std::string_view(reinterpret_cast<const char*>(text_ + 2), size()) : std::string_view();
  }
  std::string str() const { return std::string(view()); }
  std::optional<int32_t> number() const;  // none if it isn't a decimal integer
  operator std::string_view() const { return view(); }
  operator std::string() const { return str(); }

  template <TextLike T>
  friend bool operator==(const TableText& a, const T& b) {
    return a.view() == std::string_view(b);
  }
  template <TextLike T>
  friend std::string operator+(const TableText& a, const T& b) {
    return a.str().append(std::string_view(b));
  }
  template <TextLike T>
    requires(!std::is_same_v<T, TableText>)
  friend std::string operator+(const T& a, const TableText& b) {
    return std::string(std::string_view(a)).append(b.view());
  }

private:
  friend class TableRows;
  explicit TableText(const uint8_t* text) : text_(text) {}
  static const uint8_t* keep(std::string_view text);

  const uint8_t* text_ = nullptr;  // points to two length bytes (big-endian), followed by the text
};

template <>
struct TypeConverter<TableText> : ConverterWithoutHandles {
  static void read(const Json& from, TableText& to, ReadContext& reading);
  static Json write(const TableText& from) { return from.isNull() ? Json() : Json(from.view()); }
  static Value toValue(const TableText& from) { return from.isNull() ? Value() : Value(from.view()); }
  static void fromValue(const Value& from, TableText& to) {
    to = from ? TableText(from.as<std::string>()) : TableText();
  }
};

}  // namespace Ostra

template <>
struct fmt::formatter<Ostra::TableText> : fmt::formatter<std::string_view> {
  auto format(const Ostra::TableText& text, fmt::format_context& context) const {
    return fmt::formatter<std::string_view>::format(text.view(), context);
  }
};
