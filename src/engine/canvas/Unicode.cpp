#include "canvas/Unicode.h"

#include <utf8proc.h>

namespace Ostra {

std::u32string toCodePoints(std::string_view utf8) {
  std::u32string letters;
  letters.reserve(utf8.size());
  const auto* next = reinterpret_cast<const utf8proc_uint8_t*>(utf8.data());
  const auto* const end = next + utf8.size();
  while (next < end) {
    utf8proc_int32_t letter = 0;
    const utf8proc_ssize_t length = utf8proc_iterate(next, end - next, &letter);
    letters.push_back(length > 0 ? static_cast<char32_t>(letter) : U'\uFFFD');
    next += length > 0 ? length : 1;
  }
  return letters;
}

bool isValidUtf8(std::string_view utf8) {
  const auto* next = reinterpret_cast<const utf8proc_uint8_t*>(utf8.data());
  const auto* const end = next + utf8.size();
  while (next < end) {
    if (*next < 0x80) {  // the most common case
      ++next;
      continue;
    }
    utf8proc_int32_t letter = 0;
    const utf8proc_ssize_t length = utf8proc_iterate(next, end - next, &letter);
    if (length <= 0) return false;
    next += length;
  }
  return true;
}

std::string toUtf8(std::u32string_view letters) {
  std::string utf8;
  utf8.reserve(letters.size());
  for (const char32_t letter : letters) {
    utf8proc_uint8_t bytes[4];
    const utf8proc_ssize_t length = utf8proc_encode_char(static_cast<utf8proc_int32_t>(letter), bytes);
    utf8.append(reinterpret_cast<const char*>(bytes), static_cast<size_t>(length));
  }
  return utf8;
}

bool isInvisible(char32_t letter) {
  return letter < U' ' || (letter >= 0x7F && letter < 0xA0) || (letter >= 0x200B && letter <= 0x200F) ||
         (letter >= 0x2028 && letter <= 0x202E) || letter == 0x2060 || (letter >= 0xFE00 && letter <= 0xFE0F) ||
         letter == 0xFEFF;
}

bool isBlank(char32_t letter) {
  constexpr char32_t kEmptyBraillePattern = 0x2800;
  const utf8proc_property_t& known = *utf8proc_get_property(static_cast<utf8proc_int32_t>(letter));
  return isInvisible(letter) || known.ignorable || known.category == UTF8PROC_CATEGORY_ZS ||
         letter == kEmptyBraillePattern;
}

bool isWide(char32_t letter) {
  return (letter >= 0x2E80 && letter <= 0x9FFF) || (letter >= 0xAC00 && letter <= 0xD7A3) ||
         (letter >= 0xF900 && letter <= 0xFAFF) || (letter >= 0xFE30 && letter <= 0xFE4F) ||
         (letter >= 0xFF01 && letter <= 0xFF60) || letter >= 0x1F300;
}

bool mayBreakBetween(char32_t before, char32_t after) {
  static constexpr std::u32string_view kNeverFirst = U"、。，．！？：；）】》〉」』〕｝”’…—％!?,.:;)]}%";
  static constexpr std::u32string_view kNeverLast = U"（【《〈「『〔｛“‘([{";
  if (after == U' ') return false;
  if (before == U' ' || before == U'\t') return true;
  if (!isWide(before) && !isWide(after)) return before == U'-' && after != U'-';
  return kNeverFirst.find(after) == std::u32string_view::npos && kNeverLast.find(before) == std::u32string_view::npos;
}

}  // namespace Ostra
