#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "heroes/BattleUnitModel.h"
#include "rules/Lineup.h"
#include "values/OrderedMap.h"

namespace Ostra {

class BattleCallUnitData;
class EquipmentModel;
class SoldierModel;
struct EnemyHeroTableItem;
struct hero_advanceTableItem;
struct heroTableItem;

enum class HeroFromType : int32_t {
  Other,  // a hero without stats computed by the client, such as another player's hero
  My,
  PVE  // from the table EnemyHero: preset enemies, and the player's heroes in the first battle
};

enum class HeroRebirthType : int32_t { LevelRebirth, FosterRebirth, MasteryRebirth, ExperienceRebirth, TupoRebirth };

struct MasteryVO {
  int32_t level = 0;
};

// The values of the column `Forces` in the table hero.
struct ForcesType {
  static constexpr const char *None = "0", *Wei = "1", *Su = "2", *Wu = "3", *Qun = "4";
};
// Names of old careers, which nothing uses. The column `HeroCareer` in the table hero refers to the table Career.
struct CareerType {
  static constexpr const char *JianShi = "1", *KuangZhan = "2", *DunZhan = "3", *PiaoQi = "4", *TieQi = "5",
                              *CiKe = "6", *LieShou = "7", *ZhiZhe = "8", *GuiMou = "9", *XianZhe = "10";
};

// A hero with its level, skills, soldiers and equipment. HeroDataHelper creates heroes. The player's heroes are in
// PlayerHeroData: change them there, so that listeners are notified and the stats are computed again.
class HeroData : public std::enable_shared_from_this<HeroData> {
public:
  static constexpr size_t kSlots = 5;  // number of slots for soldiers, and for equipment

  HeroData();
  HeroData(const HeroData&) = delete;
  ~HeroData();

  int64_t GUID = 0;
  HeroFromType From = {};
  // Number of random distributions of the hero's potential that the player has paid for since it was last reset.
  int32_t RefreshPotentialCount = 0;
  OrderedMap<std::string, int32_t> potentialMap;  // points of potential that each stat has
  // Points of potential from the last random distribution, by stat, until the player accepts or refuses them.
  OrderedMap<std::string, int32_t> drawnPotential;
  int32_t fosterStair = 0;
  OrderedMap<std::string, bool> fosterSlot;  // keys "1" to "5"; true: the slot is filled
  OrderedMap<std::string, MasteryVO> masteryMap;
  int32_t masteryExp = 0;
  std::string codeName;
  int32_t PosX = 0, PosY = 0;
  int32_t Exp = 0, Level = 0;
  int32_t tupoCount = 0;  // number of breakthroughs
  int32_t Star = 0;
  int32_t AwakenCount = 0;
  bool IsLocked = false;
  int32_t AppearTime = 0;
  int32_t NormalSkillsLevel = 0, PassiveSkillsLevel = 0, ActiveSkillsLevel = 0;
  int32_t ExtraSkillsLevel = 0;  // -1: the hero can't use its extra skill
  std::array<std::shared_ptr<SoldierModel>, kSlots> AddditionSoldier;
  std::array<std::shared_ptr<EquipmentModel>, kSlots> EquipmentIds;

  // The lineups that the hero is in. 1: it is in the lineup, 0: it isn't. defense1Status: the hero defends the city,
  // inside or in front of it. defense2Status: it defends in front of the city.
  int32_t attackStatus = 0, defense1Status = 0, defense2Status = 0, arenaStatus = 0;
  bool IsGuideUse = false;    // lent by a stage; hidden until the battle introduces it
  bool IsHelpBattle = false;  // lent by a stage; its card is marked as a helper
  int32_t AddPartyTimes = 0;
  int32_t LegionStatus = 0, LegionGrade = 1, TreasureHuntStatus = 0;

  // Only for heroes from the table EnemyHero: preset enemies, and the player's heroes in the first battle.
  OrderedMap<std::string, std::vector<std::string>> enemyHeroPreciousStoneDic;  // gems by group of slots
  std::string enemyHeroPreciousStoneGongmingListID;
  const Ostra::EnemyHeroTableItem* EnemyHeroTableItem = nullptr;
  std::string EnemyHeroListID;

  // The hero's rows in the tables. A preset enemy has a changed copy of the hero's row, which `ownRow` keeps alive.
  const Ostra::heroTableItem* heroTableItem = nullptr;
  const hero_advanceTableItem* tab_advance = nullptr;
  std::shared_ptr<const Ostra::heroTableItem> ownRow;

  // Copies of columns of the hero's row.
  std::string ListID, NameTextID, Icon, Model, NormalSkills, ActiveSkills, ExtraSkills, PassiveSkills;
  int32_t UnitType = 0, SearchInterval = 0, Healing = 0, JumpDown = 0, Quality = 0, HeroCareer = 0, HeroType = 0,
          Forces = 0;
  int32_t MyInnerType = 0, MyOutsiderType = 0, EnemyInnerType = 0, EnemyOutsiderType = 0;
  int32_t LikeType = 0, Like1 = 0, Like2 = 0, Like3 = 0;
  float EnemyInnerAlertDistance = 0, ModelRadius = 0, Distance_Revise = 0;
  bool PassiveSkillsReplace = false;
  float ScaleNum = -1;  // scale of the hero's model; -1: unchanged

