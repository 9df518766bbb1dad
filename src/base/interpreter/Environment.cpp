#include "interpreter/Environment.h"

#include <string_view>

#include "interpreter/Lua.h"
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
-- Scripts get no functions that read files or compiled code. Only instructions of a script can be interrupted. So
-- functions that may run long without such instructions are removed or replaced here: finalizers, error handlers, and
-- library functions that process a whole list, because a list can report any length. The replacements use local
-- variables only, because scripts can change every global.
local error, getmetatable, pcall, rawget, select, type = error, getmetatable, pcall, rawget, select, type
local collect, setPlain, repeatText = collectgarbage, setmetatable, string.rep
local concat, sort, unpack = table.concat, table.sort, table.unpack
local create, resume = coroutine.create, coroutine.resume
dofile, loadfile, load, string.dump, coroutine.close = nil, nil, nil, nil, nil
getmetatable("").__metatable = false  -- all texts share it

function collectgarbage() return collect("count") end

local function setmetatable(object, meta)
  if type(meta) == "table" and rawget(meta, "__gc") ~= nil then error("objects can't have finalizers", 2) end
  return setPlain(object, meta)
end
_G.setmetatable = setmetatable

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
  local routine = create(work)
  return function(...) return resumed(resume(routine, ...)) end
end

function string.rep(text, count, between)
  if #text + #(between or "") == 0 then return "" end
  return repeatText(text, count, between)
end

local function move(from, first, last, place, to)
  to = to or from
  if place > first and place <= last and to == from then
    for i = last, first, -1 do to[place + i - first] = from[i] end
  else
    for i = first, last do to[place + i - first] = from[i] end
  end
  return to
end
table.move = move

function table.insert(list, place, ...)
  local last, given = #list + 1, select("#", ...)
  if given == 0 then
    list[last] = place
    return
  end
  if given > 1 then error("wrong number of arguments to 'insert'", 2) end
  if place < 1 or place > last then error("bad argument #2 to 'insert' (position out of bounds)", 2) end
  for i = last, place + 1, -1 do list[i] = list[i - 1] end
  list[place] = ...
end

local function remove(list, place)
  local last = #list
  place = place or last
  if place ~= last and (place < 1 or place > last + 1) then
    error("bad argument #2 to 'remove' (position out of bounds)", 2)
  end
  local removed = list[place]
  for i = place, last - 1 do list[i] = list[i + 1] end
  list[place < last and last or place] = nil
  return removed
end
table.remove = remove

function table.concat(list, between, first, last)
  local texts, count = {}, 0
  for i = first or 1, last or #list do
    local text = list[i]
    if type(text) ~= "string" and type(text) ~= "number" then
      error("invalid value (at index " .. i .. ") in table for 'concat'", 2)
    end
    count = count + 1
    texts[count] = text
  end
  return concat(texts, between, 1, count)
end

function table.unpack(list, first, last)
  first, last = first or 1, last or #list
  return unpack(move(list, first, last, 1, {}), 1, last - first + 1)
end

function table.sort(list, isLess)
  isLess = isLess or function(a, b) return a < b end
  local count = #list
  local sorted = move(list, 1, count, 1, {})
  sort(sorted, function(a, b) return isLess(a, b) end)
  move(sorted, 1, count, 1, list)
end

-- class("HotScript.Shop.Panel_Shop")                     a class of the module, by its full name
-- class("HotScript.Shop.Panel_NormalShop", Panel_Shop)   a class that extends another class
--
-- Panel_Shop(...) creates an object and passes the arguments to its method `__init`.
local classes, order = {}, {}

local function construct(class, ...)
  local object = setmetatable({}, class)
  local init = class.__init
  if init then init(object, ...) end
  return object
end

function class(name, ...)
  if type(name) ~= "string" then error("a class needs its full name", 2) end
  local base = ...
  if select("#", ...) > 0 and not base then error("the base class of '" .. name .. "' doesn't exist", 2) end
  if classes[name] then error("there are two classes '" .. name .. "'", 2) end
  local made = {__name = name, __base = base, Attributes = {}}
  made.__index = made
  classes[name] = made
  order[#order + 1] = made
  return setPlain(made, {__index = base, __call = construct})
end

-- Returns a function that calls a method of this object. Each call returns the same function, so that a listener can be
-- removed again.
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

-- A list of listeners, which are called in the order in which they were added. Changes during a call take effect with
-- the next call.
local Event = {}
Event.__index = Event

function Event:add(listener) self[#self + 1] = listener end

function Event:remove(listener)
  for i = #self, 1, -1 do
    if self[i] == listener then return remove(self, i) end
  end
end

function Event:__call(...)
  for _, listener in ipairs(move(self, 1, #self, 1, {})) do listener(...) end
end

function newEvent() return setPlain({}, Event) end

return classes, order, construct
)lua";

}  // namespace

void openEnvironment(lua_State* state, lua_CFunction resume) {
  for (const luaL_Reg& library : kLibraries) {
    luaL_requiref(state, library.name, library.func, 1);
    lua_pop(state, 1);
  }
  lua_getglobal(state, LUA_STRLIBNAME);
  openTextPatterns(state);
  lua_getglobal(state, LUA_COLIBNAME);
  lua_pushcfunction(state, resume);
  lua_setfield(state, -2, "resume");
  lua_pop(state, 2);
  if (luaL_loadbufferx(state, kEnvironment.data(), kEnvironment.size(), "@Environment.lua", "t") != LUA_OK)
    lua_error(state);
  lua_call(state, 0, 3);
}

}  // namespace Ostra
