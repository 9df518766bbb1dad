#include "ClientTest.h"

namespace Ostra {
namespace {

using Login = ClientTest;

TEST_F(Login, TheClientStartsTwiceWithTheSamePlayer) {
  for (int run = 0; run < 2; ++run) {
    start();
    waitFor("Showroom");
  }
}

}  // namespace
}  // namespace Ostra
