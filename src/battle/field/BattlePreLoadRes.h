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

// Finds the models, effects and sounds that both sides of a battle need, and fills the pools of models and effects.
// Reads the scripts of the skills in advance to find out what the skills need.
class BattlePreLoadRes {
public:
  BattlePreLoadRes();  // load the skill scripts first, because the scripts name the needed assets

  void AddParticleForUI(const std::string& name, int32_t num);
  std::vector<NeedLoadAssetsItem> GetNeedLoadAssetsItems() const;

  // Creates models, effects and health bars before the battle, so that the game doesn't stutter during the battle. Call
  // it when the files are loaded. `onProgress` gets values from 0 to 1. `comFun` is called at the end.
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
