#include "../../base/service/GameTablesOfContent.h"
#include "../ClientTest.h"
#include "account/PlayerInfo.h"
#include "buildings/MapRawData.h"
#include "tables/buildingsTableItem.h"

namespace Ostra {

using GrownCity = ClientTest;

TEST_F(GrownCity, ClientReadsEveryKindOfBuilding) {
  std::vector<std::string> kinds;
  JsonArray things;
  for (const buildingsTableItem& row : tablesOfContent().get<buildingsTableItem>()) {
    if (row.Level != 1 || !row.IsShop) continue;
    const auto place = static_cast<int32_t>(kinds.size());
    kinds.emplace_back(row.BuildingCodenameClient);
    things.push_back({{"codename", kinds.back()}, {"pos", {{"x", 5 + 4 * (place % 7)}, {"y", 6 + 4 * (place / 7)}}}});
  }
  local().player("ann", writeJson(JsonObject{{"level", 12}, {"exp", 12000}, {"instances", things}}));
  start();
  enter("Panel_Login/Input_Name", "ann");
  enter("Panel_Login/Input_Password", "pw");
  tap("进入游戏");
  EXPECT_FALSE(message().empty());  // the operator's notice, which opens after the login
  tap("确定");
  tap("开始游戏");
  EXPECT_EQ(read("Panel_PlayerMainView/Text_Name"), "ann");
  for (const std::string& kind : kinds)
    EXPECT_TRUE(PlayerInfo::Instance().MapRawData()->GetBuildingDataByBuildCodeName(kind)) << kind;
}

}  // namespace Ostra
