#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "rules/Lineup.h"
#include "state/DataDictionary.h"

namespace Ostra {

// The kinds of lineups. The values are bits, because a bond between heroes can be active in several lineups.
enum class BattleLineupType : int32_t {
  Default = 0,
  NoLineup = 1,
  Attack = 2,
  Defend = 4,  // defends the city
  Arena = 8,
  Performing = 16,  // the arena's drill
  MajiaLine = 32    // attacks cities in the edition for reviewers
};

namespace GameData {

// The heroes and tactics of a lineup. Copies share their lists. If the lineup doesn't exist, both lists are null.
struct LineupVO {
  std::shared_ptr<std::vector<LineupHero>> lineupHeros;  // sorted by attackIndex
  std::shared_ptr<std::vector<std::string>> spells;      // code names of the tactics
  friend bool operator==(const LineupVO&, const LineupVO&) = default;
};

// The player's lineups. OnUpdateByKey reports changes. These functions don't tell the server about a change: see
// LineupServerMessage.
class LineupData : public Singleton<LineupData>, public DataDictionary<BattleLineupType, LineupVO> {
public:
  using DataDictionary::Load;
  DataOperateResult Load(const std::vector<BattleLineupType>& keys, const std::vector<LineupVO>& items) override;
  DataOperateResult Add(const BattleLineupType& key, LineupVO value) override;
  DataOperateResult UpdateData(const BattleLineupType& key, LineupVO value) override;

  // These functions do nothing if the lineup doesn't exist. AddLineup also does nothing if the hero's id is 0, or if
  // the lineup already has the hero, or another hero with the same position and the same cell.
  void AddLineup(BattleLineupType type, const LineupHero& hero);
  void RemoveLineup(BattleLineupType type, int32_t attackIndex);
  void RemoveLineup(BattleLineupType type, int64_t heroGUID);
  // Puts `upHeroId` in the place of `donwHeroId`, unless `upHeroId` is already in the lineup.
  void UpdateLineup(BattleLineupType type, int64_t upHeroId, int64_t donwHeroId);
  // Swaps the positions of two heroes. If only one of them is in the lineup, the other takes its place.
  void ReplaceLineup(BattleLineupType type, int64_t heroId1, int64_t heroId2);
  void MoveLineup(BattleLineupType type, int64_t heroGuid, int32_t x, int32_t y, int32_t attackIndex);
  void AddSpells(BattleLineupType type, const std::string& spellsListID);
  void RemoveSpells(BattleLineupType type, const std::string& spellsListID);

  // If there is no such lineup or hero, these functions return null or an entry of zeros.
  std::shared_ptr<std::vector<LineupHero>> GetLineupHeroList(BattleLineupType type) const;
  std::shared_ptr<std::vector<std::string>> GetSpells(BattleLineupType type) const;
  LineupHero GetLineupHeroByHeroID(BattleLineupType type, int64_t guid) const;
  LineupHero GetLineupHeroByAttackIndex(BattleLineupType type, int32_t attackIndex) const;
  int32_t GetAttackIndex(BattleLineupType type, int64_t heroGuid) const;  // -1: not in the lineup
  Pos GetPos(BattleLineupType type, int64_t heroGuid) const;
  bool IsInLineup(BattleLineupType type, int64_t heroGuid) const;
  bool IsInLineupByAttackIndex(BattleLineupType type, int32_t attackIndex) const;

private:
  template <class Change>
  void change(BattleLineupType type, const Change& change);
  template <class Predicate>
  LineupHero findFirst(BattleLineupType type, const Predicate& matches) const;
};

}  // namespace GameData
}  // namespace Ostra
