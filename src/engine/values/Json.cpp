#include "values/Json.h"

#include <algorithm>
#include <boost/json/parse.hpp>
#include <boost/json/stream_parser.hpp>
#include <charconv>
#include <utility>
#include <vector>

#include "values/Error.h"
#include "values/Value.h"

namespace Ostra {

namespace {

constexpr size_t kDeepest = 128;

struct JsonWriter {
  JsonStyle style;
  std::string out;
  int depth = 0;

  void write(const Json& value) {
    switch (value.kind()) {
      case boost::json::kind::null: out += "null"; break;
      case boost::json::kind::bool_: out += value.get_bool() ? "true" : "false"; break;
      case boost::json::kind::int64: fmt::format_to(std::back_inserter(out), "{}", value.get_int64()); break;
      case boost::json::kind::uint64: fmt::format_to(std::back_inserter(out), "{}", value.get_uint64()); break;
      case boost::json::kind::double_: writeNumber(value.get_double()); break;
      case boost::json::kind::string: writeText(value.get_string()); break;
      case boost::json::kind::array: write(value.get_array()); break;
      case boost::json::kind::object: write(value.get_object()); break;
    }
  }

  void write(const JsonArray& array) {
    writeRow('[', ']', array, [this](const Json& entry) { write(entry); });
  }

  void write(const JsonObject& object) {
    writeRow('{', '}', object, [this](const auto& entry) {
      writeText(entry.key());
      out += style.indent ? ": " : ":";
      write(entry.value());
    });
  }

  template <class Row, class WriteOne>
  void writeRow(char open, char close, const Row& row, const WriteOne& writeOne) {
    out += open;
    ++depth;
    bool first = true;
    for (const auto& entry : row) {
      if (!first) out += ',';
      first = false;
      breakLine();
      writeOne(entry);
    }
    --depth;
    if (!first) breakLine();
    out += close;
  }

  void breakLine() {
    if (style.indent) out += '\n' + std::string(2 * static_cast<size_t>(depth), ' ');
  }

  void writeNumber(double value) {
    if (!std::isfinite(value)) {
      out += "null";  // JSON can't express infinity or NaN
      return;
    }
    const std::string text = numberText(value);
    out += text;
    if (text.find('.') == std::string::npos) out += ".0";
  }

  void writeText(std::string_view text) {
    out += '"';
    while (!text.empty()) {
      const auto special =
          std::ranges::find_if(text, [this](char c) { return isSpecial(static_cast<unsigned char>(c)); });
      const size_t plain = static_cast<size_t>(special - text.begin());
      out += text.substr(0, plain);
      text.remove_prefix(plain);
      if (!text.empty()) text.remove_prefix(writeSpecial(text));
    }
    out += '"';
  }

  bool isSpecial(unsigned char c) const { return c < 0x20 || c == '"' || c == '\\' || (style.ascii && c >= 0x7F); }

  size_t writeSpecial(std::string_view text) {  // returns the length of the character in bytes
    const unsigned char c = static_cast<unsigned char>(text[0]);
    if (c >= 0x80) return writeEscaped(text);
    writeAscii(c);
    return 1;
  }

  void writeAscii(unsigned char c) {
    // Each pair is a character and the letter that stands for it after a backslash.
    static constexpr std::string_view kShort = "\"\"\\\\\bb\ff\nn\rr\tt";
    for (size_t i = 0; i < kShort.size(); i += 2) {
      if (c != static_cast<unsigned char>(kShort[i])) continue;
      out += '\\';
      out += kShort[i + 1];
      return;
    }
    if (c < 0x20 || (c == 0x7F && style.ascii))
      fmt::format_to(std::back_inserter(out), "\\u{:04x}", c);
    else
      out += static_cast<char>(c);
  }

