#include "service/RaidSimulatorProcess.h"

#include <unistd.h>

#include "WorldTest.h"
#include "world/Files.h"

namespace Ostra {
namespace {

using RaidSimulatorTest = WorldTest;

// Otherwise a connection that the service has closed would stay open until the end of the simulation.
TEST_F(RaidSimulatorTest, ProgramGetsNoOpenFilesOfTheService) {
  const std::filesystem::path program = dataFolder() / "fight";
  const int open = dup(STDOUT_FILENO);
  const std::string script = "#!/bin/sh\nif [ -e /proc/$$/fd/{} ]; then echo '[1]'; else echo '[0]'; fi > $4\n";
  replaceFile(program, fmt::format(fmt::runtime(script), open));
  std::filesystem::permissions(program, std::filesystem::perms::owner_all);
  EXPECT_EQ(writeJson(RaidSimulatorProcess(program, "").play({})), "[0]");
  close(open);
}

}  // namespace
}  // namespace Ostra
