// What players reach in a month, with the figures of the tables: with four visits a day and sixteen battles, and with
// one visit and four. Whoever changes a price or a prize looks here.
//
//   month [CONTENT]

#include <set>

#include "MadeUpPlayer.h"
#include "world/Files.h"

namespace Ostra {
namespace {

void print(const std::filesystem::path& content) {
  const GameTables tables(content);
  const Json newCity = parseJson(readFile(content / "service/cities/new.json").value(), "a new city");
  MadeUpPlayer often(tables, newCity), seldom(tables, newCity);
  const auto show = [](MadeUpPlayer& player) {
    const auto [hall, level, heroes, stage] = player.standing();
    const auto [built, raised, won] = player.today;
    return fmt::format(
        "{}, {}, level {}, stage {}; {} new, {} raised, {} won", hall, level, heroes, stage, built, raised, won);
  };
  fmt::print("Hall, city level, best six heroes, last stage; what he did that day\n\n");
  fmt::print("| day | four visits, 16 battles | one visit, 4 battles |\n| --- | --- | --- |\n");
  for (int day = 1; day <= 30; ++day) {
    often.day(4, 4);
    seldom.day(1, 4);
    if (std::set{1, 2, 3, 5, 7, 14, 21, 30}.contains(day))
      fmt::print("| {} | {} | {} |\n", day, show(often), show(seldom));
  }
}

}  // namespace
}  // namespace Ostra

int main(int argc, char** argv) {
  try {
    Ostra::print(argc > 1 ? argv[1] : "content");
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
