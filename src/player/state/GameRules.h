#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/IconType.h"
#include "rules/Requirements.h"
#include "state/DefInstance.h"
#include "values/Callback.h"

namespace Ostra {

// Functions that several screens need, such as prices in gems, and checks before the player gains or spends something.
namespace GameUtility {

int32_t Time2Gem(double seconds);  // price in gems for skipping this waiting time
int32_t Res2Gem(double amount);    // price in gems for this amount of gold or food

inline bool IsNeedCheckResIsFull(std::string_view code) { return code == "Gold" || code == "Elixir"; }
// If the storage for gold or food is already full, asks the player whether to continue. `func` receives the answer.
// Otherwise calls `func` with true at once. An empty code checks both gold and food.
void CheckResIsFull(std::string_view code, const Callback<bool>& func);
void CheckResIsFullByReq(std::string_view reqListID, const Callback<bool>& func);
void CheckRoomFor(const std::vector<QDNWDef::DefReq>& gains, const Callback<bool>& func);
// Returns false if this cost of gold or food exceeds the storage capacity. Then the player can neither save up for it
// nor buy with gems what is missing.
bool fitsStorage(std::string_view code, int32_t cost);

int32_t GetResNumByCodename(const std::string& code);  // the amount that the player has
// Returns true if the player can't pay the cost, although the name suggests the opposite. If `showUI` is true, also
// tells the player what is missing. If `showUI` and `istrue` are true, also returns true while the city is under
// attack. Always calls `func`.
bool CheckResNum(
    const std::vector<QDNWDef::DefReq>& reqs, bool showUI = false, const Callback<>& func = {}, bool istrue = true);
// If there is no room for the heroes, soldiers, equipment or armour among the gains, returns the id of a message for
// the player. Otherwise returns an empty text.
std::string noRoomFor(const std::vector<QDNWDef::DefReq>& reqs);
// Returns true if there is no room for the reward. If only resources exceed their limit and `showUI` is true, asks the
// player whether to accept the reward nevertheless. `func` receives the answer.
bool CheckStorageCapacity(const std::vector<QDNWDef::DefReq>& reqs, bool showUI, const Callback<bool>& func);

// Returns the cost in green or red, depending on whether the player has enough. If `isShowHas` is true, returns
// "owned/cost" instead, such as "20/50", with the owned number in green or red.
std::string GetCostResTxt(std::string_view group, const std::string& type, int32_t cost, bool isShowHas);
// Returns "Ite" for items, "Pnt" for points that refill over time, otherwise "Tok".
std::string GetGroupbyCondeName(std::string_view code);
IconType GetFragmentIconType(std::string_view icon);
Color GetNameColorByQuality(int32_t quality);
std::string GetStringColor(const Color& color);  // for example "#FE6161"
struct TacticUnlockCounts {  // number of visible tactics, and of those that a level of the tech lab unlocks
  int32_t all = 0, unlocked = 0;
};
TacticUnlockCounts GetBattleSkillNumByLevel(int32_t level);

const townhall_levelsTableItem* townHallRow();  // the row of the player's town hall; null: the player has no town hall
rules::PlayerProgress playerProgress();

}  // namespace GameUtility
}  // namespace Ostra
