#include "../PlayerTest.h"
#include "account/PlayerInfo.h"
#include "state/PlayerData.h"

namespace Ostra {
namespace {

using Clan = PlayerTest;

TEST_F(Clan, WhoFoundsOneHasItsLand) {
  enterCity(R"({"level": 12, "exp": 12000, "gold": 6000,
      "instances": [{"codename": "ClanBld", "level": 1, "pos": {"x": 15, "y": 14}}]})");
  tapBuilding("ClanBld");
  tap("军团");
  tap("Dialog_Kingdom/Button_OK");  // it has no name yet
  enter("Dialog_Kingdom/Input_Name", "青云");
  tap("Dialog_Kingdom/Button_OK");
  EXPECT_EQ(read("Panel_Clan/Text_Title"), "青云");
  tap("Panel_Clan/Button_Back");
  waitUntil([&] { return isInTheGame(); }, "his city");
  EXPECT_EQ(PlayerInfo::Pd().gold(), 1000);

  leave();
  EXPECT_EQ(goOn(), kInTheGame);
  tapBuilding("ClanBld");
  tap("军团");
  EXPECT_EQ(read("Panel_Clan/Text_Title"), "青云");
}

}  // namespace
}  // namespace Ostra
