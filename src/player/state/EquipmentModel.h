#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "values/Json.h"
#include "values/OrderedMap.h"
#include "world/Event.h"
#include "world/Global.h"

namespace Ostra {

class HeroData;
struct EquipmentTableItem;

struct EquipmentSpecial {
  int32_t Id = 0;
  std::string SpecialEffect;  // id of a row in the table Effect
  bool IsLock = false;
};

struct EquipmentType {
  static constexpr const char *Weapon = "1", *Horse = "2", *Book = "3", *Treasure = "4";
  static std::string GetEquipmentTypeIcon(int32_t type);  // empty if unknown
};

// A piece of equipment.
class EquipmentModel : public std::enable_shared_from_this<EquipmentModel> {
public:
  using Ptr = std::shared_ptr<EquipmentModel>;

  // FromJson reads a piece of equipment from the server's data: {"instanceId", "codeName", "level", "advanceCount",
  // "speciality"}. FromGain creates a piece that the player has just gained; `extra` may contain its specialities. If
  // the player already has a piece with this id, both functions replace it. Otherwise the caller must add the new piece
  // to the player's equipment.
  static Ptr FromJson(const Json& json, bool isNew);
  static Ptr FromGain(int64_t id, const std::string& codeName, const Json& extra, bool isNew);
  // These two functions create pieces that don't belong to the player, for example for an opponent's hero or an icon.
  static Ptr FromTable(const std::string& codeName, int32_t level, int32_t star);
  static Ptr Preview(const std::string& codeName);

  int64_t GUID = 0;
  const EquipmentTableItem* tableEquipment = nullptr;  // null: the table has no such row
  int32_t levels = 0, star = 0;
  OrderedMap<int32_t, EquipmentSpecial> EquipmentSpecialDic;
  bool isLock = false;
  int32_t BindingHeroIndex = 0;  // slot in which the hero wears it

  static Global<Event<>> OnBingdingHeroChange;

  bool IsNewGet() const;  // whether the piece has the "new" badge
  void IsNewGet(bool isNew);
  // The hero that wears the piece; null: no hero wears it.
  std::shared_ptr<HeroData> BindingHeroData() const { return bindingHeroData_.lock(); }
  void BindingHeroData(const std::shared_ptr<HeroData>& hero);

  void InitEquipmentModel(const Json& json);
  void InitEquipmentSpecial(const Json& specialities);

  // For each slot for a speciality, returns the number of stars that opens it, such as 0, 0, 2 and 4.
  std::vector<int32_t> GetAdvanceSpecialList() const;
  // Returns a stat at a level, without specialities. `level` 0: the current level.
  double CalculationEquAttrNoSpecial(std::string_view attribute, int32_t level = 0) const;

private:
  void updatePlayersEquipment();

  std::weak_ptr<HeroData> bindingHeroData_;
};

}  // namespace Ostra
