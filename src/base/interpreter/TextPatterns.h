#pragma once

struct lua_State;

namespace Ostra {

// Replaces string.find, match, gmatch and gsub in the table on top of the stack. Some patterns take exponential time,
// and Lua's own functions can't be interrupted. The new functions stop when the time of the script's call is up.
void openTextPatterns(lua_State* state);

}  // namespace Ostra
