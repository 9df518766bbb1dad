#include <gmock/gmock.h>

#include <fstream>
#include <sstream>

#include "WorldTest.h"
#include "core/FormatText.h"
#include "service/BotPlayers.h"
#include "service/Cities.h"
#include "world/Files.h"

namespace Ostra {
namespace {

namespace fs = std::filesystem;

class SparseTables : public WorldTest {
protected:
  SparseTables() {
    for (const auto& entry : fs::directory_iterator(fs::absolute("content")))
      if (entry.path().filename() != "tables") fs::create_symlink(entry.path(), content_ / entry.path().filename());
    fs::copy("content/tables", content_ / "tables");
  }

  void empty(const std::string& table) {
    std::string columns;
    std::getline(std::ifstream(content_ / "tables" / (table + ".tsv")), columns);
    std::ofstream(content_ / "tables" / (table + ".tsv")) << columns << '\n';
  }
  // Changes the column in the row `id`; empty: in all rows.
  void set(const std::string& table, const std::string& column, const std::string& value, std::string_view id = "") {
    std::istringstream before(*readFile(content_ / "tables" / (table + ".tsv")));
    std::ofstream after(content_ / "tables" / (table + ".tsv"));
    size_t place = 0;
    for (std::string line; std::getline(before, line);) {
      std::vector<std::string> cells = splitText(line, '\t');
      if (place == 0) {
        place = static_cast<size_t>(std::ranges::find(cells, column) - cells.begin());
        ASSERT_LT(place, cells.size()) << table << ".tsv has no column " << column;
      } else if (place < cells.size() && (id.empty() || cells[0] == id)) {
        cells[place] = value;
      }
      after << fmt::format("{}\n", fmt::join(cells, "\t"));
    }
  }

  void removeRow(const std::string& id) {  // from all tables
    for (const auto& entry : fs::directory_iterator(content_ / "tables")) {
      std::string text = *readFile(entry.path());
      const size_t start = text.find(fmt::format("\n{}\t", id));
      if (start != text.npos) std::ofstream(entry.path()) << text.erase(start, text.find('\n', start + 1) - start);
    }
  }

  const fs::path content_ = [this] {
    fs::create_directories(dataFolder() / "content");
    return dataFolder() / "content";
  }();
};

// Designers can switch features off by an empty table or by 0, or open them later. Players can still log in and raid.
TEST_F(SparseTables, PlayersCanRaidWithoutOptionalFeatures) {
  for (const char* const table : {"Match", "PVP_Limit_Battle", "QuestStage"}) empty(table);
  set("unit", "RequireHeroLevel", "99");
  set("PVE_LEVEL", "Lowestlevel", "50");
  for (const char* const often : {"RAID_SEARCHES_TO_STAGE", "RAID_WINS_TO_SPOIL"})
    set("globals", "NumberValue", "0", often);

  const GameTables tables(content_);
  ServiceDatabase database({});
  Cities cities(tables, parseJson(*readFile("content/service/cities/new.json"), "new.json"), database);
  constexpr Cities::Player kPlayer{7, 1};
  WallTime now{std::chrono::hours(24 * 365 * 50)};
  const auto send = [&](std::string_view message, std::vector<std::string> parameters = {}) {
    const JsonArray replies = cities.answer(kPlayer, {message, 0, now, "", std::move(parameters)});
    return replies.empty() ? Json() : replies.back().at("data");
  };
  send("1");
  cities.change(kPlayer, {{"level", 2}, {"instances", {{{"codename", "FeiTing"}, {"pos", {{"x", 9}, {"y", 5}}}}}}});
  for (const char* const direction : {"0", "1", "-1"}) {
    EXPECT_FALSE(send("C2S_Search_opponents", {"0", direction}).at("oppHeros").as_array().empty());
    send("C2S_Battle_Log", {"0", R"({"cmds": []})"});
    now += std::chrono::minutes(1);
    const std::string result = "cityResult:1,cityStars:3,honour:0,frames:0,won:1,gold:0,food:0,99,9,2,30";
    send("C2S_Battle_Log", {"4", writeJson({{"cmds", {{{"testData", ""}}, {{"testData", result}}}}})});
    send("C2S_Return_Home");
  }
}

TEST_F(SparseTables, BotsLiveWithoutTheHighestLevelOfTheTownHall) {
  removeRow("TownHall10");
  const GameTables tables(content_);
  const BotPlayers bots(tables, parseJson(*readFile("content/service/cities/new.json"), "new.json"));
  const StoredCity city = bots.city(BotPlayers::ofHall(10, 1));
  EXPECT_THAT(city.text(), testing::HasSubstr(R"("codename":"TownHall","level":9)"));
}

}  // namespace
}  // namespace Ostra
