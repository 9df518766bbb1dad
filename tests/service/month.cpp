// Prints what players reach in a month with the current tables. Run it after changing a price or a reward.
//
//   month [CONTENT]
//
// After changing a stage, a hero or the cities for raids, run `tools/measure-strengths` first.

#include <set>

#include "SimulatedPlayer.h"
#include "world/Files.h"

namespace Ostra {
namespace {

using std::chrono::minutes;

std::string told(minutes time) {
  constexpr minutes kDay = std::chrono::days(1), kHour = std::chrono::hours(1);
  if (time < kHour) return fmt::format("{} min", time.count());
  const auto in = [&](minutes unit) { return static_cast<double>(time.count()) / static_cast<double>(unit.count()); };
  return time < 2 * kDay ? fmt::format("{:.1f} h", in(kHour)) : fmt::format("{:.1f} days", in(kDay));
}

std::string told(const std::map<int, minutes>& times) {
  std::string text;
  for (const auto& [number, time] : times) text += fmt::format(" {}: {},", number, told(time));
  if (!text.empty()) text.pop_back();
  return text;
}

// Returns the longest time that the player needed for one stage.
std::string longestStay(const std::map<int, minutes>& stages) {
  minutes last{0}, longest{0};
  int where = 0;
  for (const auto& [stage, time] : stages) {
    if (time - last > longest) {
      longest = time - last;
      where = stage;
    }
    last = time;
  }
  return fmt::format("{} before the {}th", told(longest), where);
}

void print(const std::filesystem::path& content) {
  const GameTables tables(content);
  const Json newCity = parseJson(readFile(content / "service/cities/new.json").value(), "a new city");
  const WinningLevels strengths(content / "strengths.txt");
  constexpr struct {
    const char* who;
    SimulatedPlayer::Habits habits;
  } kPlayers[] = {
      {"Four visits a day, ten raids", {.visits = 4}},
      {"Four visits a day, no raids", {.visits = 4, .isRaider = false}},
      {"One visit a day, ten raids", {.visits = 1}},
  };
  for (const auto& [who, habits] : kPlayers) {
    SimulatedPlayer player(tables, newCity, strengths, habits);
    fmt::print("\n{}\n\n", who);
    fmt::print(
        "| day | level of town hall, city | level, maximum number of heroes | stages won | gold | food | "
        "upgrades without enough gold, food | possible upgrades | buildings built, upgraded, battles won, raids |\n"
        "| --- | --- | --- | --- | --- | --- | --- | --- | --- |\n");
    for (int day = 1; day <= 30; ++day) {
      player.day();
      if (!std::set{1, 2, 3, 5, 7, 8, 11, 14, 17, 21, 25, 30}.contains(day)) continue;
      const auto [hall, level, heroes, stage] = player.progress();
      const SimulatedPlayer::DayStats& today = player.today;
      fmt::print("| {} | {}, {} | {}, {} | {} | {} | {} | {}, {} | {} | {}, {}, {}, {} |\n", day, hall, level, heroes,
          player.maxHeroes(), stage, player.held("gold"), player.held("food"), today.lackedGold, today.lackedFood,
          player.openUpgrades(), today.built, today.upgraded, today.won, today.raids);
      std::fflush(stdout);
    }
    fmt::print("\nTown halls:{}\nStages:{}\nLongest at one stage: {}\nWaited in the first hour: {} min\n",
        told(player.halls), told(player.stages), longestStay(player.stages), player.waited.count());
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
