#pragma once

#include "core/Singletons.h"
#include "modes/arena/ArenaListModel.h"
#include "state/BattleHooks.h"
#include "viewmodels/Offer.h"
#include "world/Event.h"

namespace Ostra {

// The data for the screens of the arena and the drill, such as the player's rank and the opponents.
class ArenaViewModel : public Singleton<ArenaViewModel>, public Bindable {
public:
  ArenaViewModel();
  void read(const Json& city);  // called at each login

  void ask(BattleModeType mode);  // requests the current data from the server
  Event<> OnChange;               // an answer has arrived, or the lineup has changed

  std::vector<ArenaListModel> opponents(BattleModeType mode) const;
  int32_t place(BattleModeType mode) const;
  int32_t triesLeft(BattleModeType mode) const;
  std::string rules(BattleModeType mode) const;    // rules of the drill's season; empty for the arena
  std::string prize() const;                       // the drill's reward for the current rank
  std::string missing(BattleModeType mode) const;  // the reason why the player can't fight now; empty: the player can
  static int32_t ownStrength(BattleModeType mode);
  // Price in gems of an extra attempt in the drill. 0: the player still has attempts, has bought the most that are
  // allowed today, or has too few gems.
  int32_t priceOfTry(BattleModeType mode) const;
  void buyTry();  // for the drill

  static std::vector<Offer> heroes();  // heroes for the arena's lineup
  static int32_t places();             // size of the arena's lineup
  void lineUp(BattleModeType mode);    // fills the lineup with the strongest heroes
  void challenge(BattleModeType mode, int64_t opponent);

  static void endArena(int32_t stars);
  static void endDrill(int32_t stars);

private:
  void handleOnNextDay() { times_ = 0; }
  void takeLadder(const std::string& answer);
  void stand(int32_t place);

  std::vector<ArenaListModel> ladder_;
  int32_t place_ = 0, times_ = 0;  // in the arena: rank, and battles fought today
};

}  // namespace Ostra