  bool IsAwake() const { return AwakenCount > 0; }
  int32_t EquNum() const;  // number of equipment slots that the hero can unlock in total
  bool IsMastery() const;
  bool IsPotential() const;
  int32_t UnitNum() const;
  bool IsAttackStatus() const { return attackStatus == 1; }
  bool IsDefense1Status() const { return defense1Status == 1; }
  bool IsDefense2Status() const { return defense2Status == 1; }
  bool IsDefending() const { return IsDefense1Status() || IsDefense2Status(); }
  // Whether the hero defends in front of the gate. The service only sends `defense1Status`, so the cell decides, too.
  bool DefendsBeforeGate() const {
    return IsDefense2Status() || (IsDefense1Status() && rules::isBeforeGate({PosX, PosY}));
  }
  bool IsArenaStatus() const { return arenaStatus == 1; }
  // Returns true if LegionStatus is 0. The name says the opposite.
  bool IsLegionStatus() const { return LegionStatus == 0; }
  bool IsTreasureHuntStatus() const { return TreasureHuntStatus == 1; }
  BattleCallUnitData& HeroCallUnitData();  // the units that the hero summons in a battle
  int32_t FormationIndex() const { return PosX; }
  // A hero that defends in front of the city must have an index from 1 to 5. For any other index, the function sets the
  // index 1 and throws.
  void FormationIndex(int32_t index);

  void SetAttackStatus(bool value);
  void SetDefenseStatus(bool value);
  void SetArenaStatus(bool value);
  void SetLegionnStatus(bool value) { LegionStatus = value ? 1 : 0; }
  void SetStart(int32_t star);
  void UpdateSkillLevels();  // computes the levels from the hero's stars and awakenings

  // Connects the hero with a soldier or a piece of equipment, in both directions. Null clears the slot.
  void SetSoldier(const std::shared_ptr<SoldierModel>& soldier, int32_t slot);
  // Returns the soldier's slot; -1: the hero didn't have the soldier.
  int32_t unSetSoldier(const std::shared_ptr<SoldierModel>& soldier);
  void SetEquipment(int32_t slot, const std::shared_ptr<EquipmentModel>& equipment);
  int32_t unSetEquipment(const std::shared_ptr<EquipmentModel>& equipment);
  void RemoveHeroEquAndUnit();
  bool CheckEquipmentInHero(std::string_view equipListID, int64_t guid) const;  // guid 0: any piece of this kind
  bool CheckUnitInHero(std::string_view name, int64_t guid) const;
  // Whether the hero's soldiers and equipment are all that prevents its dismissal.
  bool CheckCanBeUsedNeedChangeHero() const;

  void AddHeroExprience(const OrderedMap<std::string, int32_t>& addMap);  // adds potential, not experience
  int32_t GetHeroExprienceValue() const;                                  // points of potential that aren't spent yet
  int32_t GetBeforeHeroExprienceValue() const;                            // points of potential that are spent
  void AddHeroFosterStair(int32_t value);
  void ChangeHeroFosterState(const std::vector<std::string>& keys);
  void ChangeHeroFosterState(const std::string& key);
  void ChangeMasteryLevel(const std::string& listID, int32_t level);
  void ChangeMasteryExp(int32_t num);
  void ChangeAwakeLevel(int32_t level);
  void ChangeRefreshPotentialCount(int32_t num) { RefreshPotentialCount += num; }

  void DisPoseRebirth(HeroRebirthType type);
  void LevelRebirth() { Level = 1; }
  void FosterRebirth();
  void MasteryRebirth();
  void ExperienceRebirth();
  void TupoCountRebirth() { tupoCount = 0; }

  std::string ToString() const;

  // Creates the hero's stats, separately for each kind of lineup. MajiaLine uses those of NoLineup.
  void initPlayerBattleUnitModelItem();
  // Creates the hero's stats. All kinds of lineups share the same stats.
  void InitNoPlayerBattleUnitModelItem();
  // Returns the hero's stats for this kind of lineup; null: the stats weren't created yet.
  BattleUnitModelItem* getBattleUnitModelItem(BattleLineupType type) const;
  std::shared_ptr<BattleUnitModel> GetBattleUnitModel(BattleLineupType type) const;
  std::shared_ptr<BattleUnitModel> BattleData() const { return GetBattleUnitModel(BattleLineupType::Attack); }
  void SetNeedChangeBattleData(BattleLineupType type);
  void SetNeedUpdateAllBattleData();
  void CalculationBattleData(BattleLineupType type);

private:
  void resetFosterSlots();

  // True: models_[0] has the hero's stats for all lineups. False: models_ has the stats for each kind of lineup.
  bool hasSingleModel_ = false;
  std::array<std::unique_ptr<BattleUnitModelItem>, 5> models_;
  std::unique_ptr<BattleCallUnitData> callUnits_;
};

}  // namespace Ostra
