#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

namespace Ostra {
struct PVE_Challenge_MissionTableItem;
struct PVE_LEVELTableItem;
struct PlunderStageTableItem;
struct QuestStageTableItem;
struct StageEventTableItem;
struct StageTableItem;
struct buildingsTableItem;
struct decoratesTableItem;
struct obstaclesTableItem;
struct townhall_levelsTableItem;
}  // namespace Ostra

// What a player lacks before he may build, raise, clear or begin something. Who offers it and who takes it ask the
// same.
namespace Ostra::rules {

struct Standing {                                           // how far a player has come
  int32_t hall = 0, level = 0, feats = 0;                   // levels: of his town hall, of himself, of his feats
  std::function<bool(std::string_view stage)> hasPassed{};  // none: no stage is in the way
};

struct Conditions {
  int32_t hall = 0, level = 0, feats = 0;
  std::string_view stage{};  // that must have been passed; empty: none
};
Conditions conditionsOf(const buildingsTableItem& row);
Conditions conditionsOf(const decoratesTableItem& row);
Conditions conditionsOf(const obstaclesTableItem& row);  // to clear it
Conditions conditionsOf(const StageTableItem& row);
Conditions conditionsOf(const StageEventTableItem& row);
Conditions conditionsOf(const QuestStageTableItem& row);
Conditions conditionsOf(const PVE_Challenge_MissionTableItem& row);
Conditions conditionsOf(const PVE_LEVELTableItem& row);
Conditions conditionsOf(const PlunderStageTableItem& row);

struct Lacks {
  bool hall = false, level = false, feats = false, stage = false;
  explicit operator bool() const { return hall || level || feats || stage; }
};
Lacks lacks(const Conditions& asked, const Standing& standing);
template <class Row>
Lacks lacks(const Row& row, const Standing& standing) {
  return lacks(conditionsOf(row), standing);
}

// How many buildings of a kind there may be; 0 without a town hall.
int32_t mostBuildings(const townhall_levelsTableItem* hall, std::string_view numType);

}  // namespace Ostra::rules
