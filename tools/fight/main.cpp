// Plays battles without a window, to check stages, heroes and skills:
//
//   fight                                    all stages, four times each, with a lineup that is as strong as the stage
//   fight --strength 0.5 --tries 8 Tower_1   one stage, eight times, with a lineup that is half as strong
//   fight --heroes 1 --level 1 Exp_Mission_1_Small_1
//   fight raid --record FILE                 a raid on a city that the service finds; writes its recording
//   fight raid --log FILE                    a raid; writes the log that a client sends to the service
//   fight raid MATCH.json                    a raid from a file
//   fight replays --tries 1000               checks that replays of random raids match the raids in every step
//   fight others --level 6 --tries 7         all opponents that the service offers at this level, for seven days
//   fight strengths --tries 20 > FILE        the heroes that win half of their battles: for content/strengths.txt
//   fight heroes --tries 300                 how often each hero wins in the arena and in raids
//   fight --profile Tower_1                  one stage; also prints the time that behaviour tree leaves took
#include <charconv>
#include <map>
#include <set>

#include "core/Stopwatch.h"
#include "fight/BattleTrace.h"
#include "fight/Fight.h"
#include "fight/Heroes.h"
#include "fight/Opponents.h"
#include "fight/Player.h"
#include "fight/RandomRaid.h"
#include "fight/Strengths.h"
#include "fight/Trials.h"
#include "match/BattleState.h"
#include "record/Recorder.h"
#include "world/Files.h"

using namespace Ostra;

