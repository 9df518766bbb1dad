#pragma once

#include <memory>
#include <string>
#include <vector>

#include "heroes/HeroData.h"
#include "offers/Offer.h"
#include "state/EquipmentModel.h"
#include "values/Callback.h"
#include "values/Given.h"

// What heroes wear, and how it gets better, ready to be shown.
namespace Ostra {

// Where a hero leads a soldier or wears a piece of equipment.
struct HeroPlace {
  std::shared_ptr<Sprite> icon;  // of who or what is there, or else would fit
  int32_t quality = 0, level = 0;
  bool isOpen = true, isFilled = false;
  std::string note;  // what opens it

  static std::vector<HeroPlace> ofEquipment(const Given<HeroData>& hero);
  static std::vector<HeroPlace> ofSoldiers(const Given<HeroData>& hero);
};

struct EquipmentOffers {
  static std::shared_ptr<EquipmentModel> at(const Given<HeroData>& hero, int32_t slot);  // none: it is empty
  static std::vector<std::shared_ptr<EquipmentModel>> fitting(
      int32_t slot);  // what the player has for it, the best first
  static void wear(
      int64_t heroId, int32_t slot, const std::shared_ptr<EquipmentModel>& equipment);  // none: takes it off

  static bool isOwn(const Given<EquipmentModel>& equipment);
  static std::string stats(const Given<EquipmentModel>& equipment);

  // The next "Level" or "Star", or other specialities: "Speciality".
  static Offer step(const Given<EquipmentModel>& equipment, const std::string& way);
  static void raise(const Given<EquipmentModel>& equipment, const std::string& way, Callback<> done);

  // One for each place, the closed ones too.
  struct Speciality {
    int32_t id = 0;
    std::string effect;   // empty: there is none yet
    std::string missing;  // the stars that open the place
    bool isLocked = false;
  };
  static std::vector<Speciality> specialities(const Given<EquipmentModel>& equipment);
  static void refresh(const Given<EquipmentModel>& equipment, Callback<> done);  // all that aren't locked
  static void lock(const Given<EquipmentModel>& equipment, int32_t id, bool isLocked);

  // Of a place where the player himself wears armour.
  static Offer armourStep(int32_t level, int32_t stars, const std::string& way);
  // What a set gives of which it is a part; empty when it belongs to none.
  static std::string resonance(const Given<EquipmentModel>& equipment);
};

}  // namespace Ostra
