#pragma once

#include "WorldTest.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/PlayerSoldierData.h"
#include "state/LocalGameData.h"
#include "state/PlayerEquipmentData.h"
#include "tables/ContentTables.h"

namespace Ostra {

// A player without heroes and with empty lineups. `add` adds heroes from the game's tables. `Base` decides whether the
// local service runs.
template <class Base>
class WithHeroes : public Base {
protected:
  using Hero = std::shared_ptr<HeroData>;

  WithHeroes() {
    loadTables();
    loadEmptyData();
  }

  void loadEmptyData() {
    GameData::NewStatusData::Instance().Load(1);
    heroes.Load({}, {});
    soldiers.Load({}, {});
    GameData::PlayerEquipmentData::Instance().Load({}, {});
    std::vector<BattleLineupType> types = {BattleLineupType::Attack, BattleLineupType::Defend, BattleLineupType::Arena};
    std::vector<GameData::LineupVO> empty(types.size());
    for (GameData::LineupVO& lineup : empty) {
      lineup.lineupHeros = std::make_shared<std::vector<GameData::LineupHero>>();
      lineup.spells = std::make_shared<std::vector<std::string>>();
    }
    lineups.Load(types, empty);
  }

  Hero add(int64_t id, const std::string& kind, int32_t level = 1) {
    Hero hero = HeroDataHelper::NewHeroData(id, kind, level);
    heroes.Add(id, hero);
    return hero;
  }

  GameData::PlayerHeroData& heroes = GameData::PlayerHeroData::Instance();
  GameData::PlayerSoldierData& soldiers = GameData::PlayerSoldierData::Instance();
  GameData::LineupData& lineups = GameData::LineupData::Instance();
};

using HeroesTest = WithHeroes<WorldTest>;

}  // namespace Ostra
