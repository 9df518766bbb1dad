#include <gtest/gtest.h>

#include <cstdlib>

// Libraries stay loaded until the end, else what the video driver keeps for good looks like a leak: the sanitizer can't
// follow the pointers of an unloaded one.
extern "C" int dlclose(void*) { return 0; }

int main(int argc, char** argv) {
  setenv("SDL_AUDIODRIVER", "dummy", 0);  // tests play to nobody
  testing::InitGoogleTest(&argc, argv);
  return RUN_ALL_TESTS();
}
