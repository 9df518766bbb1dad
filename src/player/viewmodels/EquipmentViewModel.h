#pragma once

#include <memory>
#include <string>
#include <vector>

#include "heroes/HeroData.h"
#include "reflection/NotNull.h"
#include "state/EquipmentModel.h"
#include "values/Callback.h"
#include "viewmodels/Offer.h"

// Equipment of heroes and its upgrades, as data for screens.
namespace Ostra {

// A slot of a hero for a soldier or a piece of equipment.
struct HeroSlot {
  std::shared_ptr<Sprite> icon;  // icon of the slot's content; if the slot is empty, the icon of the kind that fits
  int32_t quality = 0, level = 0;
  bool isOpen = true, isFilled = false;
  std::string note;  // requirement for opening the slot

  static std::vector<HeroSlot> ofEquipment(const NotNull<HeroData>& hero);
  static std::vector<HeroSlot> ofSoldiers(const NotNull<HeroData>& hero);
};

struct EquipmentViewModel {
  static std::shared_ptr<EquipmentModel> at(const NotNull<HeroData>& hero, int32_t slot);  // null: the slot is empty
  // The player's equipment for this slot, best first.
  static std::vector<std::shared_ptr<EquipmentModel>> fitting(int32_t slot);
  // If `equipment` is null, the hero takes off the equipment in this slot.
  static void wear(int64_t heroId, int32_t slot, const std::shared_ptr<EquipmentModel>& equipment);

  static bool isOwn(const NotNull<EquipmentModel>& equipment);
  static std::string stats(const NotNull<EquipmentModel>& equipment);

  // The next upgrade. `way` is "Level", "Star", or "Speciality" for new random specialities.
  static Offer step(const NotNull<EquipmentModel>& equipment, const std::string& way);
  // Requests the next upgrade if its requirements are met. An upgrade with a chance below 100 % may fail. `way` is
  // "Level" or "Star". For new specialities, call `refresh`.
  static void raise(const NotNull<EquipmentModel>& equipment, const std::string& way, Callback<> done);

  // A slot for a speciality of a piece of equipment. The slot may still be closed.
  struct Speciality {
    int32_t id = 0;
    std::string effect;   // empty: no speciality yet
    std::string missing;  // the stars that open the slot; empty: it is open
    bool isLocked = false;
  };
  static std::vector<Speciality> specialities(const NotNull<EquipmentModel>& equipment);
  // Gives each open slot a new random speciality, unless its speciality is locked.
  static void refresh(const NotNull<EquipmentModel>& equipment, Callback<> done);
  static void lock(const NotNull<EquipmentModel>& equipment, int32_t id, bool isLocked);

  // The next upgrade of one of the player's slots for armour. The slot may be empty.
  static Offer armourStep(int32_t level, int32_t stars, const std::string& way);
  // Describes the set to which the equipment belongs. Empty: it belongs to no set.
  static std::string resonance(const NotNull<EquipmentModel>& equipment);
};

}  // namespace Ostra
