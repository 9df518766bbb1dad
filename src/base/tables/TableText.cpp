#include "tables/TableText.h"

#include <charconv>
#include <mutex>
#include <unordered_set>

#include "core/Bytes.h"
#include "world/Global.h"

namespace Ostra {

namespace {

// Texts that were assigned to rows at run time. Each is stored once.
struct InternedTexts {
  std::mutex mutex;
  std::unordered_set<std::string> texts;
};

}  // namespace

const uint8_t* TableText::keep(std::string_view text) {
  ByteWriter writer;
  writer.big<uint16_t>(text.size());
  writer.bytes(text);
  auto& kept = service<InternedTexts>();
  const std::scoped_lock lock(kept.mutex);
  return reinterpret_cast<const uint8_t*>(kept.texts.insert(writer.take()).first->data());
}

std::optional<int32_t> TableText::number() const {
  const std::string_view text = view();
  const char* const end = text.data() + text.size();
  int32_t number = 0;
  const auto parsed = std::from_chars(text.data(), end, number);
  if (parsed.ec != std::errc() || parsed.ptr != end) return std::nullopt;
  return number;
}

void TypeConverter<TableText>::read(const Json& from, TableText& to, ReadContext& reading) {
  std::string text;
  TypeConverter<std::string>::read(from, text, reading);
  to = text;
}

}  // namespace Ostra
