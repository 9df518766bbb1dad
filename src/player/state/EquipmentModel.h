#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "values/Event.h"
#include "values/Json.h"
#include "values/OrderedMap.h"
#include "world/Global.h"

namespace Ostra {

class HeroData;
struct EquipmentTableItem;

struct EquipmentSpecial {
  int32_t Id = 0;
  std::string SpecialEffect;  // of the table Effect
  bool IsLock = false;
};

struct EquipmentType {
  static constexpr const char *Weapon = "1", *Horse = "2", *Book = "3", *Treasure = "4";
  static std::string GetEquipmentTypeIcon(int32_t type);  // empty for an unknown one
};

// One piece of equipment.
class EquipmentModel : public std::enable_shared_from_this<EquipmentModel> {
public:
  using Ptr = std::shared_ptr<EquipmentModel>;

  // From the server: {"instanceId", "codeName", "level", "advanceCount", "speciality"}. These two update the piece of
  // the same id that the player's store holds; adding a new one is the caller's.
  static Ptr FromJson(const Json& json, bool isNew);
  static Ptr FromGain(int64_t id, const std::string& codeName, const Json& extra, bool isNew);
  // To show one. It is nobody's.
  static Ptr FromTable(const std::string& codeName, int32_t level, int32_t star);
  static Ptr Preview(const std::string& codeName);

  int64_t GUID = 0;
  const EquipmentTableItem* tableEquipment = nullptr;  // none when the table has no such row
  int32_t levels = 0, star = 0;
  OrderedMap<int32_t, EquipmentSpecial> EquipmentSpecialDic;
  bool isLock = false;
  int32_t BindingHeroIndex = 0;  // in which place that hero wears it

  static Global<Event<>> OnBingdingHeroChange;

  bool IsNewGet() const;  // its badge
  void IsNewGet(bool isNew);
  std::shared_ptr<HeroData> BindingHeroData() const { return bindingHeroData_.lock(); }  // who wears it, or none
  void BindingHeroData(const std::shared_ptr<HeroData>& hero);

  void InitEquipmentModel(const Json& json);
  void InitEquipmentSpecial(const Json& specialities);

  // The star at which each of its places for specialities opens: 0, 1, 3, 3.
  std::vector<int32_t> GetAdvanceSpecialList() const;
  // A stat at a level, 0 for its own, without specialities.
  double CalculationEquAttrNoSpecial(std::string_view attribute, int32_t level = 0) const;

private:
  void updateStore();

  std::weak_ptr<HeroData> bindingHeroData_;
};

}  // namespace Ostra
