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

// Finds and loads the models, effects and sounds of both sides before a battle. The scripts of their skills tell which
// assets are needed.
class BattlePreLoadRes {
public:
  BattlePreLoadRes();  // reads BattleData; the scripts must be loaded

  void AddParticleForUI(const std::string& name, int32_t num);
  std::vector<NeedLoadAssetsItem> GetNeedLoadAssetsItems() const;

  // Call it when the files are loaded. It fills the pools with copies of effects and with models for all expected
  // units, so that the battle needn't create them. Dead units return their models. The pools end with the scene. The
  // work is spread over several frames; onProgress gets values up to 1.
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
