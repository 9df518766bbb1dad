#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <string_view>

#include "core/Bytes.h"

namespace Ostra {

// Reads values in big-endian order. A text is its length in two bytes, followed by its bytes. Configuration tables and
// StructConvert use this format. The bytes of a text are UTF-8. For another encoding, pass a function `decode` that
// converts them to UTF-8.
class ByteBuffer_Reader {
public:
  using Decode = std::function<std::string(std::string_view bytes)>;
  explicit ByteBuffer_Reader(std::string_view bytes, Decode decode = {}) : reader_(bytes), decode_(std::move(decode)) {}

  int32_t contentIndex() const { return static_cast<int32_t>(reader_.position()); }
  size_t left() const { return reader_.left(); }

  template <PlainNumber T>
  T Read() {
    return reader_.big<T>();
  }
  bool ReadBoolean() { return Read<bool>(); }
  uint8_t ReadByte() { return Read<uint8_t>(); }
  int8_t ReadSByte() { return Read<int8_t>(); }
  char16_t ReadChar() { return Read<char16_t>(); }
  int16_t ReadInt16() { return Read<int16_t>(); }
  uint16_t ReadUInt16() { return Read<uint16_t>(); }
  int32_t ReadInt32() { return Read<int32_t>(); }
  uint32_t ReadUInt32() { return Read<uint32_t>(); }
  int64_t ReadInt64() { return Read<int64_t>(); }
  uint64_t ReadUInt64() { return Read<uint64_t>(); }
  float ReadSingle() { return Read<float>(); }
  double ReadDouble() { return Read<double>(); }
  std::string ReadString() {
    const std::string_view bytes = reader_.bytes(ReadUInt16());
    return decode_ ? decode_(bytes) : std::string(bytes);
  }
  std::string ReadBytes(int32_t count) { return std::string(reader_.bytes(count)); }

private:
  ByteReader reader_;
  Decode decode_;
};

class ByteBuffer_Writer {
public:
  using Encode = std::function<std::string(std::string_view text)>;
  ByteBuffer_Writer() : ByteBuffer_Writer(std::make_shared<ByteWriter>()) {}
  // Appends to an existing buffer, which other writers may share.
  explicit ByteBuffer_Writer(std::shared_ptr<ByteWriter> stream, Encode encode = {})
      : stream_(std::move(stream)), encode_(std::move(encode)) {
    if (!stream_) throw Error("MemoryStream == null");
  }

  template <PlainNumber T>
  void Write(T value) {
    stream().big<T>(value);
  }
  void Write(std::string_view text) {  // throws if the text is longer than 65,535 bytes
    const std::string encoded = encode_ ? encode_(text) : std::string(text);
    stream().big<uint16_t>(encoded.size());
    stream().bytes(encoded);
  }
  void Write(const char* text) { Write(std::string_view(text ? text : "")); }
  void Write(std::span<const uint8_t> bytes) {  // writes only the bytes, without their length
    stream().bytes({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  }

  std::string ToBytes() { return stream().written(); }
  std::string ToBytesAndClose() {
    std::string bytes = ToBytes();
    Close();
    return bytes;
  }
  void Close() { stream_ = nullptr; }  // ends writing to this buffer; later calls throw

private:
  ByteWriter& stream() {
    if (!stream_) throw Error("Writing to a closed buffer");
    return *stream_;
  }

  std::shared_ptr<ByteWriter> stream_;
  Encode encode_;
};

// A byte queue between two threads. One thread adds bytes, the other one peeks at the first bytes and removes them.
class ByteStream {
public:
  int32_t Length() const {
    const std::scoped_lock lock(mutex_);
    return static_cast<int32_t>(bytes_.size());
  }
  void AddBytes(std::string_view bytes) {
    const std::scoped_lock lock(mutex_);
    bytes_.append(bytes);
  }
  std::string GetBytes(int32_t length) const {
    const std::scoped_lock lock(mutex_);
    return bytes_.substr(0, checkedLength(length));
  }
  void RemoveRange(int32_t length) {
    const std::scoped_lock lock(mutex_);
    bytes_.erase(0, checkedLength(length));
  }

private:
  size_t checkedLength(int32_t length) const {
    if (length < 0 || static_cast<size_t>(length) > bytes_.size()) throw Error("读取长度超出");
    return static_cast<size_t>(length);
  }

  mutable std::mutex mutex_;
  std::string bytes_;
};

}  // namespace Ostra
