#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "values/Event.h"
#include "values/Json.h"

namespace Ostra {

// What a list of the best goes by. Each has a row in RankLists.cpp.
enum class RankKind : int32_t {
  Plunder,  // honour from raids
  Fight,    // the strength of the heroes that attack
  Level,
  Pvp,    // the place in the arena
  Rival,  // honour, too: whom the player may fight in a duel
  Add,
  Cost,
  BattleStar,
  TrainUnit  // what was charged, spent, won and trained while an activity is on
};

// A hero whom a player leads.
struct RankListHero {
  int64_t ID = 0;
  std::string HeroCodeName;
  int32_t HeroStar = 0, HeroLevel = 0, HeroTupoLevel = 0;
  int32_t AttackIndex = 0;  // his place in the lineup
};

// A player among the best.
struct RankListModel {
  int32_t Rank = 0;
  int64_t UserID = 0;
  std::string UserName;
  int32_t VipLevel = 0;
  int32_t Score = 0;  // 0 where the place says it all
  std::string title, activityTitle, head;
  bool isMyself = false;
  std::vector<RankListHero> RankHeroList;  // the first eight
};

struct RankList {
  static constexpr int32_t kNoRank = 100'000;

  std::vector<RankListModel> players;  // the best first; the player, too, if he is among them
  RankListModel own;                   // as this client knows him
  int32_t ownRank = kNoRank;           // where he was last found: not every answer has him
};

// Who is how good at what, as the service says.
class RankLists : public Singleton<RankLists>, public Bindable {
public:
  void ask(RankKind kind);
  Event<> OnChange;  // it has answered

  void read(RankKind kind, const Json& players);
  const RankList& of(RankKind kind) { return lists_[kind]; }

private:
  std::map<RankKind, RankList> lists_;
};

}  // namespace Ostra
