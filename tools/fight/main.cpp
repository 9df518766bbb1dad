// Plays battles without a window, to check stages, heroes and skills:
//
//   fight                                    all stages, four times each, with a lineup that just reaches the
//                                            recommended combat power
//   fight --strength 0.5 --tries 8 Tower_1   one stage, eight times, with half of the recommended combat power
//   fight --heroes 1 --level 1 Exp_Mission_1_Small_1
//   fight raid --record FILE                 a raid on a city that the service finds; writes its recording
//   fight raid --log FILE                    a raid; writes the log that a client sends to the service
//   fight raid MATCH.json                    a raid from a file
//   fight replays --tries 1000               checks that replays of random raids match the raids in every step
//   fight others --level 6 --tries 7         opponents that the service offers at this level, for seven days
//   fight strengths --tries 200 Tower_1      the levels that heroes need to win there: for content/strengths.txt
//   fight heroes --tries 300                 how often each hero wins in the arena and in raids
//   fight --profile Tower_1                  one stage; also prints the time that behaviour tree leaves took
#include <charconv>
#include <map>
#include <set>

#include "core/Stopwatch.h"
#include "fight/BattleTrace.h"
#include "fight/Fight.h"
#include "fight/HeadlessClient.h"
#include "fight/Heroes.h"
#include "fight/OpponentBattleSimulator.h"
#include "fight/RandomRaid.h"
#include "fight/StageBattles.h"
#include "fight/Strengths.h"
#include "match/BattleState.h"
#include "record/Recorder.h"
#include "world/Files.h"
#include "world/Random.h"

using namespace Ostra;

