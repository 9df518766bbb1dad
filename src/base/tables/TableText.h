#pragma once

#include <fmt/format.h>

#include <atomic>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "values/Type.h"

namespace Ostra {

// The texts of a file that was read, or a single one that a program made. It goes with the last text that points in.
class TextBlock {
public:
  explicit TextBlock(std::shared_ptr<const std::string> bytes) : bytes(std::move(bytes)) {}
  void hold() const { holders_.fetch_add(1, std::memory_order_relaxed); }
  void drop() const {
    if (holders_.fetch_sub(1, std::memory_order_acq_rel) == 1) delete this;
  }

  const std::shared_ptr<const std::string> bytes;

private:
  mutable std::atomic<uint32_t> holders_ = 1;
};

template <class T>
concept TextLike = std::is_convertible_v<const T&, std::string_view>;

// The text in a column of a row. It reads like a std::string_view and keeps what it points into, so rows and texts can
// be copied, changed and kept for as long as one likes. In a row that nobody filled it is null, which reads as empty.
class TableText {
public:
  TableText() = default;
  template <TextLike T>
    requires(!std::is_same_v<T, TableText>)
  TableText(const T& text) {
    set(text);
  }
  TableText(const TableText& other) : text_(other.text_), block_(other.block_) {
    if (block_) block_->hold();
  }
  TableText(TableText&& other) noexcept
      : text_(std::exchange(other.text_, nullptr)), block_(std::exchange(other.block_, nullptr)) {}
  TableText& operator=(TableText other) noexcept {
    std::swap(text_, other.text_);
    std::swap(block_, other.block_);
    return *this;
  }
  ~TableText() {
    if (block_) block_->drop();
  }

  bool isNull() const { return !text_; }
  size_t size() const { return text_ ? size_t{text_[0]} << 8 | text_[1] : 0; }
  bool empty() const { return size() == 0; }
  std::string_view view() const {
    return text_ ? std::string_view(reinterpret_cast<const char*>(text_ + 2), size()) : std::string_view();
  }
  std::string str() const { return std::string(view()); }
  std::optional<int32_t> number() const;  // none when it isn't a whole number in decimal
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
  // A text of a table that is being read: the table holds the block for all of its texts.
  TableText(const uint8_t* text, const TextBlock* block) : text_(text), block_(block) {}
  void set(std::string_view text);

  const uint8_t* text_ =
      nullptr;  // as it stands in the file: two bytes for its length, highest first, then the letters
  const TextBlock* block_ = nullptr;
};

template <>
struct Ops<TableText> : PlainOps {
  static void read(const Json& from, TableText& to, Reading& reading);
  static Json write(const TableText& from);
  static Value toValue(const TableText& from) { return from.isNull() ? Value() : Value(from.view()); }
  static void fromValue(const Value& from, TableText& to);
};

}  // namespace Ostra

template <>
struct fmt::formatter<Ostra::TableText> : fmt::formatter<std::string_view> {
  auto format(const Ostra::TableText& text, fmt::format_context& context) const {
    return fmt::formatter<std::string_view>::format(text.view(), context);
  }
};
