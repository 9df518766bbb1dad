#include "viewmodels/BuildingFacts.h"

#include "buildings/BuildGroups.h"
#include "buildings/BuildingData.h"
#include "buildings/ProducedResource.h"
#include "core/Session.h"
#include "rules/Buildings.h"
#include "state/GameRules.h"
#include "tables/EffectTableItem.h"
#include "tables/ExcelData.h"
#include "tables/Globals.h"
#include "tables/buildingsTableItem.h"
#include "tables/townhall_levelsTableItem.h"
#include "ui/Screens.h"
#include "ui/widgets/NumHelper.h"

namespace Ostra {

namespace {

using BuildingRow = buildingsTableItem;

std::string percent(float part) { return fmt::format("{:.0f}%", part * 100); }
std::string number(float value) { return NumHelper::ToNumberString(toInt(value + 0.5f)); }

struct DisplayedStat {
  const char* textId;
  float (*of)(const BuildingRow& row);
  std::string (*write)(float value) = &number;
};

template <auto kColumn>
float column(const BuildingRow& row) {
  return static_cast<float>(row.*kColumn);
}

// The stats of a building in the order of display, behind its output. A stat is left out if it is 0 at the current and
// at the next level.
constexpr DisplayedStat kStats[] = {
    {"UI_BuildingInfo_03", &column<&BuildingRow::ResourceMax>},
    {"UI_BuildingInfo_Gold", &column<&BuildingRow::MaxMoney>},
    {"UI_BuildingInfo_Food", &column<&BuildingRow::MaxFood>},
    {"UI_BuildingInfo_Draft", &column<&BuildingRow::DraftTimeRate>, &percent},
    {"UI_BuildingInfo_Spoil", &column<&BuildingRow::SpoilTimeRate>, &percent},
    {"Property_SecondAttack", &column<&BuildingRow::SecondAttack>},
    {"Property_AttackDistance", &column<&BuildingRow::AttackDistance>},
    {"UI_BuildingInfo_01", &column<&BuildingRow::MaxHP>},
};

void add(std::vector<BuildingFact>& facts, const char* textId, std::string now, std::string next) {
  if (next == now) next.clear();
  facts.push_back({.name = textOf(textId), .now = std::move(now), .next = std::move(next)});
}

const townhall_levelsTableItem* hallAt(int32_t level) {
  return ExcelData::Gettownhall_levelsTableItem(std::to_string(level));
}

// Adds what a mine or a farm really produces in an hour, with all bonuses that are active now.
void addOutput(std::vector<BuildingFact>& facts, const BuildingData& record, const BuildingRow& next) {
  const auto output = [&](const BuildingRow& row) {
    // The player's bonuses don't apply to the city of another player.
    return NumHelper::ToNumberString(
        session().isMyCity ? rules::hourlyOutput(row.ResourcePerHour, speedUpRate(record), productionBonus())
                           : row.ResourcePerHour);
  };
  if (record.staticBuild->ResourcePerHour > 0)
    add(facts, "UI_BuildingInfo_02", output(*record.staticBuild), output(next));
}

// Adds how the gate helps the city's defence. No attacker fights the gate itself.
void addGate(std::vector<BuildingFact>& facts, const BuildingRow& row, const BuildingRow& next) {
  const EffectTableItem* const effect = ExcelData::GetEffectTableItem(Globals::text("GATE_BUFF_EFFECT"));
  const auto life = [&](const BuildingRow& gate) {
    return "+" + percent(effect ? effect->Value1 * static_cast<float>(gate.Level) : 0);
  };
  add(facts, "UI_BuildingInfo_GateLife", life(row), life(next));
}

}  // namespace

std::vector<BuildingFact> BuildingFact::of(const NotNull<BuildingData>& record) {
  std::vector<BuildingFact> facts;
  if (!record || !record->staticBuild) return facts;
  const BuildingRow &row = *record->staticBuild, &next = record->nextBdData ? *record->nextBdData : row;
  // For the town hall, also shows how many heroes can defend the city.
  if (row.Group == "TownHall")
    if (const auto *now = hallAt(row.Level), *then = hallAt(next.Level); now && then)
      add(facts, "UI_BuildingInfo_Defenders", std::to_string(now->DefenceAllHeroNum),
          std::to_string(then->DefenceAllHeroNum));
  addOutput(facts, *record, next);
  if (row.Group == BuildGroupType::Gate) {
    addGate(facts, row, next);
    return facts;
  }
  for (const DisplayedStat& stat : kStats)
    if (stat.of(row) > 0 || stat.of(next) > 0)
      add(facts, stat.textId, stat.write(stat.of(row)), stat.write(stat.of(next)));
  return facts;
}

std::vector<BuildingFact> BuildingFact::unlocked(const NotNull<BuildingData>& record) {
  if (!record || !record->staticBuild || record->staticBuild->Group != "TownHall") return {};
  return broughtBy(record->level + 1);
}

std::vector<BuildingFact> BuildingFact::broughtBy(int32_t hallLevel) {
  std::vector<BuildingFact> more;
  const auto *now = hallAt(hallLevel - 1), *next = hallAt(hallLevel);
  if (!now || !next) return more;
  const auto most = [](const townhall_levelsTableItem& hall, const BuildingRow& row) {
    const Value value = hall.GetValue(row.NumType);
    return value.is<int32_t>() ? value.as<int32_t>() : 0;
  };
  for (const BuildingRow& row : ExcelData::GetbuildingsDic())
    if (const int32_t added = rules::isInShop(row) ? most(*next, row) - most(*now, row) : 0; added > 0)
      more.push_back({.name = textOf(row.NameTextID),
          .now = fmt::format("+{}", added),
          .icon = iconOf(IconType::BuildingIcon, std::string(row.HudIcon))});
  return more;
}

const MemberTable<BuildingFact> kBuildingFact = Members<&BuildingFact::name, &BuildingFact::now, &BuildingFact::next,
    &BuildingFact::icon, &BuildingFact::of, &BuildingFact::unlocked, &BuildingFact::broughtBy>{};

}  // namespace Ostra
