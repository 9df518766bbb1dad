#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

namespace {

// What tests write needn't survive a power cut: without a disk many of them take half as long.
void writeToMemory() {
  constexpr const char* kMemory = "/dev/shm";
  constexpr uintmax_t kEnough = 1 << 30;
  std::error_code isMissing;
  const std::filesystem::space_info space = std::filesystem::space(kMemory, isMissing);
  if (!isMissing && space.available >= kEnough) setenv("TMPDIR", kMemory, 0);
}

}  // namespace

int main(int argc, char** argv) {
  setenv("SDL_AUDIODRIVER", "dummy", 0);  // tests play to nobody
  writeToMemory();
  testing::InitGoogleTest(&argc, argv);
  return RUN_ALL_TESTS();
}
