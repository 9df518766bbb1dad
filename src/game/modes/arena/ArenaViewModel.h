#pragma once

#include "core/Singletons.h"
#include "modes/arena/ArenaListModel.h"
#include "state/BattleHooks.h"
#include "viewmodels/Offer.h"
#include "world/Event.h"

namespace Ostra {

// The data for the screens of the arena and the drill, such as the player's rank and the opponents.
class ArenaViewModel : public Singleton<ArenaViewModel>, public CallbackReceiver {
public:
  ArenaViewModel();
  void read(const Json& city);  // called for each city that is loaded

  void ask(BattleModeType mode);  // requests the current data from the server, if the mode is unlocked
  Event<> OnChange;               // raised after an answer to ask(), and by lineUp() and buyTry()

  std::vector<ArenaListModel> opponents(BattleModeType mode) const;
  int32_t place(BattleModeType mode) const;  // the player's rank; 0: not known yet
  int32_t triesLeft(BattleModeType mode) const;
  std::string rules(BattleModeType mode) const;    // rules of the drill's season; empty for the arena
  std::string prize() const;                       // the drill's reward for the current rank
  // The reason why the player can't fight now; empty: a fight is possible.
  std::string missing(BattleModeType mode) const;
  static int32_t ownStrength(BattleModeType mode);
  // Returns the price in gems of an extra attempt in the drill. Returns 0 if the player still has attempts, has already
  // bought the daily maximum, or has too few gems. In the arena there are no extra attempts.
  int32_t priceOfTry(BattleModeType mode) const;
  void buyTry();  // buys an extra attempt for the drill, if priceOfTry isn't 0

  // Returns all heroes. Those that the player can add to the arena's lineup come first.
  static std::vector<Offer> heroes();
  static int32_t places();  // maximum number of heroes in the arena's lineup
  // Fills the lineup with the strongest heroes. If the mode is the drill, and the client doesn't have the data of the
  // current season, only requests this data.
  void lineUp(BattleModeType mode);
  void challenge(BattleModeType mode, int64_t opponent);

  static void endArena(int32_t stars);
  static void endDrill(int32_t stars);

private:
  void handleOnNextDay() { battlesToday_ = 0; }
  void readRankList(const std::string& answer);
  void setRank(int32_t place);

  std::vector<ArenaListModel> rankList_;
  int32_t rank_ = 0, battlesToday_ = 0;  // in the arena: rank, and battles begun today
};

}  // namespace Ostra
