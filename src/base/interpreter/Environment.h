#pragma once

struct lua_State;

namespace Ostra {

// Opens what scripts may use of the language's own library, and adds what this client gives them (see Environment.lua
// in the .cpp). `resume` is the coroutine.resume that they get. Leaves three values on the stack: the classes by name,
// their names in order, and the maker of objects.
void openEnvironment(lua_State* state, int (*resume)(lua_State*));

}  // namespace Ostra
