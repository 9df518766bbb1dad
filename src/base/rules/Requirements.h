#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

namespace Ostra {
struct Function_unlockTableItem;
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

// Checks the conditions for building, upgrading, clearing or starting something, and for using a function of the game.
// The client checks them before it makes an offer, the service before it accepts a request.
namespace Ostra::rules {

struct PlayerProgress {
  int32_t hall = 0, level = 0, feats = 0;                   // levels of the town hall, the player and the official rank
  std::function<bool(std::string_view stage)> hasPassed{};  // empty: stages aren't checked
  // Returns the highest level of the player's buildings with this code name; -1: there is none.
  std::function<int32_t(std::string_view codeName)> buildingLevel{};
  std::function<int32_t()> milestone{};  // returns the milestone that the player has reached; empty: milestone 0
  std::function<bool()> hasClan{};       // empty: the player has no clan
};

// The progress that the player needs for something. 0 or empty: no condition.
struct RequiredPlayerProgress {
  int32_t hall = 0, level = 0, feats = 0;
  std::string_view stage{};     // stage that the player must have passed; empty: none
  std::string_view building{};  // code name of a building that needs at least buildingLevel; empty: none
  int32_t buildingLevel = 0, milestone = 0;
  bool needsClan = false;
};
RequiredPlayerProgress conditionsOf(const buildingsTableItem& row);
RequiredPlayerProgress conditionsOf(const decoratesTableItem& row);
RequiredPlayerProgress conditionsOf(const obstaclesTableItem& row);  // conditions for clearing the obstacle
RequiredPlayerProgress conditionsOf(const StageTableItem& row);
RequiredPlayerProgress conditionsOf(const StageEventTableItem& row);
RequiredPlayerProgress conditionsOf(const QuestStageTableItem& row);
RequiredPlayerProgress conditionsOf(const PVE_Challenge_MissionTableItem& row);
RequiredPlayerProgress conditionsOf(const PVE_LEVELTableItem& row);
RequiredPlayerProgress conditionsOf(const PlunderStageTableItem& row);
RequiredPlayerProgress conditionsOf(const Function_unlockTableItem& row);

// Returns the row of the table Function_unlock that must be open to clear an obstacle; empty: none. Only ancient boxes
// need one.
std::string_view functionOf(const obstaclesTableItem& row);

struct MissingRequirements {
  bool hall = false, level = false, feats = false, stage = false, building = false, milestone = false, clan = false;
  explicit operator bool() const { return hall || level || feats || stage || building || milestone || clan; }
};
MissingRequirements missingRequirements(const RequiredPlayerProgress& asked, const PlayerProgress& progress);
template <class Row>
MissingRequirements missingRequirements(const Row& row, const PlayerProgress& progress) {
  return missingRequirements(conditionsOf(row), progress);
}

// Returns the maximum number of buildings of a kind; 0 without a town hall. `numType` is the name of the column that
// contains this maximum.
int32_t mostBuildings(const townhall_levelsTableItem* hall, std::string_view numType);

}  // namespace Ostra::rules
