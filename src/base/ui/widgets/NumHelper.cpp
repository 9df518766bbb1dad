#include "ui/widgets/NumHelper.h"

#include <charconv>

#include "core/FormatText.h"

namespace Ostra::NumHelper {

namespace {

template <class T>
std::optional<T> parse(std::string_view text) {
  if (text.starts_with('+')) text.remove_prefix(1);
  T number{};
  const auto parsed = std::from_chars(text.data(), text.data() + text.size(), number);
  return parsed.ec == std::errc() && parsed.ptr == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

}  // namespace

std::string ToNumberString(float num) {
  const bool isMillions = num >= 10'000'000;
  if (isMillions) num *= 0.000001f;
  // A float has only seven significant digits.
  const double digits = *parse<double>(fmt::format("{:.6e}", num));
  return formatText(isMillions ? "{0:0.#}M" : "{0:0.#}", {digits});
}

std::optional<int32_t> ToNumberInt(const std::string& numStr) {
  const size_t millions = numStr.find('M');
  if (millions == std::string::npos) return parse<int32_t>(numStr);
  const auto number = parse<float>(std::string_view(numStr).substr(0, millions));
  return number ? std::optional(toInt(*number * 1'000'000)) : std::nullopt;
}

std::string ToRome(int32_t num) {
  static constexpr const char* kNumerals[] = {"Ⅰ", "Ⅱ", "Ⅲ", "Ⅳ", "Ⅴ", "Ⅵ", "Ⅶ", "Ⅷ", "Ⅸ", "Ⅹ"};
  return num >= 1 && num <= 10 ? kNumerals[num - 1] : "";
}

}  // namespace Ostra::NumHelper
