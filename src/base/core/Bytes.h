#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <limits>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "values/Error.h"

namespace Ostra {

template <class T>
concept PlainNumber = std::is_arithmetic_v<T> || std::is_enum_v<T>;

// Converts the bytes of a number between the byte order `order` and the byte order of the processor.
template <std::endian order, PlainNumber T>
std::array<char, sizeof(T)> toByteOrder(std::array<char, sizeof(T)> bytes) {
  if constexpr (order != std::endian::native) std::reverse(bytes.begin(), bytes.end());
  return bytes;
}

// Reads numbers and byte ranges sequentially from untrusted data. Byte ranges aren't copied. Reading beyond the end
// throws and doesn't move the position, so lengths from the data needn't be checked.
//
//   ByteReader reader(message);
//   const auto length = reader.big<uint16_t>();
//   const std::string_view name = reader.bytes(length);
class ByteReader {
public:
  explicit ByteReader(std::string_view bytes) : bytes_(bytes) {}
  explicit ByteReader(std::span<const std::byte> bytes)
      : bytes_(reinterpret_cast<const char*>(bytes.data()), bytes.size()) {}
  explicit ByteReader(std::span<const uint8_t> bytes) : ByteReader(std::as_bytes(bytes)) {}

  template <PlainNumber T>
  T big() {
    return number<std::endian::big, T>();
  }
  template <PlainNumber T>
  T little() {
    return number<std::endian::little, T>();
  }

  // Returns the next `count` bytes. Throws if `count` is negative or if fewer bytes are left.
  std::string_view bytes(std::integral auto count) {
    if (std::cmp_less(count, 0) || std::cmp_greater(count, left())) [[unlikely]]
      throw Error("The data ends too early: {} bytes needed at position {}, {} left", count, position_, left());
    const std::string_view found = bytes_.substr(position_, static_cast<size_t>(count));
    position_ += found.size();
    return found;
  }

  size_t position() const { return position_; }
  size_t left() const { return bytes_.size() - position_; }

private:
  template <std::endian order, PlainNumber T>
  T number() {
    std::array<char, sizeof(T)> raw;
    std::memcpy(raw.data(), bytes(sizeof(T)).data(), sizeof(T));
    if constexpr (std::is_same_v<T, bool>)
      return raw[0] != 0;
    else
      return std::bit_cast<T>(toByteOrder<order, T>(raw));
  }

  std::string_view bytes_;
  size_t position_ = 0;
};

// Appends numbers and byte ranges. The type in angle brackets determines the number of bytes:
//
//   ByteWriter writer;
//   writer.big<uint16_t>(name.size());  // throws when the number doesn't fit
//   writer.bytes(name);
class ByteWriter {
public:
  template <PlainNumber T, PlainNumber From>
  void big(From value) {
    bytes(raw<std::endian::big, T>(value));
  }
  template <PlainNumber T, PlainNumber From>
  void little(From value) {
    bytes(raw<std::endian::little, T>(value));
  }
  void bytes(std::string_view run) { written_.append(run); }

  // Overwrites a number that was written before. Example: a length that is only known after the data has been written.
  template <PlainNumber T, PlainNumber From>
  void bigAt(size_t position, From value) {
    overwrite(position, raw<std::endian::big, T>(value));
  }
  template <PlainNumber T, PlainNumber From>
  void littleAt(size_t position, From value) {
    overwrite(position, raw<std::endian::little, T>(value));
  }

  const std::string& written() const { return written_; }
  std::string take() { return std::exchange(written_, {}); }

private:
  template <std::endian order, PlainNumber T, PlainNumber From>
  static std::array<char, sizeof(T)> raw(From value) {
    constexpr bool kMayNotFit = std::integral<T> && std::integral<From> && !std::is_same_v<T, From> &&
                                !std::is_same_v<T, bool> && !std::is_same_v<From, bool>;
    if constexpr (kMayNotFit)
      if (std::cmp_less(value, std::numeric_limits<T>::min()) || std::cmp_greater(value, std::numeric_limits<T>::max()))
        throw Error("{} doesn't fit into {} bytes", value, sizeof(T));
    return toByteOrder<order, T>(std::bit_cast<std::array<char, sizeof(T)>>(static_cast<T>(value)));
  }
  template <size_t size>
  void bytes(const std::array<char, size>& run) {
    written_.append(run.data(), size);
  }
  template <size_t size>
  void overwrite(size_t position, const std::array<char, size>& run) {
    if (position > written_.size() || size > written_.size() - position)
      throw Error("Can't overwrite {} bytes at offset {}: only {} bytes were written", size, position, written_.size());
    std::copy(run.begin(), run.end(), written_.begin() + static_cast<std::ptrdiff_t>(position));
  }

  std::string written_;
};

}  // namespace Ostra
