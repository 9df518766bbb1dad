#include "interpreter/Environment.h"

#include <lua.hpp>
#include <string_view>

#include "interpreter/TextPatterns.h"

namespace Ostra {

namespace {

constexpr luaL_Reg kLibraries[] = {
    {LUA_GNAME, luaopen_base},
    {LUA_COLIBNAME, luaopen_coroutine},
    {LUA_TABLIBNAME, luaopen_table},
    {LUA_STRLIBNAME, luaopen_string},
    {LUA_MATHLIBNAME, luaopen_math},
    {LUA_UTF8LIBNAME, luaopen_utf8},
};

constexpr std::string_view kEnvironment = R"lua(
-- Nothing that reads files or compiled code. Some things would run outside the limit of instructions: finalizers, the
-- handlers and closing variables that an error calls, and the loops inside a few functions of the library. These are
-- left out, or written here.
local collect, setPlain, repeatText = collectgarbage, setmetatable, string.rep
dofile, loadfile, load, string.dump, coroutine.close = nil, nil, nil, nil, nil

function collectgarbage() return collect("count") end

function setmetatable(object, meta)
  if type(meta) == "table" and rawget(meta, "__gc") ~= nil then error("objects can't have finalizers", 2) end
  return setPlain(object, meta)
end

local function handled(handler, ok, ...)
  if ok then return ok, ... end
  return ok, handler(...)
end
function xpcall(work, handler, ...) return handled(handler, pcall(work, ...)) end

local function resumed(ok, ...)
  if ok then return ... end
  error(..., 0)
end
function coroutine.wrap(work)
  local routine = coroutine.create(work)
  return function(...) return resumed(coroutine.resume(routine, ...)) end
end

function string.rep(text, count, between)
  if #text + #(between or "") == 0 then return "" end
  return repeatText(text, count, between)
end

function table.move(from, first, last, place, to)
  to = to or from
  if place > first and place <= last and to == from then
    for i = last, first, -1 do to[place + i - first] = from[i] end
  else
    for i = first, last do to[place + i - first] = from[i] end
  end
  return to
end

for _, name in ipairs {"insert", "remove"} do
  local plain = table[name]
  table[name] = function(list, ...)
    if getmetatable(list) and #list ~= rawlen(list) then error("this list has a length of its own", 2) end
    return plain(list, ...)
  end
end

-- class("HotScript.Shop.Panel_Shop")                     a class of the module, by its full name
-- class("HotScript.Shop.Panel_NormalShop", Panel_Shop)   one that extends another
--
-- Panel_Shop(...) makes an object and hands the arguments to its method `__init`.
local classes, order = {}, {}

local function construct(class, ...)
  local object = setmetatable({}, class)
  local init = class.__init
  if init then init(object, ...) end
  return object
end

function class(name, base)
  if type(name) ~= "string" then error("a class needs its full name", 2) end
  if classes[name] then error("there are two classes '" .. name .. "'", 2) end
  local made = {__name = name, __base = base, Attributes = {}}
  made.__index = made
  classes[name] = made
  order[#order + 1] = made
  return setPlain(made, {__index = base, __call = construct})
end

-- A function that calls a method of this object. It is the same one each time, so that listeners can be removed again.
local boundMethods = setPlain({}, {__mode = "k"})

function bind(object, name)
  local known = boundMethods[object]
  if not known then
    known = {}
    boundMethods[object] = known
  end
  if not known[name] then
    known[name] = function(...) return object[name](object, ...) end
  end
  return known[name]
end

-- Many listeners, called in the order in which they came; what changes while they are called counts the next time.
local Event = {}
Event.__index = Event

function Event:add(listener) self[#self + 1] = listener end

function Event:remove(listener)
  for i = #self, 1, -1 do
    if self[i] == listener then return table.remove(self, i) end
  end
end

function Event:__call(...)
  for _, listener in ipairs(table.move(self, 1, #self, 1, {})) do listener(...) end
end

function newEvent() return setPlain({}, Event) end

return classes, order, construct
)lua";

}  // namespace

void openEnvironment(lua_State* state) {
  for (const luaL_Reg& library : kLibraries) {
    luaL_requiref(state, library.name, library.func, 1);
    lua_pop(state, 1);
  }
  lua_getglobal(state, LUA_STRLIBNAME);
  openTextPatterns(state);
  lua_pop(state, 1);
  if (luaL_loadbufferx(state, kEnvironment.data(), kEnvironment.size(), "@Environment.lua", "t") != LUA_OK)
    lua_error(state);
  lua_call(state, 0, 3);
}

}  // namespace Ostra
