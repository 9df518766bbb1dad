#include "fight/OpponentBattleSimulator.h"

#include "fight/Fight.h"
#include "fight/HeadlessClient.h"
#include "match/BattleState.h"
#include "match/GameBattleHelper.h"
#include "modes/arena/ArenaListModel.h"
#include "modes/arena/ArenaScene.h"
#include "net/messages/Battles.h"
#include "net/messages/City.h"
#include "raids/PlunderScene.h"
#include "record/Recorder.h"
#include "scenes/GameSceneManager.h"
#include "state/UnlockFunctionHelper.h"

namespace Ostra {

void playRaid(const std::function<void()>& step, Json match, int32_t seed) {
  // Marks the raid as a clan battle, because the client doesn't report clan battles to the service.
  match.as_object()["sameClanFlag"] = 1;
  const auto param = GameBattleHelper::FillBattleData_PVP<PlunderSceneParam>(BattleModeType::PVP, match);
  param->RandomSeed = seed;
  Recorder::Instance().Clear();
  Recorder::Instance().matchJson = writeJson(match);
  Fight fight(step);
  fight.begin(std::make_shared<PlunderScene>(), param);
  fight.play(Fight::oneHeroPerStep());
}

namespace {

class UnreportedArenaScene : public ArenaScene {
public:
  using ArenaScene::ArenaScene;

protected:
  void onBattleOver(bool, BattleEndStyle) override {}
};

// Returns the total combat power of the heroes.
int32_t totalCombatPower(const Json& heroes) {
  int32_t all = 0;
  for (const Json& hero : heroes.as_array()) all += jsonInteger<int32_t>(hero.at("might"));
  return all;
}

Json begin(HeadlessClient& client, KvLib::GameSceneType scene, int64_t against = 0) {
  return client.ask(C2S_Battle_Begin{scene, std::to_string(against)});
}

}  // namespace

int32_t playArenaBattle(const std::function<void()>& step, const ArenaModeConfig& mode, const Json& own,
    const Json& opponent, int32_t seed) {
  const std::shared_ptr<ArenaSceneParam> param = mode.fill(true, own, opponent);
  param->IsEnterBattle = true;
  param->RandomSeed = seed;
  const auto scene = std::make_shared<UnreportedArenaScene>(mode);
  Fight fight(step);
  fight.begin(scene, param);
  fight.play(mode.startsDeployed ? std::vector<Fight::Deployment>() : Fight::oneHeroPerStep());
  return scene->IsBattleWin ? battleState().BattleStar : 0;
}

int32_t OpponentBattleSimulator::fight(
    const std::string& where, const Json& own, const Json& opponent, const std::function<int32_t()>& battle) {
  constexpr float kAlike = 1.1f;
  const auto mine = static_cast<float>(totalCombatPower(own)), theirs = static_cast<float>(totalCombatPower(opponent));
  const int32_t stars = battle();
  ResultsByStrength& row = rows_[where];
  for (WinCount* const count : {&row.all, theirs > mine * kAlike   ? &row.stronger
                                          : mine > theirs * kAlike ? &row.weaker
                                                                   : &row.alike}) {
    ++count->fought;
    count->won += stars > 0;
  }
  return stars;
}

int32_t OpponentBattleSimulator::fightCity(const std::string& where, const Json& match) {
  return fight(where, match.at("heros"), match.at("oppHeros"), [&] {
    playRaid([&] { client_.step(); }, match, ++seed_);
    return battleState().BattleStar;
  });
}

int32_t OpponentBattleSimulator::fightHeroes(const std::string& where, const ArenaModeConfig& mode, const Json& sides) {
  const Json &own = sides.at("selfArena"), &opponent = sides.at("oppArena");
  return fight(where, own.at("heros"), opponent.at("heros"),
      [&] { return playArenaBattle([&] { client_.step(); }, mode, own, opponent, ++seed_); });
}

void OpponentBattleSimulator::playDay(int32_t level, int32_t heroes) {
  client_.wakeUp(level, std::vector(heroes, level), ++seed_);
  const auto isOpen = [&](const char* function) { return UnlockFunctionHelper::IsUnlock(function, 1, level, 1); };
  if (isOpen("Button_lueduo")) raid();
  if (isOpen("Map_Expedition")) goOnExpedition();
  if (isOpen("Map_Arena")) enterArena();
  if (isOpen("Map_Drill")) drill();
}

void OpponentBattleSimulator::raid() {
  constexpr int kRaids = 5;
  for (int i = 0; i < kRaids; ++i) {
    client_.ask(C2S_Return_Home{});  // the first search after the return is free
    if (const Json match = client_.ask(C2S_Search_opponents{"0", 0}); match.as_object().contains("oppHeros"))
      fightCity("raid", match);
  }
}

void OpponentBattleSimulator::goOnExpedition() {
  constexpr int kCities = 5;
  for (int city = 1; city <= kCities; ++city) {
    const int32_t stars =
        fightCity(fmt::format("expedition {}", city), begin(client_, KvLib::GameSceneType::ExpeditionScene));
    // Reports a victory even after a defeat: otherwise the service wouldn't offer the next city.
    client_.ask(C2S_Expedition_Attack_Result{std::max(stars, 1)});
  }
}

void OpponentBattleSimulator::enterArena() {
  const ArenaModeConfig& mode = *ArenaModeConfig::of(BattleModeType::Arena);
  for (size_t i = 0; i < 5; ++i) {
    const std::vector<ArenaListModel> offered = client_.opponents();
    const int64_t opponent = offered.at(i % offered.size()).UserID;
    const int32_t stars = fightHeroes(fmt::format("arena {}", i + 1), mode, begin(client_, mode.scene, opponent));
    client_.ask(C2S_Arena_Battle_Result{opponent, stars});
  }
}

void OpponentBattleSimulator::drill() {
  constexpr int kTries = 5;
  const ArenaModeConfig& mode = *ArenaModeConfig::of(BattleModeType::Preforming);
  client_.lineUpForDrill();
  for (int i = 0; i < kTries; ++i)
    client_.ask(C2S_ArenaRank_Battle_Result{fightHeroes("drill", mode, begin(client_, mode.scene))});
}

void OpponentBattleSimulator::print() const {
  const auto told = [](const WinCount& count) {
    return count.fought == 0 ? "-" : fmt::format("{} of {}", count.won, count.fought);
  };
  constexpr const char* kLine = "{:<14}{:>12}{:>12}{:>12}{:>12}\n";
  fmt::print(kLine, "Won against", "all", "weaker", "alike", "stronger");
  for (const auto& [where, row] : rows_)
    fmt::print(kLine, where, told(row.all), told(row.weaker), told(row.alike), told(row.stronger));
}

}  // namespace Ostra
