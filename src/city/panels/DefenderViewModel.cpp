#include "panels/DefenderViewModel.h"

#include "town/BuildingBuilder.h"
#include "town/BuildingObjects.h"
#include "town/CityPeople.h"
#include "ui/Screens.h"
#include "viewmodels/HeroViewModel.h"

namespace Ostra {

std::vector<Offer> DefenderViewModel::heroes(int64_t relieved) {
  return HeroViewModel::standIns(BattleLineupType::Defend, [relieved](const HeroData& hero) {
    if (hero.IsDefending()) return textOf("UI_Defender_There");
    return relieved == 0 && !CityPeople::IsCanPutHero() ? textOf("Panel_DriftMessage_BuildingHeroAllLimit") : "";
  });
}

void DefenderViewModel::place(const std::string& tid, int64_t relieved) {
  if (!BuildingBuilder::Instance()) return;
  const int64_t hero = std::stoll(tid);
  if (relieved == 0) return CityPeople::PlaceNewHero(hero);
  if (const auto altar = BuildingObjects::Get(BuildingObjects::GetHeroBuildingId(relieved)))
    CityPeople::ReplaceHero(altar, hero);
}

const MemberTable<DefenderViewModel> kDefenderViewModel =
    Members<&DefenderViewModel::heroes, &DefenderViewModel::place>{};

}  // namespace Ostra
