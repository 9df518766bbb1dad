#include "core/FormatText.h"

#include <charconv>
#include <cmath>
#include <ranges>

#include "reflection/Type.h"

namespace Ostra {

namespace {

// Returns the number with `atLeast` to `atMost` decimals. Halves are rounded away from zero.
std::string roundToText(double number, int atLeast, int atMost) {
  const double scale = std::pow(10.0, atMost);
  // Adding 0.0 avoids "-0".
  std::string text = fmt::format("{:.{}f}", std::round(number * scale) / scale + 0.0, atMost);
  if (atMost == 0) return text;
  const size_t shortest = text.size() - static_cast<size_t>(atMost - atLeast);
  while (text.size() > shortest && text.back() == '0') text.pop_back();
  if (text.back() == '.') text.pop_back();
  return text;
}

std::string padWithZeros(std::string text, size_t atLeast) {
  const size_t sign = text.starts_with('-');
  const size_t digits = std::min(text.find('.'), text.size()) - sign;
  if (digits < atLeast) text.insert(sign, atLeast - digits, '0');
  return text;
}

int numberOfDigits(std::string_view format) {
  int digits = 0;
  const char* const end = format.data() + format.size();
  if (std::from_chars(format.data(), end, digits).ptr != end || digits < 0 || digits > 99)
    throw Error("A format needs the number of digits, not '{}'", format);
  return digits;
}

// Removes digits that come from binary rounding. The float 0.15 is stored as 0.15000000596, and 1.1 * 3 gives
// 3.3000000000000003.
double withoutRoundingErrors(const Value& value, double held) {
  if (!std::isfinite(held)) return held;
  return std::stod(value.is<float>() ? fmt::format("{:.7g}", held) : fmt::format("{:.15g}", held));
}

std::string formatted(const Value& value, std::string_view format) {
  const auto held = valueNumber(value);
  if (!held) return value.text();
  const double number = withoutRoundingErrors(value, *held);
  if (format.empty()) return value.is<float>() || value.is<double>() ? numberText(number) : value.text();
  const std::string_view rest = format.substr(1);
  switch (format[0]) {
    case 'D': return padWithZeros(value.text(), static_cast<size_t>(rest.empty() ? 1 : numberOfDigits(rest)));
    case 'F': {
      const int decimals = rest.empty() ? 2 : numberOfDigits(rest);
      return roundToText(number, decimals, decimals);
    }
    case 'P': {
      const int decimals = rest.empty() ? 2 : numberOfDigits(rest);
      return roundToText(number * 100, decimals, decimals) + "%";
    }
    default: break;
  }
  if (format.find_first_not_of("0#.") != std::string_view::npos) throw Error("'{}' isn't a number format", format);
  const size_t point = std::min(format.find('.'), format.size());
  const std::string_view decimals = format.substr(std::min(point + 1, format.size()));
  std::string text =
      roundToText(number, static_cast<int>(std::ranges::count(decimals, '0')), static_cast<int>(decimals.size()));
  const auto digits = static_cast<size_t>(std::ranges::count(format.substr(0, point), '0'));
  // Without a 0 before the point, the format shows .5 instead of 0.5.
  if (const size_t sign = text.starts_with('-'); digits == 0 && text[sign] == '0') text.erase(sign, 1);
  return padWithZeros(std::move(text), digits);
}

}  // namespace

std::string formatText(std::string_view pattern, const ValueList& arguments) {
  std::string text;
  for (size_t at = 0; at < pattern.size(); ++at) {
    const char letter = pattern[at];
    if (letter != '{' && letter != '}') {
      text += letter;
      continue;
    }
    if (at + 1 < pattern.size() && pattern[at + 1] == letter) {
      text += letter;
      ++at;
      continue;
    }
    const size_t end = pattern.find('}', at);
    if (letter == '}' || end == std::string_view::npos) throw Error("The pattern '{}' has a single brace", pattern);
    const std::string_view placeholder = pattern.substr(at + 1, end - at - 1);
    const std::string_view index = placeholder.substr(0, placeholder.find(':'));
    size_t number = 0;
    const auto parsed = std::from_chars(index.data(), index.data() + index.size(), number);
    if (parsed.ec != std::errc() || parsed.ptr != index.data() + index.size())
      throw Error("The pattern '{}' has a placeholder '{{{}}}' without a number", pattern, placeholder);
    if (number >= arguments.size())
      throw Error(
          "The pattern '{}' uses argument {}, but there are only {} arguments", pattern, number, arguments.size());
    text += formatted(arguments[number], placeholder.substr(std::min(index.size() + 1, placeholder.size())));
    at = end;
  }
  return text;
}

std::vector<std::string> splitText(std::string_view text, char separator) {
  std::vector<std::string> pieces;
  for (const auto piece : std::views::split(text, separator)) pieces.emplace_back(piece.begin(), piece.end());
  return pieces;
}

}  // namespace Ostra
