#include "WorldTest.h"
#include "state/DataDictionary.h"

namespace Ostra::GameData {

using testing::ElementsAre;
using Result = DataOperateResult;

TEST(DataDictionaryTest, ChangesRaiseEventsAndUpdatedEntriesMoveBehindTheOthers) {
  const World world;
  DataDictionary<std::string, int32_t> coins;
  std::vector<std::string> heard;
  coins.OnAdd += [&](int32_t coin) { heard.push_back(fmt::format("add {}", coin)); };
  coins.OnUpdateByKey += [&](std::string key, int32_t coin) { heard.push_back(fmt::format("{} is {}", key, coin)); };
  coins.OnUpdate += [&](int32_t coin) { heard.push_back(fmt::format("update {}", coin)); };
  coins.OnRemove += [&](int32_t coin) { heard.push_back(fmt::format("remove {}", coin)); };
  coins.OnNumberChange += [&](int32_t count) { heard.push_back(fmt::format("{} left", count)); };

  EXPECT_THROW(coins.ContainsKey("gold"), Error);  // nothing was loaded yet
  EXPECT_EQ(coins.Load({"gold"}, {}), Result::Error);
  EXPECT_FALSE(coins.IsInit());
  EXPECT_EQ(coins.Load({"gold", "silver", "gold"}, {1, 2, 3}), Result::Success);
  EXPECT_EQ(coins.Add("gold", 9), Result::HasItem);
  EXPECT_EQ(coins.Add("tin", 4), Result::Success);
  EXPECT_EQ(coins.UpdateData("gold", 5), Result::Success);
  EXPECT_EQ(coins.UpdateData("lead", 5), Result::NoFind);
  EXPECT_THAT(std::vector(coins.GetAllValues().begin(), coins.GetAllValues().end()), ElementsAre(2, 4, 5));
  EXPECT_EQ(coins.Remove("silver"), Result::Success);
  EXPECT_EQ(coins.Remove("silver"), Result::NoFind);
  EXPECT_EQ(coins.GetDataByKey("silver"), 0);
  EXPECT_THAT(heard, ElementsAre("2 left", "add 4", "3 left", "gold is 5", "update 5", "remove 2", "2 left"));
  coins.Clear();
  EXPECT_THROW(coins.GetAllValues(), Ostra::Error);
}

}  // namespace Ostra::GameData
