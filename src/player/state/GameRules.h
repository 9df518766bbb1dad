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

// Questions that several screens ask before the player gains or spends something.
namespace GameUtility {

int32_t Time2Gem(double seconds);  // what it costs to end a wait at once
int32_t Res2Gem(double amount);    // what it costs to buy so much gold or food

inline bool IsNeedCheckResIsFull(std::string_view code) { return code == "Gold" || code == "Elixir"; }
// Asks the player when what comes finds no room. Then, or at once, the callback hears whether to go on. An empty code
// stands for both gold and food.
void CheckResIsFull(std::string_view code, const Callback<bool>& func);
void CheckResIsFullByReq(std::string_view reqListID, const Callback<bool>& func);
void CheckRoomFor(const std::vector<QDNWDef::DefReq>& gains, const Callback<bool>& func);

int32_t GetResNumByCodename(const std::string& code);  // how much of it the player has
// Whether something is missing, or the city is being attacked while `istrue`. `showUI` says so to the player.
bool CheckResNum(
    const std::vector<QDNWDef::DefReq>& reqs, bool showUI = false, const Callback<>& func = {}, bool istrue = true);
// Why heroes, equipment or soldiers find no room: the id of a text. Empty when they do.
std::string noRoomFor(const std::vector<QDNWDef::DefReq>& reqs);
// Whether a reward finds no room. For tokens the player may take it anyway: `func` hears his answer.
bool CheckStorageCapacity(const std::vector<QDNWDef::DefReq>& reqs, bool showUI, const Callback<bool>& func);

std::string GetCostResTxt(std::string_view group, const std::string& type, int32_t cost, bool isShowHas);
std::string GetGroupbyCondeName(std::string_view code);  // "Ite", "Pnt" or "Tok"
IconType GetFragmentIconType(std::string_view icon);
Color GetNameColorByQuality(int32_t quality);
std::string GetStringColor(const Color& color);  // "#FE6161"
struct SkillNumbers {
  int32_t all = 0, unlocked = 0;
};
SkillNumbers GetBattleSkillNumByLevel(int32_t level);

const townhall_levelsTableItem* townHallRow();  // of the player's town hall; none without one
rules::PlayerProgress playerProgress();         // of the player

}  // namespace GameUtility
}  // namespace Ostra
