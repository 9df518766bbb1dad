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
  EXPECT_EQ(KeptAccount::load(), std::nullopt);
  ann.save();
  EXPECT_FALSE(crashesAt(1, [this] { ann.save(); }, folder)) << "the same account was written again";
  int change = 1;
  for (; crashesAt(change, [this] { bob.save(); }, folder); ++change) EXPECT_EQ(KeptAccount::load(), ann) << change;
  EXPECT_GT(change, 1);
  EXPECT_EQ(KeptAccount::load(), bob);
  EXPECT_TRUE(withFullDisk(1, [this] { EXPECT_ANY_THROW(ann.save()); }, folder));
  EXPECT_EQ(KeptAccount::load(), bob);
}

TEST_F(KeptAccountTest, DamagedEncryptionKeyIsReplaced) {
  ann.save();
  std::filesystem::resize_file(dataFolder() / "Account/key", 7);
  EXPECT_EQ(KeptAccount::load(), std::nullopt);
  bob.save();
  EXPECT_EQ(KeptAccount::load(), bob);
  while (log.take("The saved account can't be read")) {
  }
}

}  // namespace
}  // namespace Ostra
