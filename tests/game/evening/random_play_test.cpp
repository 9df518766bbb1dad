#include "RandomPlay.h"

namespace Ostra {
namespace {

TEST_F(RandomPlay, PatientPlayerIsNeverTrappedOrRefused) {
  play({.city = "rich"});
  for (const auto& [what, times] : done()) EXPECT_GE(times, minutes() / 180) << what;
}

class ImpatientPlay : public RandomPlay, public testing::WithParamInterface<const char*> {};

TEST_P(ImpatientPlay, ImpatientPlayerIsNeverTrappedOrRefused) {
  play({.city = GetParam(), .isPatient = false, .minutes = 10});
}

INSTANTIATE_TEST_SUITE_P(
    Cities, ImpatientPlay, testing::Values("new", "poor", "rich", "full"), [](const auto& city) { return city.param; });

}  // namespace
}  // namespace Ostra
