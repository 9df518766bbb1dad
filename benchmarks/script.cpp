#include <unordered_map>

#include "Bench.h"
#include "interpreter/Lua.h"
#include "script/CoreFunction.h"
#include "script/Helper.h"
#include "script/RT.h"
#include "world/World.h"

namespace Ostra::bench {
namespace {

using benchmark::DoNotOptimize;
using namespace KvLisp;

struct BaselineLua {
  BaselineLua() : lua(luaL_newstate()) {}
  ~BaselineLua() { lua_close(lua); }
  operator lua_State*() const { return lua; }
  lua_State* lua;

  void load(const std::string& text) const {
    if (luaL_loadbufferx(lua, text.data(), text.size(), "test", "t") != LUA_OK) throw Error(lua_tostring(lua, -1));
  }
};

// The same skill in the game's script language and in Lua. {0}, {1} and {2} are replaced by numbers, so that the copies
// differ.
constexpr char kScriptSkill[] = R"((Effects ; 技能 {0}
  "Strike{0}" (EffectSeq [
    (EffectAnimator {{:AnimName "attack_{1}" :Time {2}.5}})
    (EffectSearchUnit {{:Camp "Enemy" :UnitType "Hero;Soldier" :Area (CircleArea Position{1} {2}.25)
                       :Effect (EffectDamage {{:AttackPercent (+ 0.5 (* Level{1} 0.{2})) :BaseCrit {0} :Type 1}})}})
    (EffectWait {{:Time 0.{2}}})]))
)";
constexpr char kLuaSkill[] = R"(Effects{{ -- 技能 {0}
  Strike{0} = EffectSeq{{
    EffectAnimator{{AnimName = "attack_{1}", Time = {2}.5}},
    EffectSearchUnit{{Camp = "Enemy", UnitType = "Hero;Soldier", Area = CircleArea(Position{1}, {2}.25),
                     Effect = EffectDamage{{AttackPercent = 0.5 + Level{1} * 0.{2}, BaseCrit = {0}, Type = 1}}}},
    EffectWait{{Time = 0.{2}}}}}}}
)";

// Returns 10 MB of scripts in files of 32 KB.
std::vector<std::string> files(const char* skill) {
  std::vector<std::string> files(repetitions(320));
  int number = 0;
  for (std::string& file : files)
    for (; file.size() < 32'768; ++number)
      file += fmt::format(fmt::runtime(skill), number, number % 97, 1 + number % 89);
  return files;
}

void measureReading() {
  const auto scripts = files(kScriptSkill), chunks = files(kLuaSkill);
  const BaselineLua lua;
  ratio(
      "script_read_to_lua", 1,
      [&] {
        for (const std::string& text : scripts) DoNotOptimize(ASTTree::ParseString("skill", text).Roots.size());
      },
      [&] {
        for (const std::string& text : chunks) {
          lua.load(text);
          lua_pop(lua, 1);
        }
      });
}

// A fighter with properties for the scripts. Scripts in both languages call a C++ function to read them.
struct ScriptBenchFighter : Referable {
  struct PropertyNameHash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
  };
  float property(std::string_view name) const { return properties.find(name)->second; }
  std::unordered_map<std::string, float, PropertyNameHash, std::equal_to<>> properties{
      {"HP", 120}, {"MaxHP", 300}, {"Attack", 35}, {"Defence", 12}, {"Speed", 2.5f}, {"Level", 7}};
};

NodeRef unitGetProperty(Args args, Context& context, Unit* unit, Ability* ability) {
  const auto values = CoreFunction::EvalArgs(args, context, unit, ability);
  const auto fighter = as<ObjectNode>(values[0])->Val.as<Ref<ScriptBenchFighter>>();
  return makeNode<FloatNode>(fighter->property(as<StringNode>(values[1])->Val.text()));
}

struct ScriptBenchmarkCase {
  const char *name, *script, *lua;
  int options = 0;  // if the script returns a map: number of values that C++ reads from this map
};

