#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "values/Json.h"
#include "world/Event.h"

namespace Ostra {

// The criterion of a rank list. Each kind has a row in RankLists.cpp.
enum class RankKind : int32_t {
  Plunder,  // honour
  Fight,    // combat power of the attack lineup
  Level,
  Pvp,    // rank in the arena
  Rival,  // honour, but only players that can be challenged to a duel
  // The last four lists belong to events, of which one runs each week. They count gained gems, spent gems, won stars
  // and gained soldiers.
  Add,
  Cost,
  BattleStar,
  TrainUnit
};

// A hero of a listed player.
struct RankListHero {
  int64_t ID = 0;
  std::string HeroCodeName;
  int32_t HeroStar = 0, HeroLevel = 0, HeroTupoLevel = 0;
  int32_t AttackIndex = 0;  // the hero's slot in the player's lineup
};

// One player in a rank list, with rank, score and heroes.
struct RankListModel {
  int32_t Rank = 0;
  int64_t UserID = 0;
  std::string UserName;
  int32_t VipLevel = 0;
  int32_t Score = 0;  // 0 in lists without scores
  std::string title, activityTitle, head;
  bool isMyself = false;
  std::vector<RankListHero> RankHeroList;  // at most eight
};

struct RankList {
  static constexpr int32_t kNoRank = 100'000;

  std::vector<RankListModel> players;  // in order of rank; may include this client's player
  RankListModel own;                   // the entry of this client's player
  // Last known rank of this client's player; stays the same if a new list doesn't contain the player.
  int32_t ownRank = kNoRank;
  int32_t hall = 0;  // level of the player's town hall when the list was requested
};

// The rank lists, as the server sends them.
class RankLists : public Singleton<RankLists>, public CallbackReceiver {
public:
  void ask(RankKind kind);
  Event<> OnChange;  // an answer has arrived

  void read(RankKind kind, const Json& players);
  const RankList& of(RankKind kind) { return listOf(kind); }

private:
  RankList& listOf(RankKind kind);  // empty if the list was requested for another player
  std::map<RankKind, RankList> lists_;
};

}  // namespace Ostra
