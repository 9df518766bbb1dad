#include "heroes/HeroAnswers.h"

#include <algorithm>

#include "heroes/FeatTalentData.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/PlayerSoldierData.h"
#include "state/CityHandOvers.h"

namespace Ostra {

void answerForHeroes() {
  cityHandOvers().heldNumber = [](ShowItemType kind) {
    if (kind == ShowItemType::Hero) return GameData::PlayerHeroData::Instance().Length();
    return kind == ShowItemType::Soldier ? GameData::PlayerSoldierData::Instance().Length() : 0;
  };
  cityHandOvers().isFeatEventUnlocked = [] { return FeatTalentData::Instance().CheckFeatEventLock().empty(); };
  cityHandOvers().isFeatLawReady = [] {
    const FeatTalentData& feats = FeatTalentData::Instance();
    return feats.FeatLawRunName.empty() &&
           std::ranges::any_of(feats.FeatLawtDic, [](const auto& law) { return law.second->CurLevel > 0; });
  };
}

}  // namespace Ostra