namespace {

constexpr int32_t kLineup = 5;

struct FightOptions {
  std::set<std::string> stages;  // empty: all
  bool isRaid = false, isAgainstOthers = false, isReplayed = false, isMeasured = false, areHeroesMeasured = false,
       isProfiled = false;
  std::string match, record, log;  // paths of files to read or write; empty: none
  float strength = 1;              // combat power of the lineup; 1: the recommended one
  int32_t tries = 4, heroes = 0, level = 0, seed = 1;
  std::string content = "content", package = "packed";
};

template <class T>
T number(const std::string& text) {
  T value{};
  const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (fault != std::errc() || end != text.data() + text.size() || value <= 0)
    throw Error("The option's value '{}' isn't a positive number", text);
  return value;
}

struct CommandLineOption {
  const char* name;
  void (*take)(FightOptions& options, const std::string& value);
};
constexpr CommandLineOption kOptions[] = {
    {"--strength", [](FightOptions& options, const std::string& value) { options.strength = number<float>(value); }},
    {"--tries", [](FightOptions& options, const std::string& value) { options.tries = number<int32_t>(value); }},
    {"--heroes", [](FightOptions& options, const std::string& value) { options.heroes = number<int32_t>(value); }},
    {"--level", [](FightOptions& options, const std::string& value) { options.level = number<int32_t>(value); }},
    {"--seed", [](FightOptions& options, const std::string& value) { options.seed = number<int32_t>(value); }},
    {"--record", [](FightOptions& options, const std::string& value) { options.record = value; }},
    {"--log", [](FightOptions& options, const std::string& value) { options.log = value; }},
    {"--content", [](FightOptions& options, const std::string& value) { options.content = value; }},
    {"--package", [](FightOptions& options, const std::string& value) { options.package = value; }},
};

FightOptions read(const std::vector<std::string>& arguments) {
  FightOptions options;
  for (size_t i = 0; i < arguments.size(); ++i) {
    const std::string& argument = arguments[i];
    if (argument == "--profile") {
      options.isProfiled = true;
    } else if (argument.starts_with("--")) {
      const auto* const option = std::ranges::find(kOptions, argument, &CommandLineOption::name);
      if (option == std::end(kOptions) || i + 1 == arguments.size())
        throw Error("Unknown option '{}', or its value is missing. tools/fight/README.md shows examples.", argument);
      option->take(options, arguments[++i]);
    } else if (argument == "raid") {
      options.isRaid = true;
    } else if (argument == "others") {
      options.isAgainstOthers = true;
    } else if (argument == "replays") {
      options.isReplayed = true;
    } else if (argument == "strengths") {
      options.isMeasured = true;
    } else if (argument == "heroes") {
      options.areHeroesMeasured = true;
    } else if (options.isRaid) {
      options.match = argument;
    } else {
      options.stages.insert(argument);
    }
  }
  return options;
}

// Lines up as many heroes as players usually have at this stage, and returns their level: the lowest one at which the
// lineup reaches the wanted combat power. That is the recommended one, multiplied by --strength. A weaker lineup has
// fewer heroes; if their number isn't whole, every other battle may have one hero more. If the stage recommends no
// combat power, the heroes have the level of the defenders.
int32_t lineUp(const FightOptions& options, const StageBattle& stage, int32_t number) {
  const int32_t usual = std::min(Stages::lineupAgainst(stage.level).heroes, stage.mostHeroes);
  const float heroes = static_cast<float>(usual) * std::min(options.strength, 1.f) + (number % 2 ? 0.5f : 0.f);
  const int32_t count = options.heroes > 0 ? options.heroes : std::clamp(toInt(heroes), 1, std::max(usual, 1));
  const float wanted = options.level > 0 ? 0 : static_cast<float>(stage.strength) * options.strength;
  int32_t level = options.level > 0 ? options.level : stage.strength > 0 ? 1 : stage.level;
  while (static_cast<float>(HeadlessClient::lineUp(count, level, 3 * number)) < wanted) ++level;
  return level;
}

void tryStages(HeadlessClient& client, const FightOptions& options) {
  int32_t won = 0, tried = 0;
  for (const StageBattle& stage : StageBattle::all()) {
    if (!options.stages.empty() && !options.stages.contains(stage.id)) continue;
    if (stage.isLent && options.strength != 1) continue;
    int32_t wins = 0;
    std::string tries;
    for (int32_t i = 0; i < options.tries; ++i) {
      const int32_t level = lineUp(options, stage, i);
      const auto [stars, seconds] = stage.fight([&] { client.step(); }, options.seed + i);
      wins += stars > 0;
      tries += fmt::format(
          "  {} stars in {:3.0f} s{}", stars, seconds, level == stage.level ? "" : fmt::format(" (level {})", level));
    }
    fmt::print("{:<24} level {:<3} won {} of {}:{}\n", stage.id, stage.level, wins, options.tries, tries);
    std::fflush(stdout);
    won += wins;
    tried += options.tries;
  }
  if (tried == 0) throw Error("No stage was played. Check the id; --strength excludes stages with lent units.");
  fmt::print("Won {} of {}\n", won, tried);
}

// Returns the raid's log as a client sends it: the start of the battle at the gate, the start of the battle in the
// city, the events, the random numbers, and the result.
JsonArray told() {
  Recorder& recorder = Recorder::Instance();
  recorder.RecordStringReset();
  return {Json(recorder.StartString()), Json("incityStatFlag" + recorder.StartString()), Json(recorder.RecordString()),
      Json(recorder.RandomRecordString()), Json(recorder.CityEndString())};
}

void raid(HeadlessClient& client, const FightOptions& options) {
  constexpr int32_t kLevel = 10;
  const std::vector<int32_t> levels(
      options.heroes > 0 ? options.heroes : kLineup, options.level > 0 ? options.level : kLevel);
  const std::optional<std::string> stored = options.match.empty() ? std::nullopt : readFile(options.match);
  if (!options.match.empty() && !stored) throw Error("The file {} doesn't exist", options.match);
  const Json match = stored ? parseJson(*stored, options.match) : client.match(levels, options.seed);
  playRaid([&] { client.step(); }, match, options.seed);
  const CityFightResult& result = Recorder::Instance().cityResult;
  fmt::print("{} stars in {:.0f} s, {} gold, {} food\n", result.CityStars, battleState().seconds(), result.PlunderGold,
      result.PlunderFood);
  if (!options.log.empty()) replaceFile(options.log, writeJson(told()));
  if (!options.record.empty()) replaceFile(options.record, Recorder::Instance().MakeJson());
}

// While the battles run, the frames are as irregular as on a player's computer: some run no step, others two.
void tryReplays(HeadlessClient& client, const FightOptions& options) {
  constexpr double kFrames[] = {1. / 144, 1. / 60, 1. / 60, 1. / 60, 1. / 30, 1. / 20};  // lengths in seconds
  const auto step = [&] { client.step(); };
  int32_t alike = 0, skills = 0;
  std::map<std::string, int32_t> fought;
  for (int32_t number = options.seed; number < options.seed + options.tries; ++number) {
    const RandomRaid raid(client.cities(), number);
    Random random(static_cast<uint64_t>(number));
    Fight fight([&] { client.step(kFrames[random.whole(0, static_cast<int32_t>(std::size(kFrames)))]); });
    raid.begin(step);
    const BattleTrace then;
    fight.play(raid.deployments);
    RandomRaid::reread();
    Fight(step).replay(raid.match);
    const BattleTrace now;
    fight.play({});
    const std::string difference = then.differenceTo(now);
    if (!difference.empty()) fmt::print("raid {}, {}\n", number, difference);
    std::fflush(stdout);
    alike += difference.empty();
    skills += then.skills();
    for (const std::string& hero : then.heroes()) ++fought[hero];
  }
  fmt::print("{} of {} replays match their raids in every step; {} skills were cast\n", alike, options.tries, skills);
  for (const auto& [hero, raids] : fought) fmt::print("{} fought in {}\n", hero, raids);
}

void meetOthers(HeadlessClient& client, const FightOptions& options) {
  const int32_t level = options.level > 0 ? options.level : 10;
  OpponentBattleSimulator others(client, options.seed);
  for (int32_t day = 0; day < options.tries; ++day)
    others.playDay(level, options.heroes > 0 ? options.heroes : Stages::lineupAgainst(level).heroes);
  others.print();
}

void measure(HeadlessClient& client, const FightOptions& options) {
  printStrengths(client, options.stages, options.tries, options.seed);
}

void compareHeroes(HeadlessClient& client, const FightOptions& options) {
  printHeroes(client, options.tries, options.seed);
}

}  // namespace

int main(int argc, char** argv) {
  try {
    const FightOptions options = read({argv + 1, argv + argc});
    HeadlessClient client({options.content, options.package});
    const auto play = options.isRaid              ? raid
                      : options.isReplayed        ? tryReplays
                      : options.isAgainstOthers   ? meetOthers
                      : options.isMeasured        ? measure
                      : options.areHeroesMeasured ? compareHeroes
                                                  : tryStages;
    play(client, options);
    if (options.isProfiled) fmt::print("{}", TestFunction::OutExcelText());
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
