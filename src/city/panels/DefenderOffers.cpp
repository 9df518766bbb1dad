#include "panels/DefenderOffers.h"

#include <algorithm>

#include "heroes/HeroHelper.h"
#include "panels/HeroOffers.h"
#include "town/BuildingBuilder.h"
#include "town/BuildingObjects.h"
#include "ui/Screens.h"

namespace Ostra {

std::vector<Offer> DefenderOffers::heroes(int64_t relieved) {
  std::vector<Offer> offers;
  for (const std::shared_ptr<HeroData>& hero : HeroOffers::heroes()) {
    Offer offer{.tid = std::to_string(hero->GUID),
        .name = textOf(hero->NameTextID),
        .info = textOf("UI_Hall_Might", {HeroHelper::GetHeroBattleValue(*hero, BattleLineupType::Defend)}),
        .icon = iconOf(IconType::HeroIcon, hero->Icon),
        .level = hero->Level};
    if (hero->IsDefending())
      offer.missing = textOf("UI_Defender_There");
    else if (relieved == 0 && !BuildingBuilder::IsCanPutHero())
      offer.missing = textOf("Panel_DriftMessage_BuildingHeroAllLimit");
    offers.push_back(std::move(offer));
  }
  std::ranges::stable_partition(offers, [](const Offer& offer) { return offer.missing.empty(); });
  return offers;
}

void DefenderOffers::place(const std::string& tid, int64_t relieved) {
  const Ref<BuildingBuilder> builder = BuildingBuilder::Instance();
  if (!builder) return;
  const int64_t hero = std::stoll(tid);
  if (relieved == 0) return builder->PlaceNewHero(hero);
  if (const auto altar = BuildingObjects::Get(BuildingObjects::GetHeroBuildingId(relieved)))
    builder->ReplaceHero(altar, hero);
}

const Described<DefenderOffers> kDefenderOffers = Members<&DefenderOffers::heroes, &DefenderOffers::place>{};

}  // namespace Ostra
