#include "../PlayerTest.h"
#include "Finger.h"
#include "account/PlayerInfo.h"
#include "app/Input.h"
#include "camera/CameraMove.h"
#include "canvas/Text.h"
#include "objects/ObjectSearch.h"
#include "objects/RectTransform.h"
#include "state/PlayerData.h"
#include "town/BuildingBuilder.h"

namespace Ostra {
namespace {

class Clan : public PlayerTest {
protected:
  static Ref<BuildingInfo> clanBuilding(std::string_view codeName) {
    for (const Ref<BuildingInfo>& each : findComponents<BuildingInfo>())
      if (each->data && each->data->CodeName == codeName) return each;
    return {};
  }
  static bool isNameOnItsPlate() {
    for (const Ref<Text>& each : findComponents<Text>())
      if (each->text == kLongest)
        return each->preferredSize().x < each->object().parent()->component<RectTransform>()->rect().width;
    return false;
  }
  static constexpr const char* kLongest = "青云直上九天揽月";
};

TEST_F(Clan, FounderSeesTheLandOfTheClan) {
  enterCity(R"({"level": 12, "exp": 12000, "gold": 6400, "instances": [{"instanceId": 10000, "level": 3}]})");
  tap("Panel_PlayerMainView/Button_Build");
  tap("功能");
  take("军团堡垒");
  confirmPlacement();
  pass(std::chrono::minutes(1));
  waitUntil([] { return buildingOf("ClanBld")->data->BuildSecond == 0; }, "the fortress");
  tapBuilding("ClanBld");
  tap("军团");
  tap("Dialog_Kingdom/Button_OK");  // refused: the name is empty
  enter("Dialog_Kingdom/Input_Name", "<b>青云");
  tap("Dialog_Kingdom/Button_OK");  // refused: names can't contain style tags
  enter("Dialog_Kingdom/Input_Name", kLongest);
  tap("Dialog_Kingdom/Button_OK");
  EXPECT_EQ(read("Panel_Clan/Text_Title"), kLongest);
  step();
  EXPECT_TRUE(isNameOnItsPlate());
  const Ref<BuildingInfo> hall = clanBuilding("ClanHall");
  const vec3 place = hall->transform().position();
  step(60);  // waits until the camera stands still
  Finger().click(vec2(CameraMove::Instance()->GetCamera()->worldToScreen(place + vec3(2, 0, 2))));
  step(30);
  EXPECT_FALSE(BuildingBuilder::Instance()->GetSelectBuilding()) << "buildings of the clan are only scenery";
  press(Key::Escape);
  waitUntil([&] { return isInTheGame(); }, "the player's own city");
  EXPECT_EQ(PlayerInfo::Pd().gold(), 1000);
  EXPECT_EQ(PlayerInfo::Pd().legion, kLongest) << "replays show the clan's name";

  leave();
  EXPECT_EQ(goOn(), kInTheGame);
  tapBuilding("ClanBld");
  tap("军团");
  EXPECT_EQ(read("Panel_Clan/Text_Title"), kLongest);
}

}  // namespace
}  // namespace Ostra
