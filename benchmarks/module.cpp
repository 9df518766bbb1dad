#include "Bench.h"
#include "interpreter/HotProxy.h"
#include "interpreter/Lua.h"
#include "objects/Component.h"
#include "world/World.h"

namespace Ostra::bench {
namespace {

constexpr const char* kCounter = R"(
  local Counter = class("Counter")
  Counter.sum = 0
  function Counter:onFrame() self.sum = self.sum + 1 end
  function Counter:Ring(bell) for i = 1, 1000 do bell:Ring(i) end end
)";
constexpr const char* kPlainCounter = R"(
  local Counter = {sum = 0}
  Counter.__index = Counter
  counter = setmetatable({}, Counter)
  function Counter:onFrame() self.sum = self.sum + 1 end
  function Counter:Ring(bell) for i = 1, 1000 do bell:Ring(i) end end
)";

class LuaCalledComponent : public Component {
public:
  int64_t rung = 0;
  void Ring(int32_t times) { rung += times; }
};
const MemberTable<LuaCalledComponent> kLuaCalledComponent = {{"Ring", &LuaCalledComponent::Ring}};

class CounterScriptProxy : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectMethod<void()> onFrame{this, "onFrame"};
  ScriptObjectMethod<void(Ref<LuaCalledComponent>)> Ring{this, "Ring"};
};

// Runs the class Counter in plain Lua, through the C interface of Lua, to compare the script module with it.
class PlainLuaCounter {
public:
  PlainLuaCounter() : state_(luaL_newstate()) {
    luaL_openlibs(state_);
    luaL_newmetatable(state_, "LuaCalledComponent");
    lua_newtable(state_);
    lua_pushcfunction(state_, [](lua_State* state) {
      LuaCalledComponent& bell = **static_cast<LuaCalledComponent**>(luaL_checkudata(state, 1, "LuaCalledComponent"));
      bell.Ring(static_cast<int32_t>(luaL_checkinteger(state, 2)));
      return 0;
    });
    lua_setfield(state_, -2, "Ring");
    lua_setfield(state_, -2, "__index");
    lua_pop(state_, 1);
    if (luaL_dostring(state_, kPlainCounter)) throw Error("{}", lua_tostring(state_, -1));
    lua_getglobal(state_, "counter");
    lua_getfield(state_, -1, "onFrame");
    onFrame_ = luaL_ref(state_, LUA_REGISTRYINDEX);
    lua_getfield(state_, -1, "Ring");
    ring_ = luaL_ref(state_, LUA_REGISTRYINDEX);
    counter_ = luaL_ref(state_, LUA_REGISTRYINDEX);
  }
  ~PlainLuaCounter() { lua_close(state_); }

  void onFrame() const {
    lua_rawgeti(state_, LUA_REGISTRYINDEX, onFrame_);
    lua_rawgeti(state_, LUA_REGISTRYINDEX, counter_);
    lua_pcall(state_, 1, 0, 0);
  }
  void Ring(LuaCalledComponent& bell) const {
    lua_rawgeti(state_, LUA_REGISTRYINDEX, ring_);
    lua_rawgeti(state_, LUA_REGISTRYINDEX, counter_);
    *static_cast<LuaCalledComponent**>(lua_newuserdatauv(state_, sizeof(LuaCalledComponent*), 0)) = &bell;
    luaL_setmetatable(state_, "LuaCalledComponent");
    lua_pcall(state_, 2, 0, 0);
  }

private:
  lua_State* state_;
  int onFrame_ = 0, ring_ = 0, counter_ = 0;
};

// Endless scripts that catch the error that should stop them.
constexpr const char* kEndless[] = {
    "while true do pcall(error) end",
    "local function again() while true do pcall(again) end end again()",
    "while true do pcall(coroutine.wrap(function() while true do end end)) end",
    "while true do pcall(string.find, ('a'):rep(9999), '.-.-.-.-b') end",
};

double longestHold(ScriptDomain& domain) {
  double longest = 0;
  for (int i = 0; i < repetitions(std::size(kEndless)); ++i) {
    const auto start = std::chrono::steady_clock::now();
    try {
      domain.run(kEndless[i], "Endless.lua");
    } catch (const LuaException&) {
    }
    longest = std::max(longest, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
  }
  return longest;
}

const BenchmarkSuite kModule("module", [] {
  const World world;
  const auto domain = ScriptDomain::make();
  domain->run(kCounter, "Counter.lua");
  const CounterScriptProxy counter(domain->create("Counter"));
  const Ref<LuaCalledComponent> bell = makeObject("LuaCalledComponent")->add<LuaCalledComponent>();
  const PlainLuaCounter plain;

  ratio(
      "script_callback_to_plain_interface", 1.3, [&] { counter.onFrame(); }, [&] { plain.onFrame(); });
  ratio(
      "call_from_script_to_plain_interface", 1.25, [&] { counter.Ring(bell); }, [&] { plain.Ring(*bell); });

  counter.Ring(bell);
  const size_t before = domain->memoryUsed();
  for (int i = 0; i < 10; ++i) counter.onFrame();
  counter.Ring(bell);
  printResult("script_calls_allocate", static_cast<double>(domain->memoryUsed() - before), "bytes", 0);

  printResult("endless_script_holds_client", longestHold(*domain), "s", 3);
});

}  // namespace
}  // namespace Ostra::bench