constexpr ScriptBenchmarkCase kScriptCases[] = {
    {"arithmetic", "(+ (* Level 2.5) (- 100.0 Armour) 3)", "return Level * 2.5 + (100.0 - Armour) + 3"},
    {"properties",
        "(* (UnitGetProperty Unit \"Attack\") (/ (UnitGetProperty Unit \"HP\") (UnitGetProperty Unit \"MaxHP\")))",
        "return UnitGetProperty(Unit, 'Attack') * (UnitGetProperty(Unit, 'HP') / UnitGetProperty(Unit, 'MaxHP'))"},
    {"calls", "(Damage 1.5)", "return Damage(1.5)"},
    {"choice", "(case Kind 1 (+ Level 1) 2 (* Level 2) 3 (- Level 3))",
        "if Kind == 1 then return Level + 1 elseif Kind == 2 then return Level * 2 elseif Kind == 3 then return Level "
        "- 3 end"},
    {"options", "{:Camp \"Enemy\" :Duration (+ 1.0 Level) :Radius 3.5 :Number 2 :UnitType \"Hero;Soldier\"}",
        "return {Camp = 'Enemy', Duration = 1.0 + Level, Radius = 3.5, Number = 2, UnitType = 'Hero;Soldier'}", 2},
};

void measureEvaluation() {
  ScriptBenchFighter fighter;
  RT::InitRuntime();
  Context& main = RT::Main();
  main.Define("UnitGetProperty", makeNode<FunctionNode>(unitGetProperty));
  // Nested scopes as in a battle: the unit has abilities, and an ability has effects.
  const ContextRef unit = makeContext(&main), ability = makeContext(unit), effect = makeContext(ability);
  unit->Define("Unit", makeNode<ObjectNode>(Handle(&fighter)));
  RT::EvaluateTree(ASTTree::ParseString("", R"((def Level 7.0) (def Armour 12.0) (def Kind 2)
      (def Damage (fn [rate] (* rate (UnitGetProperty Unit "Attack")))))"),
      *effect, nullptr, nullptr);

  const BaselineLua lua;
  lua_register(lua, "UnitGetProperty", [](lua_State* lua) {
    size_t length = 0;
    const char* name = luaL_checklstring(lua, 2, &length);
    lua_pushnumber(lua, static_cast<const ScriptBenchFighter*>(lua_touserdata(lua, 1))->property({name, length}));
    return 1;
  });
  lua_pushlightuserdata(lua, &fighter);
  lua_setglobal(lua, "Unit");
  lua.load(
      "Level = 7.0 Armour = 12.0 Kind = 2 function Damage(rate) return rate * UnitGetProperty(Unit, 'Attack') end");
  lua_call(lua, 0, 0);

  std::vector<Work> ours, peers;
  for (const ScriptBenchmarkCase& scriptCase : kScriptCases) {
    ours.emplace_back([&scriptCase, &effect, node = ASTTree::ParseString("", scriptCase.script).Roots[0]] {
      const NodeRef result = RT::Evaluate(node, *effect);
      if (!scriptCase.options) return DoNotOptimize(RT::EvalNode_IntOrFloat(result));
      const auto options = RT::EvalNode(result, *effect).as<std::shared_ptr<ScriptMap>>();
      DoNotOptimize(Helper::GetMapValue(options, ":Duration", -1.0f));
      DoNotOptimize(Helper::GetMapValue(options, ":Number", 0));
    });
    lua.load(scriptCase.lua);
    peers.emplace_back([&scriptCase, &lua, function = luaL_ref(lua, LUA_REGISTRYINDEX)] {
      lua_rawgeti(lua, LUA_REGISTRYINDEX, function);
      lua_pcall(lua, 0, 1, 0);
      if (scriptCase.options) {
        lua_getfield(lua, -1, "Duration");
        lua_getfield(lua, -2, "Number");
        DoNotOptimize(lua_tonumber(lua, -2) + lua_tonumber(lua, -1));
      } else {
        DoNotOptimize(lua_tonumber(lua, -1));
      }
      lua_settop(lua, 0);
    });
    ratio(fmt::format("script_{}_to_lua", scriptCase.name), 2, ours.back(), peers.back());
  }
  const auto all = [](const std::vector<Work>& works) {
    return [&works] {
      for (const Work& work : works) work();
    };
  };
  ratio("script_evaluate_to_lua", 2, all(ours), all(peers));
  ours.clear();
  RT::Clear();
}

const BenchmarkSuite kScript("script", [] {
  const World world;
  measureReading();
  measureEvaluation();
});

}  // namespace
}  // namespace Ostra::bench
