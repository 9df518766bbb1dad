#include "InterpreterTest.h"
#include "interpreter/Lua.h"

namespace Ostra {

using testing::HasSubstr;
using namespace std::chrono_literals;

TEST_F(InterpreterTest, ClassesAreFoundByFullNameAndMethodsByArgumentCount) {
  run(R"(
    local Shop = class("HotScript.Shop.Panel_Shop")
    function Shop:__init(title) self.title = title end
    function Shop:Open() return "plain" end
    function Shop:Describe(a, b) return self.title .. a .. b end
    function Shop.Count(a) return a + 1 end

    local Normal = class("HotScript.Shop.Panel_Shop/Normal", Shop)
    function Normal:Open(page) return page end
  )");
  ASSERT_EQ(domain->types().size(), 2u);
  EXPECT_EQ(domain->types()[1].TypeFullName(), "HotScript.Shop.Panel_Shop/Normal");
  EXPECT_FALSE(domain->type("HotScript.Shop"));
  EXPECT_FALSE(domain->create("HotScript.Shop"));

  const Value title = "Altar";
  const HotObject panel = domain->create("HotScript.Shop.Panel_Shop/Normal", {&title, 1});
  EXPECT_EQ(panel.call("Open", {3}), Value(3));
  // Open(page) needs an argument, so this call finds Open() of the base class.
  EXPECT_EQ(panel.call("Open"), Value("plain"));
  EXPECT_EQ(panel.call("Describe", {" of ", 2}), Value("Altar of 2"));
  EXPECT_FALSE(domain->method(panel, "Describe", 1));
  EXPECT_TRUE(domain->method(panel, "Describe", ScriptDomain::kAnyCount));

  const Value one = 1;
  EXPECT_EQ(domain->invoke("HotScript.Shop.Panel_Shop", "Count", {}, {&one, 1}), Value(2));
  EXPECT_THAT(
      errorOf([&] { domain->invoke("HotScript.Shop.Panel_Shop", "Missing"); }), HasSubstr("Panel_Shop.Missing"));
}

TEST_F(InterpreterTest, ErrorNamesFileAndLineAndLaterCallsWork) {
  EXPECT_THAT(errorIn("local a = 1\nlocal b = a.b.c"), HasSubstr("Test.lua:2: attempt to index"));
  EXPECT_THAT(errorIn("local a = = 1"), HasSubstr("Test.lua:1: unexpected symbol"));
  EXPECT_THAT(errorIn("\nclass('Shop', Scren)"), HasSubstr("Test.lua:2: the base class of 'Shop' doesn't exist"));
  run("class('Screen').Open = function(self)\n  error('no page')\nend");
  const std::string error = errorOf([&] { domain->create("Screen").call("Open"); });
  EXPECT_THAT(error, HasSubstr("Test.lua:2: no page"));
  EXPECT_THAT(error, HasSubstr("stack traceback"));
  EXPECT_EQ(eval("1 + 1"), Value(2));
}

TEST_F(InterpreterTest, ScriptsCantLeaveTheSandbox) {
  for (const char* attempt : {
           "io.open('/etc/passwd')",
           "os.execute('true')",
           "os.getenv('HOME')",
           "require 'os'",
           "require '/etc/passwd'",
           "package.loadlib('libc.so.6', 'system')",
           "debug.getregistry()",
           "dofile('/etc/passwd')",
           "loadfile('/etc/passwd')",
           "load('\\27Lua')",
           "string.dump(function() end)",
           "getmetatable(native.Curve()).__gc(nil)",
           "setmetatable({}, {__gc = function() end})",
           "native.NoSuchClass()",
           "native['GenUtil::Util::FileUtil'].ReadFile('/etc/passwd')",
           "native.AppPersistentDataPathFileHelper.GetLocalFile('x')",
           "native.Curve().keys.x.y = 1",
       })
    EXPECT_THAT(errorIn(attempt), HasSubstr("Test.lua:1:")) << attempt;
  EXPECT_THAT(errorIn("\x1bLua"), HasSubstr("attempt to load a binary chunk"));
}

TEST_F(InterpreterTest, EndlessScriptIsStopped) {
  domain = ScriptDomain::make({.time = 50ms});
  for (const std::string& script : std::initializer_list<std::string>{
           "while true do end",
           "while true do pcall(error) end",
           "while true do pcall(function() while true do end end) end",
           "while true do xpcall(error, function() while true do end end) end",
           "local function again() while true do pcall(again) end end again()",
           "while true do local c = coroutine.wrap(function() while true do end end) pcall(c) end",
           "local C = class('C') C.__gc = function() while true do end end C()",
           "string.rep('', 1 << 60)",
           "table.move({}, 1, 1 << 60, 2, {})",
           // The next four scripts pass a list with a length of at least 2^60 to a table function. Lua's own table
           // functions can't be interrupted while they loop over such a list.
           "table.insert(setmetatable({}, {__len = function() return 1 << 60 end, __newindex = rawequal}), 1, 0)",
           "table.concat(setmetatable({}, {__len = function() return 1 << 60 end, __index = type}))",
           "table.insert(" + vastList() + ", 1, 0)",
           "table.remove(" + vastList() + ", 1)",
           "local list = {} for i = 1, 99999 do list[i] = ('x'):rep(99999) .. i end table.sort(list)",
           "('a'):rep(60):find(('a?'):rep(60) .. ('a'):rep(60))",
           "pcall(string.match, ('a'):rep(9999), '.-.-.-.-b') while true do end",
           "for _ in ('a'):rep(9999):gmatch('a*a*a*a*b') do end",
           "('a'):rep(9999):gsub('.-.-.-.-b', '')",
           "local function close() while true do end end "
           "coroutine.wrap(function() local t <close> = setmetatable({}, {__close = close}) close() end)()",
           "local t <close> = setmetatable({}, {__close = function() while true do end end})",
           "rawget, type = math.abs, math.abs setmetatable({}, {__gc = function() while true do end end})",
           "error(setmetatable({}, {__tostring = function() while true do end end}))",
       }) {
    const std::string error = errorIn(script);
    if (!script.starts_with("string.rep")) EXPECT_NE(error, "") << script;
    EXPECT_EQ(eval("1 + 1"), Value(2)) << script;  // the time limit starts again for each call
  }
  run("local A = class('A') A.__base = A A.Instance = A()");
  EXPECT_THAT(errorOf([&] { domain->invoke("A", "Missing"); }), HasSubstr("no such method"));
  // The time limit starts again for each call from the client.
  run("class('Counter').Count = function() for i = 1, 1000000 do end end");
  for (int i = 0; i < 30; ++i) domain->invoke("Counter", "Count");
}

TEST_F(InterpreterTest, TableFunctionsWorkAsInStandardLua) {
  run(R"(
    local list = {}
    for _, word in ipairs {"c", "a", "d"} do table.insert(list, word) end
    table.insert(list, 2, "b")
    table.insert(list, 5, "e")
    texts = table.concat(list) .. table.concat(list, ",", 2, 4)
    table.sort(list)
    texts = texts .. " " .. table.concat(list)
    table.sort(list, function(a, b) return a > b end)
    texts = texts .. " " .. table.concat(list) .. table.remove(list) .. table.remove(list, 1) .. table.concat(list)
    texts = texts .. select("#", table.unpack(list, 1, 4)) .. select(3, table.unpack(list))
    texts = texts .. tostring(table.remove({})) .. tostring(table.remove(list, 4)) .. #list
  )");
  EXPECT_EQ(eval("texts"), Value("cbadeb,a,d abcde edcbaaedcb4bnilnil3"));
  EXPECT_THAT(errorIn("table.insert({}, 3, 1)"), HasSubstr("Test.lua:1: bad argument #2 to 'insert'"));
  EXPECT_THAT(errorIn("table.remove({}, 3)"), HasSubstr("Test.lua:1: bad argument #2 to 'remove'"));
  EXPECT_THAT(errorIn("table.concat {1, {}}"), HasSubstr("invalid value (at index 2)"));
}

TEST_F(InterpreterTest, SharedMetatablesCantBeChanged) {
  EXPECT_THAT(errorIn("getmetatable('').__tostring = 5 error('x')"), HasSubstr("Test.lua:1: attempt to index"));
  EXPECT_THAT(errorIn("error(setmetatable({}, {__tostring = function() error('again') end}))"), HasSubstr("again"));
}

// Compares results and errors with those of the standard library, also for random patterns.
TEST_F(InterpreterTest, TextPatternsWorkAsInStandardLua) {
  const std::string script = R"lua(
    local answers = {}
    local function note(...)
      for i = 1, select("#", ...) do answers[#answers + 1] = tostring((select(i, ...))) end
    end
    local function try(text, pattern, start)
      note(pattern, pcall(string.find, text, pattern, start))
      note(pcall(string.match, text, pattern, start))
      note(pcall(string.gsub, text, pattern, "<%0%1>", start))
      note(pcall(string.gsub, text, pattern, {a = 1, b = false, ab = "x"}))
      note(pcall(string.gsub, text, pattern, function(a, b) return b and a .. b end))
      note(pcall(function() for a, b in text:gmatch(pattern, start) do note(a, b) end end))
    end
    for _, pattern in ipairs {"^%s*(.-)%s*$", "%f[%w]%w+", "(%a)%1", "%b()", "()b()", "[^%s-]+", "[]a]", "[a-]", "%", "[a",
        "%b", "%f", "(a", "a)", "%1", "", "^", "$", "^a", "a$", ".", "%%", "\0", "[%a-z]", "(.)(.)(.)"} do
      try("  ab-ba (a(b)) aab] 50% \0 字 ", pattern)
    end
    local parts = {"a", "b", ".", "%a", "%S", "[ab]", "[^a]", "(", ")", "()", "*", "+", "-", "?", "^", "$", "%1", "%b()",
      "%f[a]", "[", "%"}
    math.randomseed(7)
    for i = 1, 5000 do
      local pattern = {}
      for j = 1, math.random(6) do pattern[j] = parts[math.random(#parts)] end
      try("aab (ba)b a", table.concat(pattern), math.random(-13, 13))
    end
    result = table.concat(answers, "\n")
  )lua";
  domain = ScriptDomain::make({.time = 1min});
  run(script);
  const std::unique_ptr<lua_State, void (*)(lua_State*)> plain(luaL_newstate(), &lua_close);
  luaL_openlibs(plain.get());
  ASSERT_EQ(luaL_loadbufferx(plain.get(), script.data(), script.size(), "@Test.lua", "t"), LUA_OK);
  ASSERT_EQ(lua_pcall(plain.get(), 0, 0, 0), LUA_OK) << lua_tostring(plain.get(), -1);
  lua_getglobal(plain.get(), "result");
  size_t length = 0;
  const char* expected = lua_tolstring(plain.get(), -1, &length);
  const std::string answers = domain->global("_G").get("result").as<std::string>();
  const auto same = std::ranges::mismatch(answers, std::string_view(expected, length)).in1 - answers.begin();
  EXPECT_TRUE(answers == std::string_view(expected, length)) << answers.substr(static_cast<size_t>(same), 200);
}

TEST_F(InterpreterTest, MemoryIsLimited) {
  domain = ScriptDomain::make({.memory = 4 << 20});
  EXPECT_THAT(errorIn("text = ('x'):rep(1 << 30)"), HasSubstr("not enough memory"));
  EXPECT_THAT(errorIn("local all = {} while true do all[#all + 1] = {} end"), HasSubstr("not enough memory"));
  EXPECT_THAT(errorOf([&] { domain->type(std::string(8 << 20, 'x')); }), HasSubstr("not enough memory"));
  EXPECT_EQ(eval("1 + 1"), Value(2));
  EXPECT_THAT(errorIn("error 'still described'"), HasSubstr("Test.lua:1: still described"));
  EXPECT_LT(domain->memoryUsed(), size_t{4} << 20);
}

TEST_F(InterpreterTest, ValuesPassThroughScriptsUnchanged) {
  run("class('Echo').Say = function(value) return value end");
  for (const Value& value :
      {Value(true), Value(-7), Value(int64_t{1} << 40), Value(0.25), Value("字"), Value(vec3(1, 2, 3)),
          Value(ValueList{1, "two", ValueList{3}}), Value(ValueMap{{"a", 1}, {"b", ValueMap{{"c", "d"}}}}), Value()})
    EXPECT_EQ(domain->invoke("Echo", "Say", {}, {&value, 1}), value) << value.text();

  const HotObject object = domain->create("Echo");
  const Value held = TypeConverter<HotObject>::toValue(object);
  EXPECT_EQ(*domain->invoke("Echo", "Say", {}, {&held, 1}).as<std::shared_ptr<HotObject>>(), object);
  EXPECT_THAT(errorIn("local t = {} t[1] = t native.Curve().keys = t"), HasSubstr("contains itself"));
}

TEST_F(InterpreterTest, JsonFillsAnObjectByFieldName) {
  run(R"(
    local Param = class("HotScript.Panel_Shop.Param")
    Param.Page = 0
    function Param:Describe() return self.Page .. self.ListID .. self.Items[2].Name end
  )");
  const HotObject param = domain->create("HotScript.Panel_Shop.Param");
  domain->fill(
      param, parseJson(R"({"Page": 3, "ListID": "A", "Items": [{}, {"Name": "B"}], "Describe": 1})", "a test"));
  EXPECT_EQ(param.call("Describe"), Value("3AB"));
}

TEST_F(InterpreterTest, ScriptObjectsKeepTheirDomainAlive) {
  run("class('Guide').IsOver = function(self) return self.over end");
  const HotObject guide = domain->create("Guide");
  guide.set("over", true);
  domain = nullptr;
  EXPECT_EQ(guide.call("IsOver"), Value(true));
  guide.domain().close();
  EXPECT_THAT(errorOf([&] { guide.call("IsOver"); }), HasSubstr("after the end of the script"));
}

TEST_F(InterpreterTest, CallbacksDontKeepAClosedDomain) {
  run("class('Guide').Get = function() return function() return 1 end end");
  const Value callback = domain->invoke("Guide", "Get");
  const std::weak_ptr<ScriptDomain> closed = domain;
  std::exchange(domain, nullptr)->close();
  EXPECT_TRUE(closed.expired());
  EXPECT_EQ(callback.as<std::shared_ptr<UntypedFunction>>()->call({}), Value());
}

TEST_F(InterpreterTest, OnlyCoroutinesCanBeResumed) {
  // Returns the main thread of the script, which is no coroutine.
  run("class('Main').Get = function() return coroutine.running() end");
  const HotObject main = ScriptDomain::routine(domain->invoke("Main", "Get"));
  EXPECT_THAT(errorOf([&] { domain->resume(main); }), HasSubstr("Only a coroutine"));
  EXPECT_THAT(errorOf([&] { domain->resume(domain->type("Main")); }), HasSubstr("Only a coroutine"));
  EXPECT_THAT(errorOf([&] { ScriptDomain::routine(Value()); }), HasSubstr("holds none"));
}

TEST_F(InterpreterTest, ScriptMayReleaseItsOwnDomainWhileItRuns) {
  HotObject screen;
  run("class('Screen').Close = function(self, drop) drop() return self.name end");
  screen = domain->create("Screen");
  screen.set("name", "Shop");
  ScriptDomain& running = *domain;
  const Callback<> drop = [&] {
    screen = {};
    domain = nullptr;
  };
  EXPECT_EQ(running.call(running.method(screen, "Close", 1), screen, std::array<Value, 1>{drop}), Value("Shop"));
}

}  // namespace Ostra
