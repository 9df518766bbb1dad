#include "viewmodels/UpgradeOffer.h"

#include <algorithm>

#include "account/PlayerInfo.h"
#include "rules/PropertyType.h"
#include "state/PlayerData.h"
#include "tables/EffectTableItem.h"
#include "tables/ExcelData.h"
#include "ui/Screens.h"

namespace Ostra {

void offerUpgrade(Offer& offer, const rules::NextUpgrade& step, int32_t ownLevel, int32_t ownStars) {
  if (!step) {
    offer.tid.clear();
    return offer.needs(false, "UI_Step_Last");
  }
  offer.costs = CostLine::of(step->price);
  if (step->chance < 1) offer.time += "  " + textOf("UI_Step_Chance", {toInt(step->chance * 100 + 0.5f)});
  offer.needs(ownStars >= step->stars, "UI_Step_Stars", {step->stars});
  offer.needs(ownLevel >= step->level, "UI_Step_Level", {step->level});
  offer.needs(player().level() >= step->cityLevel, "UI_CityOffer_Level", {step->cityLevel});
  offer.needsCosts();
}

// Rounds like the hero's details screen, except that the screen shows values below 10 with a decimal.
std::string statLine(std::string_view property, float now, float next) {
  const int32_t shown = toInt(now + 0.5f), more = toInt(next + 0.5f) - shown;
  std::string line = fmt::format("{}  {}", textOf(fmt::format("Property_{}", property)), shown);
  if (more > 0) line += fmt::format("  <color=#87FF7E>+{}</color>", more);
  return line;
}

std::string gainOf(std::string_view property, float now, float next) {
  if (next - now < 0.5f) return "";
  return fmt::format("{} <color=#87FF7E>+{:.0f}</color>　", textOf(fmt::format("Property_{}", property)), next - now);
}

std::string effectText(const std::string& effectListID) {
  const EffectTableItem* const row = ExcelData::GetEffectTableItem(effectListID);
  std::string gains;
  for (int32_t i = 0; row && i < row->AttIdCount() && !row->GetAttIdByIndex(i).empty(); ++i) {
    const bool isRate = row->GetFormulaByIndex(i) == PropertyHelper::EFFECT_FORMULA_TYPE_RATE;
    const float value = row->GetValueByIndex(i) * (isRate ? 100 : 1);
    gains += fmt::format("{} <color=#87FF7E>+{:.0f}{}</color>　", textOf("Property_" + row->GetAttIdByIndex(i)), value,
        isRate ? "%" : "");
  }
  return gains;
}

}  // namespace Ostra
