#pragma once

#include <memory>
#include <string>
#include <vector>

#include "heroes/HeroData.h"
#include "state/EquipmentModel.h"
#include "values/Callback.h"
#include "values/NotNull.h"
#include "viewmodels/Offer.h"

// What heroes wear, and how it gets better, ready to be shown.
namespace Ostra {

// Where a hero leads a soldier or wears a piece of equipment.
struct HeroSlot {
  std::shared_ptr<Sprite> icon;  // what fills the slot; if it is empty, what would fit
  int32_t quality = 0, level = 0;
  bool isOpen = true, isFilled = false;
  std::string note;  // what opens it

  static std::vector<HeroSlot> ofEquipment(const NotNull<HeroData>& hero);
  static std::vector<HeroSlot> ofSoldiers(const NotNull<HeroData>& hero);
};

struct EquipmentViewModel {
  static std::shared_ptr<EquipmentModel> at(const NotNull<HeroData>& hero, int32_t slot);  // none: it is empty
  static std::vector<std::shared_ptr<EquipmentModel>> fitting(int32_t slot);  // the player's own, best first
  // Null takes the equipment off.
  static void wear(int64_t heroId, int32_t slot, const std::shared_ptr<EquipmentModel>& equipment);

  static bool isOwn(const NotNull<EquipmentModel>& equipment);
  static std::string stats(const NotNull<EquipmentModel>& equipment);

  // The next "Level" or "Star", or other specialities: "Speciality".
  static Offer step(const NotNull<EquipmentModel>& equipment, const std::string& way);
  static void raise(const NotNull<EquipmentModel>& equipment, const std::string& way, Callback<> done);

  // One for each place, the closed ones too.
  struct Speciality {
    int32_t id = 0;
    std::string effect;   // empty: there is none yet
    std::string missing;  // the stars that open the place
    bool isLocked = false;
  };
  static std::vector<Speciality> specialities(const NotNull<EquipmentModel>& equipment);
  static void refresh(const NotNull<EquipmentModel>& equipment, Callback<> done);  // all that aren't locked
  static void lock(const NotNull<EquipmentModel>& equipment, int32_t id, bool isLocked);

  // Of a place where the player himself wears armour.
  static Offer armourStep(int32_t level, int32_t stars, const std::string& way);
  // What a set gives of which it is a part; empty when it belongs to none.
  static std::string resonance(const NotNull<EquipmentModel>& equipment);
};

}  // namespace Ostra
