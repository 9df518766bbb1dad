#include <fstream>
#include <regex>

#include "../fighters/SiegeTest.h"
#include "buildings/MapRawData.h"
#include "field/BattlePreLoadRes.h"
#include "field/NeededSkillFiles.h"
#include "heroes/HeroData.h"
#include "match/BattleData.h"

namespace Ostra::GameBattle {
namespace {

TEST_F(SiegeTest, SkillFilesOfSummonedUnitsAreLoadedBeforeTheBattle) {
  const auto caller = recruit("Her_yunque");
  BattleData battle;
  battle.Attacker->AddBattleHero(0, caller);
  EXPECT_THAT(NeededSkillFiles(battle).units, testing::Not(testing::Contains("unit_kulou")));
  caller->HeroCallUnitData().InitUnitModel(Json{{{"codeName", "Uni_kulou"}, {"level", 1}}});
  EXPECT_THAT(NeededSkillFiles(battle).units, testing::Contains("unit_kulou"));
}

// Returns the names of all effects that the sources of battles contain.
std::set<std::string> effectsInSources() {
  static const std::regex kText("\"([\\w/]+)\"");
  std::set<std::string> effects;
  for (const char* const folder : {"src/battle", "src/game"})
    for (const auto& source : std::filesystem::recursive_directory_iterator(folder)) {
      if (source.path().extension() != ".cpp") continue;
      std::ifstream file(source.path());
      for (std::string line; std::getline(file, line);) {
        line.resize(std::min(line.find("//"), line.size()));  // comments contain examples
        for (std::sregex_iterator text(line.begin(), line.end(), kText), end; text != end; ++text)
          if (const std::string name = (*text)[1];
              std::filesystem::exists(fmt::format("content/GameAssets/ParticleForBattle/{}.template.json", name)))
            effects.insert(name);
      }
    }
  return effects;
}

// An effect without a pool is invisible.
TEST_F(SiegeTest, EachEffectInTheSourcesHasAPoolInBattles) {
  BattleData& battle = BattleData::Instance();
  battle.Attacker->AddBattleHero(0, recruit("Her_yunque"));
  battle.Attacker->BattleSolderDatas = {std::make_shared<BattleAttackerSoldierItem>("Uni_chongche1", 1)};
  battle.Defender->PlayerMapRawData = MapRawData::EmptyData();
  for (const char* const tid : {BuildTID::GATE, BuildTID::OilWell})
    battle.Defender->PlayerMapRawData->AddBuildingData(
        std::make_shared<BuildingData>(tid, 1, BuildingDataType::Normal));

  const std::vector<NeedLoadAssetsItem> needed = BattlePreLoadRes().GetNeedLoadAssetsItems();
  const auto pools = std::ranges::find(needed, AssetType::ParticleForBattle, &NeedLoadAssetsItem::AssetType);
  ASSERT_NE(pools, needed.end());
  const std::set<std::string> effects = effectsInSources();
  EXPECT_GT(effects.size(), 9u);
  for (const std::string& effect : effects) EXPECT_THAT(pools->FileNames, testing::Contains(effect));
}

}  // namespace
}  // namespace Ostra::GameBattle
