#pragma once

struct lua_State;

namespace Ostra {

// Opens the permitted parts of Lua's standard library. Replaces or removes unsafe functions, and adds others such as
// class(). `resume` replaces coroutine.resume. Leaves three values on the stack: a table of the classes by name, a list
// of the classes in the order of their definition, and the function that creates objects.
void openEnvironment(lua_State* state, int (*resume)(lua_State*));

}  // namespace Ostra
