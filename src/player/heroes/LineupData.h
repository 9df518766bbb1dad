#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "rules/Lineup.h"
#include "state/DataDictionary.h"

namespace Ostra {

// What heroes are lined up for. A set: a bond between heroes may hold in several.
enum class BattleLineupType : int32_t {
  Default = 0,
  NoLineup = 1,
  Attack = 2,
  Defend = 4,  // the city
  Arena = 8,
  Performing = 16,  // the drill
  MajiaLine = 32    // the other city
};

namespace GameData {

// Copies share their lists. A lineup that doesn't exist has none.
struct LineupVO {
  std::shared_ptr<std::vector<LineupHero>> lineupHeros;  // by attackIndex
  std::shared_ptr<std::vector<std::string>> spells;      // tactics by code name
  friend bool operator==(const LineupVO&, const LineupVO&) = default;
};

// The player's lineups. Whoever wants to follow them listens to OnUpdateByKey. The requests that change them are in
// LineupServerMessage.
class LineupData : public Singleton<LineupData>, public DataDictionary<BattleLineupType, LineupVO> {
public:
  using DataDictionary::Load;
  DataOperateResult Load(const std::vector<BattleLineupType>& keys, const std::vector<LineupVO>& items) override;
  DataOperateResult Add(const BattleLineupType& key, LineupVO value) override;
  DataOperateResult UpdateData(const BattleLineupType& key, LineupVO value) override;

  // Nothing happens without such a lineup.
  void AddLineup(BattleLineupType type, const LineupHero& hero);  // unless the hero or its place is there already
  void RemoveLineup(BattleLineupType type, int32_t attackIndex);
  void RemoveLineup(BattleLineupType type, int64_t heroGUID);
  void UpdateLineup(BattleLineupType type, int64_t upHeroId, int64_t donwHeroId);
  void ReplaceLineup(BattleLineupType type, int64_t heroId1, int64_t heroId2);  // they change places
  void MoveLineup(BattleLineupType type, int64_t heroGuid, int32_t x, int32_t y, int32_t attackIndex);
  void AddSpells(BattleLineupType type, const std::string& spellsListID);
  void RemoveSpells(BattleLineupType type, const std::string& spellsListID);

  // None, or an entry of zeros, for what isn't there.
  std::shared_ptr<std::vector<LineupHero>> GetLineupHeroList(BattleLineupType type) const;
  std::shared_ptr<std::vector<std::string>> GetSpells(BattleLineupType type) const;
  LineupHero GetLineupHeroByHeroID(BattleLineupType type, int64_t guid) const;
  LineupHero GetLineupHeroByAttackIndex(BattleLineupType type, int32_t attackIndex) const;
  int32_t GetAttackIndex(BattleLineupType type, int64_t heroGuid) const;  // -1 when it isn't there
  Pos GetPos(BattleLineupType type, int64_t heroGuid) const;
  bool IsInLineup(BattleLineupType type, int64_t heroGuid) const;
  bool IsInLineupByAttackIndex(BattleLineupType type, int32_t attackIndex) const;

private:
  template <class Change>
  void change(BattleLineupType type, const Change& change);
  template <class Fits>
  LineupHero first(BattleLineupType type, const Fits& fits) const;
};

}  // namespace GameData
}  // namespace Ostra
