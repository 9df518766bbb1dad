#pragma once

#include <cstdint>
#include <string>

namespace Ostra {

struct Feat_levelTableItem;
struct head_iconTableItem;

struct PlayerFeatModel {  // a feat level with its row
  PlayerFeatModel() = default;
  explicit PlayerFeatModel(int32_t level) { InitByLevel(level); }
  void InitByLevel(int32_t level);

  int32_t PlayerFeatLevel = 0;
  const Feat_levelTableItem* PlayerFeatLevelTableItem = nullptr;  // none when the table has no such level
};

struct PlayerHeadModel {  // a portrait with its row
  PlayerHeadModel() = default;
  explicit PlayerHeadModel(const std::string& headIcon) { UpdateHeadModel(headIcon); }
  void UpdateHeadModel(const std::string& headIcon);

  std::string PlayerHeadIconStr;
  const head_iconTableItem* HeadTableItem = nullptr;  // the first portrait's when there is no such one
};

// The hero that the player may choose on reaching a feat level.
struct FeatSelectHeroModel {
  explicit FeatSelectHeroModel(int32_t level);

  int32_t index;  // that level
  const Feat_levelTableItem* LevelData;
  std::string SelectIndex;  // what was chosen; empty before

  bool IsCanGet() const;
  bool IsGetOver() const { return !SelectIndex.empty(); }
};

}  // namespace Ostra
