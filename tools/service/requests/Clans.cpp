#include "net/messages/Clans.h"
#include "../Answers.h"
#include "../Handlers.h"
#include "tables/Function_unlockTableItem.h"

// A clan has one member here: who founded it.
namespace Ostra {

namespace {

void found(City& city, const C2S_Clan_Found& asked) {
  const auto* const clans = city.tables.get<Function_unlockTableItem>().find("Button_clan");
  if (clans && city.level() < clans->City_level) throw Refusal("A clan needs player level {}", clans->City_level);
  city.building("ClanBld");
  if (city.kept.find(field::kClan)) throw Refusal("The player has a clan");
  if (!isPlayerName(asked.name)) throw Refusal("A clan can't be called '{}'", asked.name);
  city.pay("req_clan_found");
  city.kept[field::kClan] = {{"name", asked.name}};
}

const Handlers kClans = {found};

}  // namespace
}  // namespace Ostra
