#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Ostra {

struct Function_unlockTableItem;

// Checks whether the player has unlocked a function of the game. Based on the table Function_unlock. Functions without
// a row are unlocked, and the level -1 means no condition.
struct UnlockFunctionHelper {
  static bool IsUnlock(std::string_view listID);
  // If `showHint` is true and the function is locked, shows its conditions in a floating message.
  static bool IsUnlock(std::string_view listID, bool showHint);
  // Compares the conditions with these levels instead of the player's own.
  static bool IsUnlock(std::string_view listID, int32_t buildingLevel, int32_t playerLevel, int32_t featLevel);
  // Returns the texts of the missing conditions. A missing milestone has no text.
  static std::vector<std::string> GetUnlockNeedTexts(std::string_view listID);
  static std::string LockText(std::string_view listID);  // says when the function opens; empty: it is unlocked
  // Returns the id of the text for LockText if the player's official rank is too low for the function. Empty: the rank
  // is high enough, but other conditions may be missing.
  static std::string LockTextIdOfRank(std::string_view listID);

  static bool IsUnlock_Build(const Function_unlockTableItem& row);
  static bool IsUnlock_Build(const Function_unlockTableItem& row, int32_t buildingLevel);
  static bool IsUnlock_CityLevel(int32_t level);
  static bool IsUnlock_CityLevel(int32_t level, int32_t playerLevel) { return reached(level, playerLevel); }
  static bool IsUnlock_FeatLevel(int32_t level);
  static bool IsUnlock_FeatLevel(int32_t level, int32_t featLevel) { return reached(level, featLevel); }
  static bool IsUnLock_Milestone(int32_t level);
  static bool IsUnLock_Milestone(int32_t level, int32_t milestone) { return reached(level, milestone); }
  static bool IsUnlock_IsJoinClan(bool isNeeded);
  static bool IsUnlock_VIPLevel(int32_t level);
  static bool Unlock_TownHall_level(std::string_view listID);

  // These functions return a condition as text. Empty: there is no condition. Unlock_IsJoinClanText is also empty if
  // the player has joined a clan.
  static std::string Unlock_BuildText(const Function_unlockTableItem& row);
  static std::string Unlock_CityLevelText(int32_t level);
  static std::string Unlock_FeatLevelText(int32_t level);
  static std::string Unlock_IsJoinClanText(bool isNeeded);
  static std::string Unlock_VIPLevelText(int32_t level);

private:
  static bool reached(int32_t needed, int32_t level) { return needed == -1 || level >= needed; }
};

}  // namespace Ostra
