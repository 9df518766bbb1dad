#include "../ClientTest.h"
#include "account/PlayerInfo.h"
#include "buildings/MapRawData.h"

namespace Ostra {

using GrownCity = ClientTest;

// The client must be able to read every kind of building that the service sends.
TEST_F(GrownCity, ClientReadsEveryKindOfBuilding) {
  const char* const kinds[] = {"Draft", "Work", "TechLab", "ClanBld", "Altar", "Arena", "Market", "FeiTing", "Legion",
      "GoldMine", "OilWell", "Tower", "Barrack", "TowerCrossbow", "Shenqi"};
  JsonArray things;
  for (int place = 0; const char* const kind : kinds) {
    things.push_back({{"codename", kind}, {"pos", {{"x", 5 + 4 * (place % 7)}, {"y", 6 + 4 * (place / 7)}}}});
    ++place;
  }
  local().player("ann", writeJson(JsonObject{{"level", 12}, {"exp", 12000}, {"instances", things}}));
  start();
  enter("Panel_Login/Input_Name", "ann");
  enter("Panel_Login/Input_Password", "pw");
  tap("进入游戏");
  EXPECT_FALSE(message().empty());  // the operator's notice, which opens after the login
  tap("确定");
  tap("我已阅读并同意");
  tap("开始游戏");
  EXPECT_EQ(read("Panel_PlayerMainView/Text_Name"), "ann");
  for (const char* const kind : kinds)
    EXPECT_TRUE(PlayerInfo::Instance().MapRawData()->GetBuildingDataByBuildCodeName(kind)) << kind;
}

}  // namespace Ostra
