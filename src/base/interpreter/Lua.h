#pragma once

// Since Debian 13, the C++ version of Lua has C++ linkage. See CMakeLists.txt.
#ifdef OSTRA_LUA_HAS_CPP_LINKAGE
#include <lua.h>

#include <lauxlib.h>
#include <lualib.h>
#else
#include <lua.hpp>
#endif
