#include "net/messages/Clans.h"
#include "../Handlers.h"
#include "rules/Names.h"
#include "tables/BannedWords.h"

// Clans. In the local service a clan has one member: its founder.
namespace Ostra {

namespace {

void foundClan(City& city, const C2S_Clan_Found& asked) {
  if (city.stored.find(field::kClan)) throw Refusal("The player already has a clan");
  if (!rules::isPlayerName(asked.name) || hasBannedWord(asked.name, city.tables.get<SetNameBanTableItem>()))
    throw Refusal("A clan can't be called '{}'", asked.name);
  city.pay("req_clan_found");
  city.stored[field::kClan] = {{key::kClanName, asked.name}};
}

const Handlers kClans = {foundClan};

}  // namespace
}  // namespace Ostra
