#pragma once

#include <memory>
#include <string>

#include "town/BuildingInfo.h"

namespace Ostra {

class CapsuleCollider;

// Who lives in the city: villagers, and heroes on their altars.
class CityPeople {
public:
  // A villager. `pos` 0 to 5 says where he lives; with any other he stays where the world begins.
  static Ref<GameBattle::BaseObject> CreateBuildingPeople(const std::string& model, bool startAi, int32_t pos);
  static void AddVillagers();  // those around the town hall
  // Puts a hero on an altar. None, and logged, when nobody has him.
  static Ref<GameBattle::BaseObject> CreateBuildingHero(
      Ref<BuildingInfo> altar, int64_t heroKey, bool startAi, bool isOutCity);
  static void PlaceNewHero(int64_t heroKey);                             // on an altar that the player puts somewhere
  static void ReplaceHero(Ref<BuildingInfo> altar, int64_t heroKey);     // the other one goes
  static Ref<CapsuleCollider> AddCollider(Ref<Object> object, bool on);  // off: takes it away
  static void ShenjiangAI(bool isOpen, Ref<BuildingInfo> altar);         // its hero goes about; else he stands on it
  static bool IsCanPutHero();  // whether the lineup of defence has room for one more: at all, in the city, before it
  static bool IsCanPutInCityHero();
  static bool IsCanPutOutCityHero();

  static std::shared_ptr<HeroData> heroOf(const BuildingInfo& altar);  // one of the player's own; else none
  // The lineup of defence follows where the player puts an altar. False: there is no room, and nothing has changed.
  static bool placeHero(BuildingInfo& altar, const std::shared_ptr<HeroData>& hero);

private:
  static void bringToHero(Ref<BuildingInfo> altar);
};

}  // namespace Ostra
