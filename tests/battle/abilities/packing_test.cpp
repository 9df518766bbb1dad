#include "../../../tools/pack/Packing.h"
#include "WorldTest.h"
#include "tables/ContentTables.h"
#include "world/Files.h"

namespace Ostra {
namespace {

class PackSkillsTest : public WorldTest {
protected:
  // Replaces the first `right` with `wrong` in a copy of one of the game's skill files. Returns the errors that packing
  // reports.
  std::vector<std::string> faults(const std::string& file, const std::string& right, const std::string& wrong) {
    const std::filesystem::path scripts = dataFolder() / "GameAssets/TxtData";
    std::filesystem::remove_all(scripts);
    std::filesystem::create_directories(scripts.parent_path());
    std::filesystem::copy("content/GameAssets/TxtData", scripts, std::filesystem::copy_options::recursive);
    std::string text = readFile(scripts / file).value();
    text.replace(text.find(right), right.size(), wrong);
    replaceFile(scripts / file, text);
    Packing packing{dataFolder()};
    for (const auto& [table, bytes] : contentTables())
      packing.files[fmt::format("GameAssets/ExcelData/{}.bytes", table)] = *bytes;
    packSkills(packing);
    log.clear();  // removes the expected errors, because errors in the log fail a test
    return packing.faults;
  }
};

TEST_F(PackSkillsTest, PackingReportsMistakesWithTheirPosition) {
  const auto tells = [](const char* place, const char* text) {
    return testing::Contains(testing::AllOf(testing::HasSubstr(place), testing::HasSubstr(text)));
  };
  EXPECT_THAT(faults("hero_feihu.txt", "", ""), testing::IsEmpty());
  EXPECT_THAT(faults("hero_feihu.txt", "(Roar 1.8 4.0 1.2)", "(Roar 1.8 4.0 1.2"),
      testing::ElementsAre(testing::HasSubstr("File:hero_feihu Line:")));  // not a fault for each skill of the file
  EXPECT_THAT(faults("hero_feihu.txt", "Stunned", "Stuned"),
      tells("File:hero_feihu Line:9 :Col46 ", "不存在的BehaviorName:Stuned"));
  EXPECT_THAT(faults("hero_feihu.txt", ":Camp \"Enemy\"", ":Camp \"Foe\""),
      tells("File:hero_feihu Line:7 :Col26 ", "EffectSearchUnit :Camp can't be Foe (use Target Enemy Self All)"));
  EXPECT_THAT(faults("hero_feihu.txt", "(def Roar", "(def Charge 1) (def Roar"),
      tells("File:hero_zhuifeng Line:3 :Col15 ", "(def Charge ...) is defined differently in hero_feihu.txt"));
  EXPECT_THAT(faults("hero_feihu.txt", "Skill_feihu_active3", "Skill_feihu_actve3"),
      tells("tables/hero.tsv", "Her_feihu has the skill Skill_feihu_active3, but GameAssets/TxtData/hero_feihu.txt"));
}

TEST_F(PackSkillsTest, PackingReportsNamesThatABuffCantUse) {
  const auto faultsOf = [&](const std::string& effect) {
    const std::string buff = ":BuffFlagType \"Stun\" ";
    return faults("CommonBehaviors.txt", buff, fmt::format("{}:PeriodicCD 0.2 :PeriodicEffect {} ", buff, effect));
  };
  EXPECT_THAT(faultsOf("(EffectDamage {:Type \"SrcUnit\" :AttackValue time})"), testing::IsEmpty());
  EXPECT_THAT(faultsOf("(EffectDamage {:Type \"SrcUnit\" :AttackValue '(* 2.0 time)})"),
      testing::Contains(testing::HasSubstr("a quoted form in a buff doesn't see the time of its skill")));
  EXPECT_THAT(faultsOf("(EffectSet [(EffectDamage {:Type \"SrcUnit\" :AttackValue '(* Unit.MaxHP 0.02)})])"),
      testing::Contains(testing::HasSubstr("unit为null")));
}

using PackStagesTest = WorldTest;

TEST_F(PackStagesTest, MistakesInADrawingAreReportedOnceWithTheirLine) {
  const struct {
    std::string line, fault;
  } kCases[] = {
      {"Tower 14 24", ""},
      {"Tower 14", "'Tower' needs two coordinates"},
      {"Tower 140 24", "Tower is outside the map"},
      {"Tower 22 20", "Tower overlaps an object from line 3"},
      {"Towr 14 24", "the tables obstacles, decorates and MonsterBuild have no row for Towr at the level of the stage"},
  };
  loadTables();
  std::filesystem::copy("content/maps", dataFolder() / "maps");
  std::filesystem::copy("content/cities", dataFolder() / "cities");
  const std::filesystem::path drawing = dataFolder() / "cities/camp.txt";
  const std::string text = readFile(drawing).value(), right = kCases[0].line;
  for (const auto& [line, fault] : kCases) {
    replaceFile(drawing, std::string(text).replace(text.find(right), right.size(), line));
    Packing packing{dataFolder()};
    packStages(packing);
    const std::vector<std::string> expected(!fault.empty(), fmt::format("{}:17: {}", drawing.string(), fault));
    EXPECT_EQ(packing.faults, expected);
  }
}

TEST_F(PackStagesTest, MapsOfTheStageEditorAreCheckedToo) {
  const struct {
    const char *map, *fault;
  } kCases[] = {
      {R"({"JsonName": "map_grid_01", "Build": [{"ListID": "Monster_TownHall1"}]})", ""},
      {R"({"JsonName": "map_grid_01", "Build": [{"ListID": "Monster_TownHal1"}]})", "has no row 'Monster_TownHal1'"},
      {R"({"JsonName": "map_grid_01", "Build": [{"ListID": "Monster_Tower1"}]})", "has no town hall"},
      {R"({"JsonName": "map_grid_01", "Build": [{"ListID": "Monster_Gate1"}]})", "nobody can win"},
      {R"({"JsonName": "map_grid_1", "Build": [{"ListID": "Monster_TownHall1"}]})", "maps/map_grid_1.txt"},
      {R"({"JsonName": "map_grid_01", "Build": [)", "town_9.json"},
  };
  loadTables();
  std::filesystem::copy("content/maps", dataFolder() / "maps");
  std::filesystem::copy("content/cities", dataFolder() / "cities");
  std::filesystem::create_directories(dataFolder() / "GameAssets/PveJsonData");
  for (const auto& [map, fault] : kCases) {
    replaceFile(dataFolder() / "GameAssets/PveJsonData/town_9.json", map);
    Packing packing{dataFolder()};
    packStages(packing);
    if (*fault)
      EXPECT_THAT(packing.faults, testing::ElementsAre(testing::HasSubstr(fault)));
    else
      EXPECT_THAT(packing.faults, testing::IsEmpty());
  }
}

}  // namespace
}  // namespace Ostra
