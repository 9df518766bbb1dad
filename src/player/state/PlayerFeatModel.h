#pragma once

#include <cstdint>
#include <string>

namespace Ostra {

struct Feat_levelTableItem;
struct head_iconTableItem;

struct PlayerFeatModel {  // an official rank with its row
  PlayerFeatModel() = default;
  explicit PlayerFeatModel(int32_t level) { InitByLevel(level); }
  void InitByLevel(int32_t level);

  int32_t PlayerFeatLevel = 0;
  const Feat_levelTableItem* PlayerFeatLevelTableItem = nullptr;  // null if the table has no such rank
};

struct PlayerHeadModel {  // a portrait with its row
  PlayerHeadModel() = default;
  explicit PlayerHeadModel(const std::string& headIcon);  // in the game editor, the portrait stays unset
  void UpdateHeadModel(const std::string& headIcon);

  std::string PlayerHeadIconStr;
  // The portrait's row; if the table has no such row, the row of the first portrait.
  const head_iconTableItem* HeadTableItem = nullptr;
};

// The choice of one reward for reaching an official rank, such as gems or items.
struct FeatSelectHeroModel {
  explicit FeatSelectHeroModel(int32_t level);

  int32_t index;  // the official rank
  const Feat_levelTableItem* LevelData;
  std::string SelectIndex;  // number of the reward that the player has chosen, from "1"; empty: none was chosen yet

  bool IsCanGet() const;
  bool IsGetOver() const { return !SelectIndex.empty(); }
};

}  // namespace Ostra
