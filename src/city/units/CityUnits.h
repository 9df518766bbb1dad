#pragma once

#include "units/BaseObject.h"

namespace Ostra {

struct unitTableItem;

// Makes those who live in a city. They stand still until StartAI(). None, and logged, when the tables or the models
// lack one.
struct CityUnits {
  using Unit = Ref<GameBattle::BaseObject>;

  static Unit CreateDefencePeople(const std::string& clientName, vec3 pos);  // a villager
  static Unit CreateDefencePlayer(vec3 pos, bool isOutCity, const std::shared_ptr<HeroData>& hero);
  static Unit AddSoldier(vec3 pos, const std::string& unitListID);
  static const unitTableItem* SummonedBy(const BuildingData& building);  // its soldiers; none: it has none
};

}  // namespace Ostra
