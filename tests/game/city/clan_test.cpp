#include "../PlayerTest.h"
#include "Finger.h"
#include "account/PlayerInfo.h"
#include "app/Input.h"
#include "camera/CameraMove.h"
#include "objects/ObjectSearch.h"
#include "state/PlayerData.h"

namespace Ostra {
namespace {

class Clan : public PlayerTest {
protected:
  static Ref<BuildingInfo> clanBuilding(std::string_view codeName) {
    for (const Ref<BuildingInfo>& each : findComponents<BuildingInfo>())
      if (each->data && each->data->CodeName == codeName) return each;
    return {};
  }
};

TEST_F(Clan, WhoFoundsOneHasItsLand) {
  enterCity(R"({"level": 12, "exp": 12000, "gold": 6000,
      "instances": [{"codename": "ClanBld", "level": 1, "pos": {"x": 15, "y": 14}}]})");
  tapBuilding("ClanBld");
  tap("军团");
  tap("Dialog_Kingdom/Button_OK");  // it has no name yet
  enter("Dialog_Kingdom/Input_Name", "青云");
  tap("Dialog_Kingdom/Button_OK");
  EXPECT_EQ(read("Panel_Clan/Text_Title"), "青云");
  EXPECT_FALSE(sees("Panel_BuildMessage/Text_Name")) << "nothing is selected yet";
  const Ref<BuildingInfo> hall = clanBuilding("ClanHall");
  const vec3 place = hall->transform().position();
  step(60);  // until the camera stands still
  Finger().click(vec2(CameraMove::Instance()->GetCamera()->worldToScreen(place + vec3(2, 0, 2))));
  EXPECT_EQ(read("Panel_BuildMessage/Text_Name"), "军团大厅");
  press(Key::Escape);
  step(30);
  EXPECT_EQ(hall->transform().position(), place) << "it stays where it was";
  press(Key::Escape);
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
