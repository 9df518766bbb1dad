#include "panels/DefenderOffers.h"

#include <algorithm>

#include "panels/HeroOffers.h"
#include "town/BuildingBuilder.h"
#include "ui/Screens.h"

namespace Ostra {

std::vector<CityOffer> DefenderOffers::heroes(Ref<BuildingInfo> altar) {
  std::vector<CityOffer> offers;
  for (const std::shared_ptr<HeroData>& hero : HeroOffers::heroes()) {
    CityOffer offer{.tid = std::to_string(hero->GUID),
        .name = textOf(hero->NameTextID),
        .icon = iconOf(IconType::HeroIcon, hero->Icon),
        .level = hero->Level};
    if (hero->IsDefense1Status() || hero->IsDefense2Status())
      offer.missing = textOf("UI_Defender_There");
    else if (!altar && !BuildingBuilder::IsCanPutHero())
      offer.missing = textOf("Panel_DriftMessage_BuildingHeroAllLimit");
    offers.push_back(std::move(offer));
  }
  std::ranges::stable_partition(offers, [](const CityOffer& offer) { return offer.missing.empty(); });
  return offers;
}

void DefenderOffers::place(const std::string& tid, Ref<BuildingInfo> altar) {
  const Ref<BuildingBuilder> builder = BuildingBuilder::Instance();
  if (!builder) return;
  const int64_t hero = std::stoll(tid);
  altar ? builder->ReplaceHero(altar, hero) : builder->PlaceNewHero(hero);
}

const Described<DefenderOffers> kDefenderOffers = {
    {"heroes", &DefenderOffers::heroes},
    {"place", &DefenderOffers::place},
};

}  // namespace Ostra
