#include "ranks/Duels.h"

#include "account/CommonMessageHandle.h"
#include "account/PlayerInfo.h"
#include "heroes/BuildingAddress.h"
#include "modes/Outings.h"
#include "net/messages/City.h"
#include "rules/Daily.h"
#include "rules/Duels.h"
#include "state/CityPropertyValueData.h"
#include "state/GameRules.h"
#include "tables/Globals.h"
#include "values/Type.h"

namespace Ostra {

namespace {

struct Visit {
  int64_t host = 0;
  int32_t ownHall = 0, triesLeft = 0;  // meanwhile the client has those of the host
};
const Global<Visit> visited;

}  // namespace

int32_t Duels::triesLeft() {
  const int32_t today =
      GameData::CityPropertyValueData::Instance().GetIntValue(CityPropertyValueType::DailyBattleCityPvpTimes);
  return rules::triesLeft(Globals::number("DUEL_DAILY_TIMES"), today);
}

int32_t Duels::honour() { return Globals::number("RAID_HONOR_WIN"); }

void Duels::challenge(int64_t player) {
  if (triesLeft() > 0) Outings::duel(player);
}

void Duels::visit(int64_t player, const std::string& from) {
  *visited = {player, GameUtility::standing().hall, triesLeft()};
  CommonMessageHandle& ways = CommonMessageHandle::Instance();
  ways.ComeBackTo = from;
  ways.RequestVisitPlayer(player, false, {});
}

bool Duels::canAttack() {
  return !PlayerInfo::Instance().IsMyCity() && visited->triesLeft > 0 &&
         rules::isWorthy(GameUtility::standing().hall, visited->ownHall);
}

// With his own heroes: what the client knows is the host's until he has come home.
void Duels::attack() {
  if (!canAttack()) return;
  BuildingAddress::townHall().ask<ServerJsonPackage>(C2S_Return_Home(), [](const ServerJsonPackage& home) {
    PlayerInfo::Instance().InitFromLoginJson(home, [] { Outings::cityBattle(visited->host); });
  });
}

const Described<Duels> kDuels =
    Members<&Duels::triesLeft, &Duels::honour, &Duels::challenge, &Duels::visit, &Duels::canAttack, &Duels::attack>{};

}  // namespace Ostra