namespace {

constexpr int32_t kLineup = 5;

struct Wish {
  std::set<std::string> stages;  // empty: all
  bool isRaid = false, isAgainstOthers = false, isReplayed = false, isMeasured = false, areHeroesMeasured = false,
       isProfiled = false;
  std::string match, record, log;  // files
  float strength = 1;              // of the lineup; 1: as strong as the stage
  int32_t tries = 4, heroes = 0, level = 0, seed = 1;
  std::string content = "content", package = "packed";
};

template <class T>
T number(const std::string& text) {
  T value{};
  const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (fault != std::errc() || end != text.data() + text.size() || value <= 0)
    throw Error("'{}' isn't a positive number", text);
  return value;
}

struct Option {
  const char* name;
  void (*take)(Wish& wish, const std::string& value);
};
constexpr Option kOptions[] = {
    {"--strength", [](Wish& wish, const std::string& value) { wish.strength = number<float>(value); }},
    {"--tries", [](Wish& wish, const std::string& value) { wish.tries = number<int32_t>(value); }},
    {"--heroes", [](Wish& wish, const std::string& value) { wish.heroes = number<int32_t>(value); }},
    {"--level", [](Wish& wish, const std::string& value) { wish.level = number<int32_t>(value); }},
    {"--seed", [](Wish& wish, const std::string& value) { wish.seed = number<int32_t>(value); }},
    {"--record", [](Wish& wish, const std::string& value) { wish.record = value; }},
    {"--log", [](Wish& wish, const std::string& value) { wish.log = value; }},
    {"--content", [](Wish& wish, const std::string& value) { wish.content = value; }},
    {"--package", [](Wish& wish, const std::string& value) { wish.package = value; }},
};

Wish read(const std::vector<std::string>& arguments) {
  Wish wish;
  for (size_t i = 0; i < arguments.size(); ++i) {
    const std::string& argument = arguments[i];
    if (argument == "--profile") {
      wish.isProfiled = true;
    } else if (argument.starts_with("--")) {
      const auto* const option = std::ranges::find(kOptions, argument, &Option::name);
      if (option == std::end(kOptions) || i + 1 == arguments.size())
        throw Error("Unknown option '{}', or its value is missing. tools/fight/README.md shows examples.", argument);
      option->take(wish, arguments[++i]);
    } else if (argument == "raid") {
      wish.isRaid = true;
    } else if (argument == "others") {
      wish.isAgainstOthers = true;
    } else if (argument == "replays") {
      wish.isReplayed = true;
    } else if (argument == "strengths") {
      wish.isMeasured = true;
    } else if (argument == "heroes") {
      wish.areHeroesMeasured = true;
    } else if (wish.isRaid) {
      wish.match = argument;
    } else {
      wish.stages.insert(argument);
    }
  }
  return wish;
}

// Lines up heroes and returns their level. Weaker lineups have fewer heroes; stronger ones have more, and then a higher
// level. If the number of heroes isn't whole, every other battle has one hero more.
int32_t lineUp(const Wish& wish, const Trial& stage, int32_t number) {
  const Stages::TypicalLineup meant = Stages::lineupAgainst(stage.level);
  const float heroes = static_cast<float>(meant.heroes) * wish.strength + (number % 2 ? 0.5f : 0.f);
  const int32_t count = wish.heroes > 0 ? wish.heroes : std::clamp(toInt(heroes), 1, std::max(meant.heroes, kLineup));
  int32_t level = wish.level > 0 ? wish.level : meant.level;
  const auto strengthOf = [&](int32_t lineup) { return static_cast<float>(Player::lineUp(lineup, level, 3 * number)); };
  const float wanted = strengthOf(meant.heroes) * wish.strength;
  while (strengthOf(count) < wanted && wish.strength > 1) ++level;
  return level;
}

void tryStages(Player& player, const Wish& wish) {
  int32_t won = 0, tried = 0;
  for (const Trial& stage : Trial::all()) {
    if (!wish.stages.empty() && !wish.stages.contains(stage.id)) continue;
    if (stage.isLent && wish.strength != 1) continue;
    int32_t wins = 0;
    std::string tries;
    for (int32_t i = 0; i < wish.tries; ++i) {
      const int32_t level = lineUp(wish, stage, i);
      const auto [stars, seconds] = stage.fight([&] { player.step(); }, wish.seed + i);
      wins += stars > 0;
      tries += fmt::format(
          "  {} stars in {:3.0f} s{}", stars, seconds, level == stage.level ? "" : fmt::format(" (level {})", level));
    }
    fmt::print("{:<24} level {:<3} won {} of {}:{}\n", stage.id, stage.level, wins, wish.tries, tries);
    std::fflush(stdout);
    won += wins;
    tried += wish.tries;
  }
  if (tried == 0) throw Error("No stage was played. Check the id; --strength excludes stages with lent units.");
  fmt::print("Won {} of {}\n", won, tried);
}

// Returns the raid's log as a client sends it: the start of both phases, then the events.
JsonArray told() {
  Recorder& recorder = Recorder::Instance();
  recorder.RecordStringReset();
  return {Json(recorder.StartString()), Json("incityStatFlag" + recorder.StartString()), Json(recorder.RecordString()),
      Json(recorder.RandomRecordString()), Json(recorder.CityEndString())};
}

void raid(Player& player, const Wish& wish) {
  constexpr int32_t kLevel = 10;
  const std::vector<int32_t> levels(wish.heroes > 0 ? wish.heroes : kLineup, wish.level > 0 ? wish.level : kLevel);
  const std::optional<std::string> kept = wish.match.empty() ? std::nullopt : readFile(wish.match);
  if (!wish.match.empty() && !kept) throw Error("The file {} doesn't exist", wish.match);
  const Json match = kept ? parseJson(*kept, wish.match) : player.match(levels, wish.seed);
  fightForCity([&] { player.step(); }, match, wish.seed);
  const CityResult& result = Recorder::Instance().cityResult;
  fmt::print("{} stars in {:.0f} s, {} gold, {} food\n", result.CityStars, battleState().seconds(), result.PlunderGold,
      result.PlunderFood);
  if (!wish.log.empty()) replaceFile(wish.log, writeJson(told()));
  if (!wish.record.empty()) replaceFile(wish.record, Recorder::Instance().MakeJson());
}

void tryReplays(Player& player, const Wish& wish) {
  const auto step = [&] { player.step(); };
  int32_t alike = 0, skills = 0;
  std::map<std::string, int32_t> fought;
  for (int32_t number = wish.seed; number < wish.seed + wish.tries; ++number) {
    const RandomRaid raid(player.cities(), number);
    Fight fight(step);
    raid.begin(step);
    const BattleTrace then;
    fight.play(raid.drops);
    RandomRaid::reread();
    fight.replay(raid.match);
    const BattleTrace now;
    fight.play({});
    const std::string difference = then.differenceTo(now);
    if (!difference.empty()) fmt::print("raid {}, {}\n", number, difference);
    std::fflush(stdout);
    alike += difference.empty();
    skills += then.skills();
    for (const std::string& hero : then.heroes()) ++fought[hero];
  }
  fmt::print("{} of {} replays match their raids in every step; {} skills were cast\n", alike, wish.tries, skills);
  for (const auto& [hero, raids] : fought) fmt::print("{} fought in {}\n", hero, raids);
}

void meetOthers(Player& player, const Wish& wish) {
  const int32_t level = wish.level > 0 ? wish.level : 10;
  Opponents others(player, wish.seed);
  for (int32_t day = 0; day < wish.tries; ++day)
    others.day(level, wish.heroes > 0 ? wish.heroes : Stages::lineupAgainst(level).heroes);
  others.print();
}

void measure(Player& player, const Wish& wish) { printStrengths(player, wish.stages, wish.tries, wish.seed); }

void compareHeroes(Player& player, const Wish& wish) { printHeroes(player, wish.tries, wish.seed); }

}  // namespace

int main(int argc, char** argv) {
  try {
    const Wish wish = read({argv + 1, argv + argc});
    Player player({wish.content, wish.package});
    const auto play = wish.isRaid              ? raid
                      : wish.isReplayed        ? tryReplays
                      : wish.isAgainstOthers   ? meetOthers
                      : wish.isMeasured        ? measure
                      : wish.areHeroesMeasured ? compareHeroes
                                               : tryStages;
    play(player, wish);
    if (wish.isProfiled) fmt::print("{}", TestFunction::OutExcelText());
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
