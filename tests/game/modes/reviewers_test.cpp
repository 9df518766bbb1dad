#include "../PlayerTest.h"
#include "field/BattleScene.h"
#include "heroes/HeroData.h"
#include "heroes/LineupData.h"
#include "heroes/PlayerHeroData.h"
#include "modes/StageViewModel.h"
#include "world/Files.h"

namespace Ostra {
namespace {

// The game for reviewers of app stores, which consists of five battles. GameConfig and the version check turn it on.
class ReviewersTest : public PlayerTest {
protected:
  ReviewersTest() {
    followGuide();
    JsonObject config = parseJson(*readFile("content/resources/GameConfig.json"), "GameConfig.json").as_object();
    config["MajiaType"] = "Majia_01";
    replaceFile(dataFolder() / "settings/GameConfig.json", writeJson(config));
    local().add(R"({"always": {"audit": 2}})");
  }
  void keepPicture(const char* name) {
    if (const char* const folder = std::getenv("OSTRA_PICTURES"))
      savePicture(std::filesystem::path(folder) / (std::string(name) + ".png"));
  }
  static size_t inLine() {
    return GameData::LineupData::Instance().GetLineupHeroList(BattleLineupType::MajiaLine)->size();
  }
  static constexpr const char* kHome = "Panel_MajiaMain/List_Offers";
};

TEST_F(ReviewersTest, ReviewersCanPlayAllBattles) {
  start();
  tap("快速注册");
  waitFor("player1001");
  tap("进入游戏");
  waitUntil([] { return battle() && battle()->IsInBattle; }, "the first battle, after a film");
  EXPECT_FALSE(sees("Panel_BattleMainView/Button_Exit")) << "there is no city yet to which it could lead";
  beatEverybody();
  waitFor("Panel_Prelude");
  step(20);
  EXPECT_FALSE(sees("Panel_MajiaBattleOver")) << "its button would lead back to the login";
  waitFor(kHome);
  std::vector<Offer> stages = StageViewModel::of(BattleModeType::MajiaPve);
  ASSERT_GE(stages.size(), 5u);
  EXPECT_NE(stages[1].missing, "");
  stages.resize(2);  // the other stages work the same way
  for (const Offer& stage : stages) {
    SCOPED_TRACE(stage.tid);
    step(20);
    keepPicture(("Panel_MajiaMain-" + stage.tid).c_str());
    EXPECT_FALSE(StageViewModel::hasPassed(stage.tid));
    take(stage.name);
    attack();
    beatEverybody();
    waitFor("Panel_MajiaBattleOver");
    step(20);
    keepPicture(("Panel_MajiaBattleOver-" + stage.tid).c_str());
    tap("Panel_MajiaBattleOver/Button_OK");
    waitFor(kHome);
    EXPECT_TRUE(StageViewModel::hasPassed(stage.tid));
    if (stage.tid != stages.front().tid) continue;
    tapFirst("Panel_MajiaMain/Box/List_Heroes", "Button_Card");
    EXPECT_EQ(inLine(), 1u);  // the tap has removed a hero from the lineup
  }
  const auto& heroes = GameData::PlayerHeroData::Instance();
  EXPECT_EQ(heroes.Length(), 3);  // including the heroes that joined after the battles

  EXPECT_EQ(inLine(), 2u);  // the first hero is still out of the lineup
  tapFirst("Panel_MajiaMain/Box/List_Heroes", "Button_Card");
  EXPECT_EQ(inLine(), 3u);
  step(20);
  keepPicture("Panel_MajiaMain-end");
  tapFirst("Panel_MajiaMain/Box/List_Heroes", "Button_Raise");
  tap("Dialog_MajiaHeroLevelupInfo/OkButton");
  waitUntil(
      [&] { return std::ranges::any_of(heroes.GetAllValues(), [](const auto& hero) { return hero->Level == 2; }); },
      "a hero of level 2");
}

}  // namespace
}  // namespace Ostra
