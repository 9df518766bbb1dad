#pragma once

#include <memory>
#include <string>

#include "town/BuildingInfo.h"

namespace Ostra {

class CapsuleCollider;

struct AltarHeroOptions {
  bool startAi = false;    // true: the hero walks around; false: it stands on the altar
  bool isOutCity = false;  // the hero stands outside the city's grid: before the gate, or in a slot of a lineup
};

// Manages the villagers of the city and the heroes on their altars.
class CityPeople {
public:
  // Creates a villager. `pos` 0 to 5 selects its home. With any other value, the villager starts at the origin of the
  // world.
  static Ref<GameBattle::BaseObject> CreateBuildingPeople(const std::string& model, bool startAi, int32_t pos);
  static void AddVillagers();  // the six villagers of a city with a town hall
  // Puts a hero on an altar. If the hero is unknown, logs that and returns null.
  static Ref<GameBattle::BaseObject> CreateBuildingHero(
      Ref<BuildingInfo> altar, int64_t heroKey, const AltarHeroOptions& options = {});
  static void PlaceNewHero(int64_t heroKey);  // creates a new altar for the hero; the player then places the altar
  static void ReplaceHero(Ref<BuildingInfo> altar, int64_t heroKey);  // replaces the hero on the altar by another hero
  // Adds a collider to a hero, so that the player can tap it. `on` false: removes the collider.
  static Ref<CapsuleCollider> AddCollider(Ref<Object> object, bool on);
  // `isOpen` true: the player's hero walks around, unless it defends before the gate; false: it stands on the altar.
  static void ShenjiangAI(bool isOpen, Ref<BuildingInfo> altar);
  // These functions return whether the player can place another hero as a defender: anywhere, inside the city, or
  // before the gate.
  static bool IsCanPutHero();
  static bool IsCanPutInCityHero();
  static bool IsCanPutOutCityHero();

  // Returns the player's hero on the altar; null: the altar has none of the player's heroes.
  static std::shared_ptr<HeroData> heroOf(const BuildingInfo& altar);
  // Moves an altar from the gate's passage to the nearest free hero position before the gate, if there is one.
  static void leavePassage(BuildingInfo& altar);
  // Updates the defence lineup after the player has placed an altar. If there is no room for the hero, tells the player
  // and returns false.
  static bool placeHero(BuildingInfo& altar, const std::shared_ptr<HeroData>& hero);

private:
  static void moveToHero(Ref<BuildingInfo> altar);
};

}  // namespace Ostra
