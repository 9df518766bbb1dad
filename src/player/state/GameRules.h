#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "assets/IconType.h"
#include "rules/Requirements.h"
#include "state/DefInstance.h"
#include "values/Callback.h"

namespace Ostra {

// Checks that several screens make before the player gains or spends something.
namespace GameUtility {

int32_t Time2Gem(double seconds);  // price in gems for finishing a wait now
int32_t Res2Gem(double amount);    // price in gems for this amount of gold or food

inline bool IsNeedCheckResIsFull(std::string_view code) { return code == "Gold" || code == "Elixir"; }
// If a gain doesn't fit into the stores, asks the player whether to continue. `func` receives the answer; if there is
// room, it is called with true at once. An empty code checks both gold and food.
void CheckResIsFull(std::string_view code, const Callback<bool>& func);
void CheckResIsFullByReq(std::string_view reqListID, const Callback<bool>& func);
void CheckRoomFor(const std::vector<QDNWDef::DefReq>& gains, const Callback<bool>& func);

int32_t GetResNumByCodename(const std::string& code);  // the player's amount
// Returns whether a cost can't be paid, or, if `istrue` is set, whether the city is under attack. `showUI` tells the
// player the reason.
bool CheckResNum(
    const std::vector<QDNWDef::DefReq>& reqs, bool showUI = false, const Callback<>& func = {}, bool istrue = true);
// Returns the id of a text if there is no room for heroes, equipment or soldiers; empty if there is.
std::string noRoomFor(const std::vector<QDNWDef::DefReq>& reqs);
// Returns whether there is no room for a reward. For tokens, the player can accept it nevertheless; `func` receives the
// answer.
bool CheckStorageCapacity(const std::vector<QDNWDef::DefReq>& reqs, bool showUI, const Callback<bool>& func);

std::string GetCostResTxt(std::string_view group, const std::string& type, int32_t cost, bool isShowHas);
std::string GetGroupbyCondeName(std::string_view code);  // "Ite", "Pnt" or "Tok"
IconType GetFragmentIconType(std::string_view icon);
Color GetNameColorByQuality(int32_t quality);
std::string GetStringColor(const Color& color);  // for example "#FE6161"
struct SkillNumbers {
  int32_t all = 0, unlocked = 0;
};
SkillNumbers GetBattleSkillNumByLevel(int32_t level);

const townhall_levelsTableItem* townHallRow();  // for the player's town hall; null without one
rules::PlayerProgress playerProgress();         // of the player

}  // namespace GameUtility
}  // namespace Ostra
