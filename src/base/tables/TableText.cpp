#include "tables/TableText.h"

#include <charconv>

#include "core/Bytes.h"

namespace Ostra {

void TableText::set(std::string_view text) {
  ByteWriter writer;
  writer.big<uint16_t>(text.size());
  writer.bytes(text);
  const auto bytes = std::make_shared<const std::string>(writer.take());
  text_ = reinterpret_cast<const uint8_t*>(bytes->data());
  block_ = new TextBlock(bytes);
}

std::optional<int32_t> TableText::number() const {
  const std::string_view text = view();
  const char* const end = text.data() + text.size();
  int32_t number = 0;
  const auto parsed = std::from_chars(text.data(), end, number);
  if (parsed.ec != std::errc() || parsed.ptr != end) return std::nullopt;
  return number;
}

void Ops<TableText>::read(const Json& from, TableText& to, Reading& reading) {
  std::string text;
  Ops<std::string>::read(from, text, reading);
  to = text;
}

Json Ops<TableText>::write(const TableText& from) { return from.isNull() ? Json() : Json(from.view()); }

void Ops<TableText>::fromValue(const Value& from, TableText& to) {
  to = from ? TableText(from.as<std::string>()) : TableText();
}

}  // namespace Ostra
