#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "heroes/HeroData.h"
#include "state/DataDictionary.h"
#include "state/HaveMarkData.h"

namespace Ostra::GameData {

// The player's heroes by id. Change them only with these functions: they notify listeners and let the stats be computed
// again.
class PlayerHeroData : public DataDictionary<int64_t, std::shared_ptr<HeroData>>, public Singleton<PlayerHeroData> {
public:
  HaveMarkData marks;                // the kinds of heroes that the player has ever had
  Event<> OnCalculateUserHeroForce;  // for scripts: a hero is added or awakened, or gets a star

  DataOperateResult Add(const int64_t& key, std::shared_ptr<HeroData> hero) override;
  DataOperateResult Remove(const int64_t& key) override;
  DataOperateResult UpdateData(const int64_t& key, std::shared_ptr<HeroData> hero) override;
  void SetNeedUpdateAllHeroBattleProperty();

  bool CheckHousingNum(int32_t addNum) const;  // whether there is room for `addNum` more heroes
  int32_t GetSameHeroCount(const std::string& listID) const;

  // These functions log an error if the player doesn't have the hero. ChangeHeroMastery adds `num` levels. It also adds
  // `changeNum` mastery experience if the hero's level is at least MASTERY_HERO_LEVELS.
  void ChangeHeroMastery(int64_t heroId, const std::string& masteryKey, int32_t num, int32_t changeNum);
  void ChangeLevel(int64_t guid, int32_t level);  // `level`: levels to add
  void ChangeHeroLegionGrade(int64_t guid, int32_t level);
  void SetSoldier(int64_t guid, const std::shared_ptr<SoldierModel>& soldier, int32_t soldierIndex);
  void SetEquipment(int64_t guid, int32_t equipmentIndex, const std::shared_ptr<EquipmentModel>& equipment);
  void RemoveHeroEquAndUnit(int64_t guid);
  void ChangeAwakeLevel(int64_t guid, int32_t level);
  void DisPoseRebirth(int64_t guid, HeroRebirthType type);
  void AddHeroExprience(int64_t guid, const OrderedMap<std::string, int32_t>& addMap);
  // Sets the result of a random distribution of the hero's free potential, and counts it.
  void SetDrawnPotential(int64_t guid, const OrderedMap<std::string, int32_t>& drawn);
  void AddHeroFosterStair(int64_t guid, int32_t value);
  void ChangeHeroFosterState(int64_t guid, const std::vector<std::string>& keys);
  void ChangeHeroFosterState(int64_t guid, const std::string& key);
  void SetStar(int64_t guid, int32_t star);

  // These functions update the lineup status that each hero stores. They do nothing if the player doesn't have the
  // hero, or one of the two heroes. The functions for lists stop at the first hero that the player doesn't have.
  void SetLineupStatus(BattleLineupType type, int64_t guid, int32_t x, int32_t y, bool value);
  void SetAllLineupStatus(BattleLineupType type, const LineupVO& lineup);
  void SetAllLineupDownStatus(BattleLineupType type, const std::vector<LineupHero>& heroes);
  void UpdateLineupStatus(
      BattleLineupType type, int64_t upHeroID, int64_t downHeroID, int32_t x, int32_t y, int32_t attackIndex);
  void ReplaceLineup(BattleLineupType type, int64_t guid, int64_t otherGUID);

private:
  template <class Change>
  bool change(int64_t guid, const Change& change);
  static void setStatus(BattleLineupType type, HeroData& hero, Pos pos, bool value);
  static void showResonance(const HeroData& hero, const EquipmentModel& equipment);
};

}  // namespace Ostra::GameData
