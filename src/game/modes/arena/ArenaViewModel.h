#pragma once

#include "core/Singletons.h"
#include "modes/arena/ArenaListModel.h"
#include "state/BattleHooks.h"
#include "values/Event.h"
#include "viewmodels/Offer.h"

namespace Ostra {

// The arena and the drill, as their screens show them: where the player stands, and whom he can fight for a better
// place.
class ArenaViewModel : public Singleton<ArenaViewModel>, public Bindable {
public:
  ArenaViewModel();
  void read(const Json& city);  // at each login

  void ask(BattleModeType mode);  // the service, for all that follows
  Event<> OnChange;               // it has answered, or others are lined up

  std::vector<ArenaListModel> opponents(BattleModeType mode) const;
  int32_t place(BattleModeType mode) const;
  int32_t triesLeft(BattleModeType mode) const;
  std::string rules(BattleModeType mode) const;    // of the season, if there are any
  std::string prize() const;                       // of the drill, for the place that he has now
  std::string missing(BattleModeType mode) const;  // why the player can't fight now; empty: he can
  static int32_t ownStrength(BattleModeType mode);
  int32_t priceOfTry(BattleModeType mode) const;  // in gems, when none is left; 0: none is sold, or he can't pay it
  void buyTry();                                  // at the drill

  static std::vector<Offer> heroes();  // who may stand in the arena
  static int32_t places();             // how many may
  void lineUp(BattleModeType mode);    // the best heroes
  void challenge(BattleModeType mode, int64_t opponent);

  static void endArena(int32_t stars);
  static void endDrill(int32_t stars);

private:
  void handleOnNextDay() { times_ = 0; }
  void takeLadder(const std::string& answer);
  void stand(int32_t place);

  std::vector<ArenaListModel> ladder_;
  int32_t place_ = 0, times_ = 0;  // of the arena
};

}  // namespace Ostra
