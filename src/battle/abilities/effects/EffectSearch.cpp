#include "abilities/Effect.h"
#include "abilities/EffectManager.h"
#include "abilities/UnitManager.h"

// Effects that find units or places, and run another effect on each of them. The searches for units use the same effect
// object for all units. So if that effect takes several steps, it only acts on the last unit.
namespace Ostra::GameLib::KvUnit {

using namespace KvLisp;

namespace {

// Enlarges the area with each run, if the search is repeated by an EffectPeriodic.
std::shared_ptr<GameLib::Area> grown(const DynamicScriptOption<std::shared_ptr<GameLib::Area>>& area,
    float changeRadius, const BuiltinCallContext& written, Context& context) {
  std::shared_ptr<GameLib::Area> now = area(written, context).value_or(nullptr);
  const auto* const run = changeRadius != 0 ? as<FloatNode>(context.Find("PeriodCount")) : nullptr;
  if (now && run) now->grow(changeRadius * run->Value);
  return now;
}

}  // namespace

// Runs an effect on all matching units: (EffectSearchUnit {:Camp "Enemy" :Area '(CircleArea 3.0 Unit.Position) :Effect
// (EffectDamage {})})
class EffectSearchUnit final : public Effect {
public:
  std::string Camp, UnitType, CountryType;
  float ChangeRadius = 0;
  DynamicScriptOption<std::shared_ptr<GameLib::Area>> Area;
  std::shared_ptr<Effect> applyEffect;

protected:
  void OnExec(Context& context) override {
    const auto area = grown(Area, ChangeRadius, scriptCall(), context);
    if (Area && !area) return;
    // The centre (0, 0, 0) means that the unit at the centre has left the battle.
    if (area && area->AreaType == AreaType::Cirlcle && area->Position == vec3(0)) return;
    for (const Ref<Unit>& unit : UnitManager::GetSceneUnits(*SrcUnit, Camp, UnitType, CountryType, area.get(), ""))
      run(applyEffect, unit);
  }
};
const EffectFactory<EffectSearchUnit> kEffectSearchUnit{
    "EffectSearchUnit", {
                            {":Camp", &EffectSearchUnit::Camp, "Target Enemy Self All"},
                            {":UnitType", &EffectSearchUnit::UnitType, kUnitTypes},
                            {":Country", &EffectSearchUnit::CountryType, kCountries},
                            {":ChangeRadius", &EffectSearchUnit::ChangeRadius},
                            {":Area", &EffectSearchUnit::Area},
                            {":Effect", &EffectSearchUnit::applyEffect, kRequired},
                        }};

// Runs an effect on a limited number of units. Takes the units that the first search finds, and continues with the next
// search until there are enough: (EffectSearchNumberUnit {:Number 2 :SortType "HPUp" :SearchTuple [[[":Camp" "Self"]
// [":UnitType" "Hero"]]] :Effect ...})
class EffectSearchNumberUnit final : public Effect {
public:
  int32_t SearchNumber = 0;
  std::string SortType;
  // Each search is a list of pairs, such as [":Camp" "Self"].
  std::vector<std::vector<std::vector<std::string>>> SearchTuples;
  float ChangeRadius = 0;
  DynamicScriptOption<std::shared_ptr<GameLib::Area>> Area;
  std::shared_ptr<Effect> ApplyEffect;

protected:
  void OnExec(Context& context) override {
    const auto area = grown(Area, ChangeRadius, scriptCall(), context);
    if (Area && !area) return;
    for (const Ref<Unit>& unit : select(area.get())) run(ApplyEffect, unit);
  }

private:
  // Returns at least one unit if any unit matches, even if SearchNumber is 0.
  std::vector<Ref<Unit>> select(const GameLib::Area* area) const {
    std::vector<Ref<Unit>> selected;
    for (const auto& tuple : SearchTuples) {
      const auto word = [&](std::string_view key) {
        std::string found;
        for (const auto& pair : tuple)
          if (pair.size() == 2 && pair[0] == key) found = pair[1];
        return found;
      };
      for (const Ref<Unit>& unit :
          UnitManager::GetSceneUnits(*SrcUnit, word(":Camp"), word(":UnitType"), word(":Country"), area, SortType)) {
        selected.push_back(unit);
        if (static_cast<int32_t>(selected.size()) >= SearchNumber) return selected;
      }
    }
    return selected;
  }
};
const EffectFactory<EffectSearchNumberUnit> kEffectSearchNumberUnit{
    "EffectSearchNumberUnit", {
                                  {":Number", &EffectSearchNumberUnit::SearchNumber},
                                  {":SortType", &EffectSearchNumberUnit::SortType, kSortTypes},
                                  {":SearchTuple", &EffectSearchNumberUnit::SearchTuples, kRequired},
                                  {":ChangeRadius", &EffectSearchNumberUnit::ChangeRadius},
                                  {":Area", &EffectSearchNumberUnit::Area},
                                  {":Effect", &EffectSearchNumberUnit::ApplyEffect, kRequired},
                              }};

// Runs an effect at random places in an area: (EffectRandomPostion {:Number 3 :Area '(CircleArea 2.0
// SelectArea.Position) :Effect "Spark"}). If the effect is given by its name, a new effect is created for each place.
class EffectRandomPostion final : public Effect {
public:
  int32_t Number = 0;
  DynamicScriptOption<std::shared_ptr<GameLib::Area>> Area;
  DynamicScriptOption<ScriptEffectOrName> effect;

protected:
  void OnExec(Context& context) override {
    const auto area = Area(scriptCall(), context).value_or(nullptr);
    const auto applied = effect(scriptCall(), context);
    if (!area || !applied) return;
    for (const Ref<Unit>& place : UnitManager::GetRandomPostion(Number, *area, *SrcUnit))
      run(applied->effect
              ? applied->effect
              : EffectManager::Inst().CreateEffect(applied->name, EffectContext, ability().get(), SrcUnit.get()),
          place);
  }
};
const EffectFactory<EffectRandomPostion> kEffectRandomPostion{
    "EffectRandomPostion", {
                               {":Number", &EffectRandomPostion::Number, kRequired},
                               {":Area", &EffectRandomPostion::Area, kRequired},
                               {":Effect", &EffectRandomPostion::effect, kRequired},
                           }};

}  // namespace Ostra::GameLib::KvUnit
