#pragma once

struct lua_State;

namespace Ostra {

// Opens the permitted parts of Lua's standard library and adds the client's own functions (Environment.lua in the
// .cpp). `resume` replaces coroutine.resume. Leaves three values on the stack: the classes by name, their names in
// order, and the constructor of objects.
void openEnvironment(lua_State* state, int (*resume)(lua_State*));

}  // namespace Ostra
