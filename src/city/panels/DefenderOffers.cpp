#include "panels/DefenderOffers.h"

#include "panels/HeroOffers.h"
#include "town/BuildingBuilder.h"
#include "town/BuildingObjects.h"
#include "town/CityPeople.h"
#include "ui/Screens.h"

namespace Ostra {

std::vector<Offer> DefenderOffers::heroes(int64_t relieved) {
  return HeroOffers::standIns(BattleLineupType::Defend, [relieved](const HeroData& hero) {
    if (hero.IsDefending()) return textOf("UI_Defender_There");
    return relieved == 0 && !CityPeople::IsCanPutHero() ? textOf("Panel_DriftMessage_BuildingHeroAllLimit") : "";
  });
}

void DefenderOffers::place(const std::string& tid, int64_t relieved) {
  if (!BuildingBuilder::Instance()) return;
  const int64_t hero = std::stoll(tid);
  if (relieved == 0) return CityPeople::PlaceNewHero(hero);
  if (const auto altar = BuildingObjects::Get(BuildingObjects::GetHeroBuildingId(relieved)))
    CityPeople::ReplaceHero(altar, hero);
}

const Described<DefenderOffers> kDefenderOffers = Members<&DefenderOffers::heroes, &DefenderOffers::place>{};

}  // namespace Ostra
