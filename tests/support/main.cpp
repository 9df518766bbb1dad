#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

namespace {

// Test files needn't survive a power failure. In memory, many tests take half as long.
void writeToMemory() {
  constexpr const char* kMemory = "/dev/shm";
  constexpr uintmax_t kEnough = 1 << 30;
  std::error_code isMissing;
  const std::filesystem::space_info space = std::filesystem::space(kMemory, isMissing);
  if (!isMissing && space.available >= kEnough) setenv("TMPDIR", kMemory, 0);
}

}  // namespace

int main(int argc, char** argv) {
  setenv("SDL_AUDIODRIVER", "dummy", 0);  // tests play no sound
  writeToMemory();
  testing::InitGoogleTest(&argc, argv);
  return RUN_ALL_TESTS();
}
