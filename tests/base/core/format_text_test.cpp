#include "core/FormatText.h"

#include <gtest/gtest.h>

namespace Ostra {
namespace {

TEST(FormatTextTest, PatternsAreFilledWithArguments) {
  const struct {
    const char* pattern;
    ValueList arguments;
    const char* text;
  } kCases[] = {
      {"{0}级城主{1}", {5, "阿青"}, "5级城主阿青"},
      {"{1}{0}{1}", {1, 2, 3}, "212"},
      {"{{{0}}}", {7}, "{7}"},
      {"{0:D2}:{1:D2}", {5, -5}, "05:-05"},
      {"{0:0.#} {1:0.#} {2:0.##}", {2.0f, 0.25f, 0.125}, "2 0.3 0.13"},
      {"{0:00.0}", {5.25}, "05.3"},
      {"{0:#.#}|{1:#.#}|{2:#.#}|{3:#.#}", {0, 0.5, 12.04, 0.04}, "|.5|12|"},
      {"{0:P0} {1:P1}", {0.15f, 0.1234}, "15% 12.3%"},
      {"{0:F1}", {3}, "3.0"},
      {"{0}", {0.1f}, "0.1"},
      {"{0} {1} {2}", {1.1f * 3, 0.1 + 0.2, 16'777'216.0f}, "3.3 0.3 16777220"},
      {"[{0:#.#}] [{1:#.#}] [{2:#.##}] {3:#.#}", {0, 0.5, -0.25, 12.34}, "[] [.5] [-.25] 12.3"},
      {"{0:F0} {0:P0} {0:0.#}", {-0.001}, "0 0% 0"},
  };
  for (const auto& each : kCases) EXPECT_EQ(formatText(each.pattern, each.arguments), each.text) << each.pattern;
  for (const char* broken : {"{1}", "{", "a}", "{x}", "{}", "{0:Q}", "{0:D", "{-1}"})
    EXPECT_THROW(formatText(broken, {1}), Error) << broken;
}

}  // namespace
}  // namespace Ostra
