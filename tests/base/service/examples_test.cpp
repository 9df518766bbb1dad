// The examples of tools/service/README.md.
#include "ReadmeExamples.h"
#include "service/PredefinedRequestAnswers.h"

namespace Ostra {

TEST(ServiceReadme, ReadmeExamplesAreValid) {
  int32_t code = 0, rows = 0;
  for (const ReadmeExample& example : examplesOf("tools/service/README.md")) {
    if (example.language == "cpp" && ++code)
      expectShown(example, {"tools/service/requests/Market.cpp", "tests/base/service/city_test.cpp",
                               "tests/game/city/bubbles_test.cpp"});
    if (example.language == "json" && ++rows)
      PredefinedRequestAnswers().add(parseJson("[" + example.text + "]", "README.md"));
  }
  EXPECT_EQ(code, 4);
  EXPECT_EQ(rows, 2);
}

}  // namespace Ostra
