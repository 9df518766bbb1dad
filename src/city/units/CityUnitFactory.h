#pragma once

#include "units/BaseObject.h"

namespace Ostra {

struct unitTableItem;

// Creates the units that live in a city. They stand still until StartAI is called. If a table row or a model is
// missing, the functions log that and return null.
struct CityUnitFactory {
  using Unit = Ref<GameBattle::BaseObject>;

  static Unit CreateDefencePeople(const std::string& clientName, vec3 pos);                          // a villager
  static Unit CreateDefencePlayer(vec3 pos, bool isOutCity, const std::shared_ptr<HeroData>& hero);  // a hero
  static Unit AddSoldier(vec3 pos, const std::string& unitListID);
  // Returns the table row of the soldiers that a building summons. Null: the building summons none.
  static const unitTableItem* SummonedBy(const BuildingData& building);
};

}  // namespace Ostra