  // Writes a character beyond ASCII as one or two \u escapes. Returns its length in bytes.
  size_t writeEscaped(std::string_view text) {
    const unsigned char lead = static_cast<unsigned char>(text[0]);
    const size_t length = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : lead >= 0xC0 ? 2 : 1;
    if (length == 1 || text.size() < length) {
      out += "\\ufffd";
      return 1;
    }
    uint32_t code = lead & (0x7Fu >> length);
    for (size_t i = 1; i < length; ++i) code = code << 6 | (static_cast<unsigned char>(text[i]) & 0x3Fu);
    if (code >= 0x10000) {
      code -= 0x10000;
      fmt::format_to(std::back_inserter(out), "\\u{:04x}\\u{:04x}", 0xD800 + (code >> 10), 0xDC00 + (code & 0x3FF));
    } else {
      fmt::format_to(std::back_inserter(out), "\\u{:04x}", code);
    }
    return length;
  }
};

// Memory for one document, allocated in a few blocks during parsing. After seal(), changes and copies use ordinary
// memory, because they may happen on several threads.
class DocumentMemory : public boost::json::memory_resource {
public:
  DocumentMemory(size_t expected, DocumentMemory*& made) : next_(std::max<size_t>(expected, 4096)) { made = this; }
  ~DocumentMemory() override {
    for (const Block& block : blocks_) ::operator delete(block.begin);
  }
  void seal() { sealed_ = true; }

private:
  struct Block {
    char* begin;
    char* end;
  };

  void* do_allocate(size_t size, size_t alignment) override {
    if (sealed_) return ::operator new(size);
    size_t skipped = -reinterpret_cast<uintptr_t>(at_) & (alignment - 1);
    if (blocks_.empty() || size + skipped > static_cast<size_t>(blocks_.back().end - at_)) {
      const size_t length = std::max(size, std::exchange(next_, next_ * 2));
      at_ = static_cast<char*>(::operator new(length));
      blocks_.push_back({at_, at_ + length});
      skipped = 0;
    }
    char* const found = at_ + skipped;
    at_ = found + size;
    return found;
  }
  void do_deallocate(void* memory, size_t, size_t) override {
    const auto holds = [memory](const Block& block) { return memory >= block.begin && memory < block.end; };
    if (std::none_of(blocks_.begin(), blocks_.end(), holds)) ::operator delete(memory);
  }
  bool do_is_equal(const memory_resource& other) const noexcept override { return this == &other; }

  std::vector<Block> blocks_;
  char* at_ = nullptr;
  size_t next_;
  bool sealed_ = false;
};

Json parse(std::string_view text, std::string_view what, boost::json::storage_ptr memory) {
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  boost::json::parse_options options;
  options.max_depth = kDeepest;
  boost::json::stream_parser parser({}, options);
  parser.reset(std::move(memory));
  boost::json::error_code error;
  const size_t read = parser.write_some(text.data(), text.size(), error);
  if (!error && read < text.size() && text.find_first_not_of(" \t\r\n", read) != std::string_view::npos)
    error = boost::json::error::extra_data;
  if (!error) parser.finish(error);
  if (error) {
    const std::string_view before = text.substr(0, read);
    const auto line = std::count(before.begin(), before.end(), '\n') + 1;
    const size_t column = before.size() - (before.rfind('\n') + 1) + 1;
    throw Error("Reading {}: line {}, column {}: {}", what, line, column, error.message());
  }
  return parser.release();
}

}  // namespace

Json parseJson(std::string_view text, std::string_view what) { return parse(text, what, {}); }

Json parseLargeJson(std::string_view text, std::string_view what) {
  // Set by the constructor of DocumentMemory, because the library doesn't return the object that it creates.
  DocumentMemory* memory = nullptr;
  Json document = parse(text, what, boost::json::make_shared_resource<DocumentMemory>(2 * text.size(), memory));
  memory->seal();
  return document;
}

std::string writeJson(const Json& value, JsonStyle style) {
  JsonWriter writer{style, {}};
  writer.write(value);
  return std::move(writer.out);
}

const Json* member(const Json& value, std::string_view name) {
  const JsonObject* object = value.if_object();
  return object ? object->if_contains(name) : nullptr;
}

std::string jsonText(const Json& value) {
  if (const auto* text = value.if_string()) return std::string(*text);
  if (value.is_null()) return {};
  if (value.is_double()) return numberText(value.get_double());
  return writeJson(value);
}

int64_t jsonInteger(const Json& value, int64_t least, int64_t most) {
  const std::string text = jsonText(value);
  int64_t number = 0;
  const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
  if (read.ec != std::errc() || read.ptr != text.data() + text.size() || number < least || number > most)
    throw Error("{} isn't a whole number from {} to {}", text.empty() ? "null" : text, least, most);
  return number;
}

}  // namespace Ostra
