#include "../ClientTest.h"
#include "Finger.h"
#include "account/PlayerInfo.h"
#include "buildings/MapRawData.h"
#include "overlays/Panel_BuildTopInfo.h"
#include "town/BuildingInfo.h"

namespace Ostra {

using Bubbles = ClientTest;

TEST_F(Bubbles, SayWhatEachBuildingWants) {
  local().player("ann", R"({"level": 12, "exp": 12000, "instances": [
      {"codename": "TechLab", "pos": {"x": 5, "y": 6}}, {"codename": "Work", "pos": {"x": 9, "y": 6}},
      {"codename": "Draft", "pos": {"x": 13, "y": 6}}]})");
  start();
  enter("Panel_Login/Input_Name", "ann");
  enter("Panel_Login/Input_Password", "pw");
  tap("进入游戏");
  EXPECT_FALSE(message().empty());  // what is new
  tap("确定");
  tap("我已阅读并同意");
  tap("开始游戏");
  const auto bubbleOf = [](const char* codeName) -> Panel_BuildTopInfo& {
    const auto record = PlayerInfo::Instance().MapRawData()->GetBuildingDataByBuildCodeName(codeName);
    return static_cast<Panel_BuildTopInfo&>(*record->buildingInfo->BuildTopPanel);
  };
  for (const auto& [codeName, words] :
      {std::pair("TechLab", "可以研究"), {"Work", "可以制造"}, {"Draft", "可以征兵"}}) {
    waitFor(words);
    EXPECT_EQ(bubbleOf(codeName).Text_StatusInfo->text, words);
  }
  frames(100, 0.1);  // the camera has come to rest
  Finger().click(Finger::middleOf(bubbleOf("TrainHero").Button_Unit->object()));
  waitFor("Panel_RecruitUI");
}

}  // namespace Ostra
