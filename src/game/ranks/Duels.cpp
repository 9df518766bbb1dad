#include "ranks/Duels.h"

#include "account/CommonMessageHandle.h"
#include "account/PlayerInfo.h"
#include "heroes/BuildingAddress.h"
#include "modes/BattleRequests.h"
#include "net/messages/City.h"
#include "raids/Shield.h"
#include "ranks/RankLists.h"
#include "reflection/Type.h"
#include "rules/Daily.h"
#include "rules/Duels.h"
#include "state/CityPropertyValueData.h"
#include "state/GameRules.h"
#include "state/PlayerData.h"
#include "state/UnlockFunctionHelper.h"
#include "tables/Globals.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

// A visit to another player's city. `host` is the visited player, `own` the player of this client. The other members
// are saved before the visit, because during the visit the client has the data of the visited city.
struct DuelVisit {
  int64_t host = 0;
  rules::Duelist own;
  int32_t triesLeft = 0;
  WallTime shieldEnd;  // of the player's own shield
};
const Global<DuelVisit> visited;

void visitCity(int64_t player, const std::string& mission) {
  const rules::Duelist own{GameData::PlayerData::Instance().UserLongId(), GameUtility::playerProgress().hall};
  *visited = {player, own, Duels::triesLeft(), Shield::end()};
  CommonMessageHandle::Instance().RequestVisitPlayer(player, !mission.empty(), mission);
}

}  // namespace

int32_t Duels::triesLeft() {
  if (!UnlockFunctionHelper::IsUnlock("Button_paihang")) return 0;
  const int32_t today =
      GameData::CityPropertyValueData::Instance().GetIntValue(CityPropertyValueType::DailyBattleCityPvpTimes);
  return rules::triesLeft(Globals::number("DUEL_DAILY_TIMES"), today);
}

int32_t Duels::honour() { return Globals::number("RAID_HONOR_WIN"); }

void Duels::challenge(int64_t player) {
  if (triesLeft() <= 0) return;
  // The listed opponents suit the level that the town hall had at the request.
  RankLists& lists = RankLists::Instance();
  if (lists.of(RankKind::Rival).hall != GameUtility::playerProgress().hall) return lists.ask(RankKind::Rival);
  BattleRequests::duel(player);
}

void Duels::visit(int64_t player, const std::string& from) {
  CommonMessageHandle::Instance().ComeBackTo = from;
  visitCity(player, {});
}

void Duels::visitFor(const std::string& mission, int64_t player) { visitCity(player, mission); }

int64_t Duels::host() { return visited->host; }

bool Duels::canAttack() {
  return !PlayerInfo::Instance().IsMyCity() && visited->triesLeft > 0 &&
         rules::mayDuel(visited->own, {visited->host, GameUtility::playerProgress().hall});
}

namespace {

// First loads the player's own city, because the client still has the heroes of the visited city.
void attackVisitedCity() {
  const rules::Duelist host{visited->host, GameUtility::playerProgress().hall};
  BuildingAddress::townHall().ask<ServerJsonPackage>(C2S_Return_Home(), [host](const ServerJsonPackage& home) {
    PlayerInfo::Instance().InitFromLoginJson(home, [host] {
      // The upgrade of the player's own town hall may have ended during the visit.
      if (!rules::mayDuel({visited->own.id, GameUtility::playerProgress().hall}, host))
        return screens().Alert(textOf("UI_Duel_Title"), textOf("UI_Duel_TooWeak"),
            [] { CommonMessageHandle::Instance().SendOnC2S_Return_Home(); });
      BattleRequests::cityBattle(host.id, CommonMessageHandle::Instance().selectMissonListId());
    });
  });
}

}  // namespace

void Duels::attack() {
  if (canAttack()) Shield::confirmAttack(&attackVisitedCity, visited->shieldEnd);
}

const MemberTable<Duels> kDuels = Members<&Duels::triesLeft, &Duels::honour, &Duels::challenge, &Duels::visit,
    &Duels::visitFor, &Duels::host, &Duels::canAttack, &Duels::attack>{};

}  // namespace Ostra
