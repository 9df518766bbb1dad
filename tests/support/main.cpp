#include <gtest/gtest.h>

#include <cstdlib>

int main(int argc, char** argv) {
  setenv("SDL_AUDIODRIVER", "dummy", 0);  // tests play to nobody
  testing::InitGoogleTest(&argc, argv);
  return RUN_ALL_TESTS();
}
