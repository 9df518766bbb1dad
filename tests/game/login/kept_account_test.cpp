#include "login/KeptAccount.h"

#include <climits>

#include "DiskFaults.h"
#include "WorldTest.h"

namespace Ostra {
namespace {

class KeptAccountTest : public WorldTest {
protected:
  const std::string folder = dataFolder().string();
  const KeptAccount ann{"ann", "open sesame"}, bob{"bob", "shut sesame"};
};

TEST_F(KeptAccountTest, InterruptedChangeKeepsTheOldOrTheNewAccount) {
  EXPECT_EQ(KeptAccount::find(), std::nullopt);
  ann.keep();
  EXPECT_FALSE(crashesAt(
      1, [this] { ann.keep(); }, folder))
      << "nothing changed";
  int change = 1;
  for (; crashesAt(
           change, [this] { bob.keep(); }, folder);
       ++change)
    EXPECT_EQ(KeptAccount::find(), ann) << change;
  EXPECT_GT(change, 1);
  EXPECT_EQ(KeptAccount::find(), bob);
  EXPECT_TRUE(withFullDisk(
      1, [this] { EXPECT_ANY_THROW(ann.keep()); }, folder));
  EXPECT_EQ(KeptAccount::find(), bob);
}

TEST_F(KeptAccountTest, DamagedKeyIsReplaced) {
  ann.keep();
  std::filesystem::resize_file(dataFolder() / "Account/key", 7);
  EXPECT_EQ(KeptAccount::find(), std::nullopt);
  bob.keep();
  EXPECT_EQ(KeptAccount::find(), bob);
  while (log.take("The saved account can't be read")) {
  }
}

}  // namespace
}  // namespace Ostra
