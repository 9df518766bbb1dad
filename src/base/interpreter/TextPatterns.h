#pragma once

struct lua_State;

namespace Ostra {

// string.find, match, gmatch and gsub as the language defines them, for the table on top of the stack. Its own search
// as long as a pattern has ways to fit, which can be years, and nothing can stop them. Here they end when the time of
// the script's call does.
void openTextPatterns(lua_State* state);

}  // namespace Ostra
