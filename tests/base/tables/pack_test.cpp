#include <fstream>
#include <regex>

#include "../../../tools/pack/TsvTable.h"
#include "WorldTest.h"
#include "world/Files.h"

namespace Ostra {
namespace {

using testing::ElementsAre, testing::IsSupersetOf;

class PackTest : public WorldTest {
protected:
  // Packs the files with the real schema. Returns the faults, with paths relative to the folder.
  std::vector<std::string> faults(const std::map<std::string, std::string>& files) {
    const std::filesystem::path folder = dataFolder() / "tables";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    std::filesystem::copy_file("content/tables/schema.txt", folder / "schema.txt");
    for (const auto& [name, content] : files) std::ofstream(folder / name) << content;
    for (const std::filesystem::path file :
        {"resources/World/Places.template.json", "GameAssets/GameUI/Panel_WorldMap.template.json"}) {
      std::filesystem::create_directories((dataFolder() / file).parent_path());
      std::ofstream(dataFolder() / file) << "{}";
    }
    packing = {dataFolder()};
    packTables(packing);
    std::vector<std::string> faults = packing.faults;
    for (std::string& fault : faults) fault.erase(0, folder.string().size() + 1);
    return faults;
  }
  Packing packing;
};

TEST_F(PackTest, FaultsAreReportedWithFileAndLine) {
  EXPECT_THAT(faults({{"Heroes.tsv", "ListID\n"}}), ElementsAre("Heroes.tsv: schema.txt has no such table"));
  EXPECT_THAT(
      faults({{"Match.tsv", "ListID\tcup_min\na\t1\n"}}), ElementsAre("Match.tsv:1: Match has no column 'cup_min'"));
  EXPECT_THAT(faults({{"Match.tsv", "ListID\tCup_min\na\t1.5\nb\t2\t3\na\t4\n"}}),
      ElementsAre("Match.tsv:2: Cup_min is '1.5', but must be a whole number up to 2147483647",
          "Match.tsv:3: 3 cells, but 2 columns", "Match.tsv:4: 'a' occurs twice in this file"));
  EXPECT_THAT(
      faults({{"Match.tsv", "ListID\tCup_min\na\t1\n"}, {"Match.more.tsv", "ListID\tCup_min\na\t2\n"}}).size(), 1u);
}

// Other rows refer to the file with the mistake. Their references aren't reported, because the mistake explains them.
TEST_F(PackTest, MistakeInAFileIsASingleFault) {
  const struct {
    std::string texts;
    std::vector<std::string> faults;
  } kCases[] = {
      {"\xEF\xBB\xBFListID\tCN\r\nhello\t{0}\r\n", {}},  // a spreadsheet program added a byte order mark
      {"ListID\tCN\nhello\tHi\n\t\n\t\n", {}},           // a spreadsheet program added empty rows
      {"ListID\tCM\nhello\tHi\n", {"Language.tsv:1: Language has no column 'CM'"}},
      {"ListID\tCN\nhello    Hi\nbye    Bye\n",
          {"Language.tsv:2: there is a space behind 'hello'. Ids have no spaces, and cells are separated by tabs."}},
      {"ListID\tCN\n\tHi\n", {"Language.tsv:2: the first cell is empty. It must have an id."}},
      {"ListID\tCN\nhello\t\xC4\xE3\nbye\t\xC4\xE3\n",
          {"Language.tsv:2: the text isn't UTF-8. Save the file as UTF-8."}},
      {"ListID\tCN\nhello\t\"Hi, you\"\nbye\t\"Bye, you\"\n",
          {"Language.tsv:2: a cell begins with \". Save the file without quotes around cells."}},
      {"ListID\tCN\nhello\t{O}\n",
          {"Language.tsv:2: Language 'hello': The pattern '{O}' has a placeholder '{O}' without a number"}},
  };
  for (const auto& [texts, expected] : kCases)
    EXPECT_EQ(faults({{"Language.tsv", texts}, {"Match.tsv", "ListID\tNameTextID\na\thello\n"}}), expected);
}

TEST_F(PackTest, SchemaMayHaveWindowsLineEndings) {
  const std::filesystem::path schema = "content/tables/schema.txt", copy = dataFolder() / "schema.txt";
  std::ofstream(copy) << std::regex_replace(readFile(schema).value(), std::regex("\n"), "\r\n") << "\t\n";
  EXPECT_EQ(hashOf(readSchema(copy)), hashOf(readSchema(schema)));
}

TEST_F(PackTest, ReferencedIdsMustExist) {
  EXPECT_THAT(faults({{"Match.tsv", "ListID\tNameTextID\na\thello\nb\t-1\n"}}),
      ElementsAre("Match.tsv:2: Match 'a': NameTextID is 'hello', which is no ListID of Language"));
  EXPECT_THAT(
      faults({{"Match.tsv", "ListID\tCup_min\na\t1\n"}, {"Match.names.tsv", "ListID\tNameTextID\n\na\thello\n"}}),
      ElementsAre("Match.names.tsv:3: Match 'a': NameTextID is 'hello', which is no ListID of Language"));
  EXPECT_THAT(faults({{"req.tsv", "ListID\tResTypeNum\tResCatalog1\tResType1\tResCatalog2\na\t1\tTok\tGold\tTok\n"}}),
      ElementsAre("req.tsv:2: req 'a': entry 1 is 'Gold', which is no row of token",
          "req.tsv:2: req 'a': has an entry 2, but its ResTypeNum is 1"));
  EXPECT_THAT(
      faults({{"unit.tsv", "ListID\tClientName\tLevel\tSkillFileName\tModel\tBattleMaxHP\nx2\tx\t2\tx\tx\t1\n"}}),
      ElementsAre("unit.tsv:2: unit 'x2': unit has no row 'x1'"));
  EXPECT_THAT(faults({{"exp_levels.tsv", "ListID\n1\n3\n"}}),
      ElementsAre("exp_levels.tsv:3: exp_levels '3': the level in this row must be 2"));
}

TEST_F(PackTest, StageOfTheCampaignNeedsRewardsAndPlacesOnTheMap) {
  const std::string stage = "Stage.tsv:2: Stage 'S': ";
  EXPECT_THAT(faults({{"Stage.tsv", "ListID\tMission\nS\tM\nFirst\t\n"}}),
      ElementsAre(stage + "req has no row 'req_win_S'", stage + "req has no row 'req_M_5'",
          stage + "req has no row 'req_M_10'", stage + "req has no row 'req_M_15'",
          stage + "GameAssets/GameUI/Panel_WorldMap.template.json has no object with this name",
          stage + "resources/World/Places.template.json has no object with this name"));
}

// If one of the table's files has a column for a missing value, the message names that file.
TEST_F(PackTest, RowWithoutARequiredValueIsRefused) {
  EXPECT_THAT(
      faults({{"unit.tsv", "ListID\tSkillFileName\na\tx\nb\tx\n"}, {"unit.stats.tsv", "ListID\tBattleMaxHP\na\t15\n"}}),
      ElementsAre("unit.tsv:2: unit 'a': Model is missing, as in all rows: no file has this column",
          "unit.tsv:3: unit 'b': BattleMaxHP is missing, it belongs in unit.stats.tsv"));
  EXPECT_THAT(faults({{"hero.tsv", "ListID\nHer_a\n"}}),
      IsSupersetOf({"hero.tsv:2: hero 'Her_a': MaxHP is missing, as in all rows: no file has this column",
          "hero.tsv:2: hero 'Her_a': Sound has no row 'Her_a' in the column TID"}));
}

TEST_F(PackTest, TextsShowTheNumbersOfOtherTables) {
  const std::string globals = "ListID\tNumberValue\tTextValue\nA\t5\t\nB\t0\treq_heal;0.07\n";
  EXPECT_THAT(faults({{"globals.tsv", globals},
                  {"Language.tsv", "ListID\tCN\na\t{globals.A.NumberValue}天{globals.B.TextValue%}，{0}\n"}}),
      ElementsAre());
  EXPECT_EQ(packing.tables.at("Language")->rows()[0].cells[1], "5天7%，{0}");
  EXPECT_THAT(faults({{"globals.tsv", globals},
                  {"Language.tsv", "ListID\tCN\na\t{globals.C.NumberValue}{globals.A.TextValue}\n"}}),
      ElementsAre("Language.tsv:2: Language 'a': no table has the number {globals.C.NumberValue}",
          "Language.tsv:2: Language 'a': no table has the number {globals.A.TextValue}"));
}

TEST_F(PackTest, NumbersThatCantWorkAreRefused) {
  EXPECT_THAT(faults({{"globals.tsv",
                  "ListID\tNumberValue\nLOOT_BATTLE_TIME\t0\nRAID_WINS_TO_SPOIL\t0\nRAID_AWAY_PERCENT\t-1\n"}}),
      ElementsAre("globals.tsv:2: globals 'LOOT_BATTLE_TIME': NumberValue must be at least 1",
          "globals.tsv:4: globals 'RAID_AWAY_PERCENT': NumberValue must be at least 0"));
  EXPECT_THAT(faults({{"token.tsv", "ListID\nGem\n"},
                  {"req.tsv", "ListID\tResTypeNum\tResCatalog1\tResType1\tResNum1\na\t1\tGem\tGem\t-5\n"}}),
      ElementsAre("req.tsv:2: req 'a': entry 1 has the amount -5, but no amount can be below 0"));
  const std::string why = "EffectWeight must have a weight above 0, and none below 0";
  EXPECT_THAT(faults({{"Unit_speciality.tsv",
                  "ListID\tNum\tEffectWeight1\tEffectWeight2\na\t1\t0\t5\nb\t2\t0\t5\nc\t2\t-1\t5\n"}}),
      ElementsAre(
          "Unit_speciality.tsv:2: Unit_speciality 'a': " + why, "Unit_speciality.tsv:4: Unit_speciality 'c': " + why));
}

// The packer compares this list with the assets, and refuses names for which there is no asset.
TEST_F(PackTest, PicturesModelsAndSoundsOfTheTablesAreListed) {
  EXPECT_THAT(faults({{"obstacles.tsv", "ListID\tModel\na\tTree\nb\t-1\nc\tTree\n"},
                  {"token.tsv", "ListID\tTokenIcon\nGold\tcoin\n"}, {"Sound.tsv", "ListID\tDeathSound\n1\tSIGH\n"}}),
      ElementsAre());
  std::vector<std::string> names;
  for (const auto& [name, place] : packing.named) names.push_back(name);
  EXPECT_THAT(names, ElementsAre("BuildModel/Tree", "Sound/SIGH", "TokenIcon/coin"));
  EXPECT_TRUE(packing.named.begin()->second.ends_with("obstacles.tsv:2: obstacles 'a': Model is 'Tree'"));
}

TEST_F(PackTest, TableMayConsistOfSeveralFiles) {
  EXPECT_THAT(faults({{"Match.tsv", "ListID\tCup_min\nb\t1\na\t2\n"},
                  {"Match.icons.tsv", "ListID\tIconStage\r\na\tx\\ty\r\n"}, {"Match.more.tsv", "ListID\nc\n"}}),
      ElementsAre());
  using namespace std::string_view_literals;
  EXPECT_EQ(packing.files.at("GameAssets/ExcelData/Match.bytes"),
      "\0\0\0\3\0\0\0\6"
      "\0\1b\0\0\0\1\0\0\0\0\0\0\0\0"
      "\0\1a\0\0\0\2\0\0\0\0\0\3x\ty\0\0"
      "\0\1c\0\0\0\0\0\0\0\0\0\0\0\0"sv);
  EXPECT_EQ(packing.files.at("GameAssets/ExcelData/hero.bytes"), "\0\0\0\0\0\0\0\xCE"sv);
  EXPECT_EQ(packing.files.size(), 86u);
}

}  // namespace
}  // namespace Ostra
