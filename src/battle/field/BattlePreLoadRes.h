#pragma once

#include <map>
#include <string>
#include <vector>

#include "assets/AssetType.h"
#include "match/NeededAssets.h"
#include "objects/Routine.h"
#include "values/Callback.h"

namespace Ostra {

class BuildingData;
class HeroData;
class SoldierModel;
struct unitTableItem;

// What a battle will show, made ready behind the clouds: models, effects and sounds of both sides, as their skills
// tell.
class BattlePreLoadRes {
public:
  BattlePreLoadRes();  // looks at the sides of BattleData. Their scripts are there.

  void AddParticleForUI(const std::string& name, int32_t num);
  std::vector<NeedLoadAssetsItem> GetNeedLoadAssetsItems() const;

  // Once these are loaded: copies of what comes in numbers, and bodies of all who are expected, so that nothing has to
  // be made in the fight. Who has fallen gives his back. They go with the scene. A part of a frame at a time; says how
  // far it is, up to 1.
  Routine Load(Callback<float> onProgress, Callback<> comFun) const;

private:
  using Counts = NeededAssets::Counts;

  void addHero(HeroData& hero);
  void addSoldier(const unitTableItem& unit, int32_t number);
  void addSummoned(std::string_view summonId);
  void addBuilding(const BuildingData& building);
  void addSkill(std::string_view row);
  void addSkill(const std::string& id, int32_t level);
  void addSounds(std::string_view codeName);

  std::vector<std::string> skills_;
  Counts heroes_, units_, buildings_, ruins_, effects_, effectsForUI_, sounds_, voices_;
};

}  // namespace Ostra
