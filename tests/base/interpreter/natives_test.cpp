#include <ctime>
#include <numeric>

#include "InterpreterTest.h"
#include "canvas/TemplateBoundEvent.h"
#include "core/Singletons.h"
#include "interpreter/HotProxy.h"
#include "objects/Component.h"

namespace Ostra {

using namespace std::chrono_literals;
using testing::HasSubstr;

namespace {

enum class Metal : int32_t { Iron, Gold };

struct Price {
  int32_t gems = 0;
  std::string token;
};

struct Offer {
  std::string name;
  Price price;
  std::vector<int32_t> counts;
  Metal metal = Metal::Iron;
  Color color;
  Callback<> onBought;
  Callback<std::string, int32_t> onCounted;
  std::shared_ptr<Price> discount;
  static int32_t taxed(int32_t gems) { return gems + 1; }
  int32_t cost(int32_t count) { return count * price.gems; }
  int32_t cost(int32_t count, int32_t tax) { return count * price.gems + tax; }
  void fail() { throw Error("sold out"); }
  // Calls a function. Returns false if it fails.
  static bool attempt(const Value& function) {
    try {
      function.as<std::shared_ptr<UntypedFunction>>()->call({});
      return true;
    } catch (const std::exception&) {
      return false;
    }
  }
  void shareWith(std::shared_ptr<Offer> other) { other->onBought = onBought; }
  // Keeps the main thread busy until the process has used this much processor time.
  static void work(double seconds) {
    for (const std::clock_t start = std::clock(); std::clock() - start < seconds * CLOCKS_PER_SEC;) {
    }
  }
};

struct Stall : Component {
  int32_t opened = 0;
  int32_t width = 1, measured = 0;
  TemplateBoundEvent<int32_t> onOpened;
  Event<int32_t> onClosed;
  void Open(std::shared_ptr<Offer> offer) {
    opened += offer->price.gems;
    onOpened(opened);
    onClosed(100);
  }
  void onFieldSet() override { ++measured; }
};

struct Chest {
  Chest() = default;
  explicit Chest(int32_t size) : size(size) {}
  int32_t size = 0;
  std::map<int64_t, std::string> keys;
  std::vector<std::pair<std::string, int32_t>> days;
  std::shared_ptr<std::vector<std::string>> names;
  std::set<int32_t> marks;
  OrderedMap<int32_t, std::string> byPlace;
  Event<std::string> onOpened;
  Json news;

  static inline Json told;
  static void tell(const Json& news) { told = news; }
  static int32_t total(std::span<const int32_t> numbers) { return std::accumulate(numbers.begin(), numbers.end(), 0); }
  void open(std::string by) { onOpened(by); }
  std::string put(int32_t number) {
    if (number < 0) throw Error("below zero");
    return fmt::format("number {} ", number);
  }
  std::string put(const std::string& text) { return fmt::format("text {} ", text); }
  std::string put(const std::vector<int32_t>& list) { return fmt::format("list {}", list.size()); }
};

struct Bank : Singleton<Bank> {};

const MemberTable<Bank> kBank = {};
const EnumTable<Metal> kMetal = Members<Metal::Iron, Metal::Gold>{};
const MemberTable<Price> kPrice = Members<&Price::gems, &Price::token>{};
const MemberTable<Offer> kOffer = Members<&Offer::name, &Offer::price, &Offer::counts, &Offer::metal, &Offer::color,
    &Offer::onBought, &Offer::onCounted, &Offer::discount, &Offer::taxed, taking<int32_t>(&Offer::cost),
    taking<int32_t, int32_t>(&Offer::cost), &Offer::fail, &Offer::shareWith, &Offer::attempt, &Offer::work>{};
const MemberTable<Chest> kChest = {
    Members<&Chest::size, &Chest::keys, &Chest::days, &Chest::names, &Chest::marks, &Chest::byPlace, &Chest::onOpened,
        &Chest::news, &Chest::tell, &Chest::total, &Chest::open, taking<int32_t>(&Chest::put),
        taking<const std::string&>(&Chest::put), taking<const std::vector<int32_t>&>(&Chest::put)>{},
    {"Of", &made<Chest, int32_t>},
};
const MemberTable<Stall> kStall = Members<&Stall::width, &Stall::onOpened, &Stall::onClosed, &Stall::Open>{};

std::string nameOf(const Type& type) { return "native['" + type.name() + "']"; }

}  // namespace

class NativesTest : public InterpreterTest {
protected:
  NativesTest() {
    run("Offer, Metal, Chest = " + nameOf(typeOf<Offer>()) + ", " + nameOf(typeOf<Metal>()) + ", " +
        nameOf(typeOf<Chest>()));
  }
  // Defines a function as the method `Run` of a new class, and calls it.
  Value call(const std::string& function, std::initializer_list<Value> arguments = {}) {
    run("class('Shop" + std::to_string(++calls_) + "').Run = " + function);
    return domain->invoke("Shop" + std::to_string(calls_), "Run", {}, {arguments.begin(), arguments.size()});
  }

private:
  int calls_ = 0;
};

TEST_F(NativesTest, ScriptsUseTheFieldsAndMethodsOfRecords) {
  const auto offer = std::make_shared<Offer>();
  offer->price.gems = 5;
  offer->discount = std::make_shared<Price>();
  EXPECT_EQ(call(R"(function(offer)
    offer.name = "Sword"
    offer.price.token = "Tok"
    offer.counts = {1, 2, offer.price.gems}
    offer.metal = Metal.Gold
    offer.color = {r = 1, g = 0.5, b = 0, a = 1}
    offer.discount.gems = offer:cost(2) + offer:cost(2, 1) + Offer.taxed(1)
    return offer.color.g
  end)",
                {offer}),
      Value(0.5));
  EXPECT_EQ(offer->name, "Sword");
  EXPECT_EQ(offer->price.token, "Tok");
  EXPECT_EQ(offer->counts, (std::vector<int32_t>{1, 2, 5}));
  EXPECT_EQ(offer->metal, Metal::Gold);
  EXPECT_EQ(offer->color, Color(1, 0.5f, 0, 1));
  EXPECT_EQ(offer->discount->gems, 23);
}

TEST_F(NativesTest, ListsMapsAndPairsBecomeLuaTables) {
  run(R"(
    chest = Chest{keys = {[7] = "gold"}, days = {{"Monday", 2}, {"Tuesday"}}, names = {"Ann", "Bob"}, marks = {3, 1, 3}}
    chest.byPlace = {"first", "second"}
  )");
  EXPECT_EQ(eval("chest.keys['7'] .. chest.days[1][1] .. chest.days[1][2] .. chest.days[2][2]"), Value("goldMonday20"));
  EXPECT_EQ(eval("#chest.names .. chest.names[2] .. #chest.marks .. chest.marks[1]"), Value("2Bob21"));
  EXPECT_EQ(eval("chest.byPlace['1'] .. chest.byPlace['2']"), Value("firstsecond"));
  EXPECT_EQ(eval("Chest().names"), Value());
  EXPECT_EQ(eval("Chest.total({4, 5}) + Chest():total({1})"), Value(10));
}

TEST_F(NativesTest, OverloadIsChosenByItsArguments) {
  run("chest = Chest.Of(5)");
  EXPECT_EQ(eval("chest:put(2) .. chest:put('two') .. chest:put({1, 2, 3})"), Value("number 2 text two list 3"));
  EXPECT_THAT(errorIn("chest:put(Chest())"), HasSubstr("Test.lua:1:"));
  EXPECT_THAT(errorIn("chest:put(-1)"), HasSubstr("below zero"));  // the overload fits, but throws
}

TEST_F(NativesTest, FunctionAssignedToAnEventReplacesItsListeners) {
  run(R"(
    chest, heard = Chest(), ""
    chest.onOpened:add(function() heard = heard .. "first " end)
    chest.onOpened = function(by) heard = heard .. by end
  )");
  eval("chest:open('Ann')");
  run("chest.onOpened = nil");
  eval("chest:open('Bob')");
  EXPECT_EQ(eval("heard"), Value("Ann"));
}

TEST_F(NativesTest, JsonSurvivesTheRoundTripThroughAScript) {
  const Json answer = parseJson(R"({"list": [], "map": {}, "id": 9007199254740993, "none": null, "text": "",
      "deep": [{"none": null}, null, [1, null], {"x": 3, "y": 4}, {"b": 1.5, "a": null}]})",
      "an answer");
  const Value handed = TypeConverter<Json>::toValue(answer);
  call("function(answer) chest = Chest() chest.news = answer Chest.tell(answer) end", {handed});
  EXPECT_EQ(Chest::told, answer);
  EXPECT_EQ(eval("chest").as<std::shared_ptr<Chest>>()->news, answer);
  Json back;
  TypeConverter<Json>::fromValue(
      call("function(answer) return {map = answer.map, list = answer.list} end", {handed}), back);
  EXPECT_EQ(back, parseJson(R"({"list": [], "map": {}})", "what came back"));

  call("function(answer) answer.none = 5 answer.map.a = 1 answer.deep[1].more = 2 Chest.tell(answer) end", {handed});
  EXPECT_EQ(Chest::told.at("none"), Json(5));
  EXPECT_EQ(Chest::told.at("map"), parseJson(R"({"a": 1})", "a map"));
  EXPECT_EQ(Chest::told.at("deep").at(0), parseJson(R"({"more": 2, "none": null})", "a map"));
}

TEST_F(NativesTest, ScriptsCreateRecordsButNoServicesOrComponents) {
  const auto made = call("function() return Offer{name = 'Bow', price = {gems = 3}, discount = {token = 'A'}} end")
                        .as<std::shared_ptr<Offer>>();
  EXPECT_EQ(made->name, "Bow");
  EXPECT_EQ(made->price.gems, 3);
  EXPECT_EQ(made->discount->token, "A");
  EXPECT_THAT(errorIn("Offer{price = {gold = 3}}"), testing::HasSubstr("has no field 'gold'"));
  for (const Type* service : {&typeOf<Bank>(), &typeOf<Stall>()})
    EXPECT_THAT(errorIn(nameOf(*service) + "()"), testing::HasSubstr("Scripts can't create a"));
}

TEST_F(NativesTest, ClientExceptionsBecomeScriptErrors) {
  const auto offer = std::make_shared<Offer>();
  const std::pair<const char*, const char*> faults[] = {
      {"offer:fail()", "sold out"},
      {"return offer.price.gold", "has no member 'gold'"},
      {"offer.price.gems = 1.5", "doesn't fit"},
      {"offer.price.gems = 'x'", "doesn't fit"},
      {"offer.name = 3", "not text"},
      {"offer.color = nil", "holds none, not"},
      {"offer.counts = nil", "holds none, not"},
      {"offer:cost()", "another number of arguments"},
      {"offer.cost(3, 4)", "write object:cost(...)"},
      {"offer.price.cost = 1", "no field 'cost'"},
  };
  for (const auto& [statement, message] : faults)
    EXPECT_THAT(errorOf([&] { call(std::string("function(offer)\n") + statement + " end", {offer}); }),
        testing::AllOf(testing::HasSubstr("Test.lua:2:"), testing::HasSubstr(message)))
        << statement;
  EXPECT_EQ(call("function(offer) return (pcall(offer.fail, offer)) end", {offer}), Value(false));
}

TEST_F(NativesTest, CallbackErrorReachesTheClientAndNotTheOuterScript) {
  for (const char* fault : {"return {[true] = 1}", "error({})", "return ('x'):rep(1 << 40)",
           "local deep = {} for i = 1, 99 do deep = {deep} end return deep"})
    EXPECT_EQ(call(fmt::format("function() return Offer.attempt(function() {} end) end", fault)), Value(false))
        << fault;
}

// A single long operation of the client doesn't count toward the time limit. Many short ones do, and so do the scripts
// that the client calls.
TEST_F(NativesTest, TimeLimitDoesntCountTheClientsOwnWork) {
  domain = ScriptDomain::make({.time = 100ms});
  run("Offer = " + nameOf(typeOf<Offer>()));
  EXPECT_EQ(call("function() Offer.work(0.5) return 'done' end"), Value("done"));
  for (const char* script : {
           "while true do Offer.taxed(1) end",
           "Offer.attempt(function() while true do end end) while true do end",
           "while true do Offer.attempt(function() while true do pcall(Offer.taxed, 1) end end) end",
           "while true do pcall(coroutine.wrap(function() Offer.attempt(function() while true do end end) end)) end",
       })
    EXPECT_THAT(errorIn(script), testing::HasSubstr("runs for too long")) << script;
}

TEST_F(NativesTest, MemoryLimitIncludesClientObjectsMadeByScripts) {
  domain = ScriptDomain::make({.memory = 4 << 20, .time = 10s});
  run("Offer = " + nameOf(typeOf<Offer>()));
  run("class('Keeper').Keep = function(object) kept = object end");
  const Value object = makeObject("Tree");
  domain->invoke("Keeper", "Keep", {}, {&object, 1});
  for (const std::string& script : std::initializer_list<std::string>{
           "local list = {} for i = 1, 40 do list = {list, list} end Offer{counts = list}",
           "Offer{counts = " + vastList() + "}",
           "local all, text = {}, ('x'):rep(1 << 20) while true do all[#all + 1] = Offer{name = text} end",
           "while true do kept:copy(kept) end",
       }) {
    EXPECT_THAT(errorIn(script), testing::HasSubstr("not enough memory")) << script;
    EXPECT_EQ(eval("1 + 1"), Value(2));
  }
}

TEST_F(NativesTest, ScriptsCallCallbacksAndAssignFunctionsToThem) {
  const auto offer = std::make_shared<Offer>();
  int bought = 0;
  offer->onBought = [&] { ++bought; };
  call(R"(function(offer)
    offer.onBought()
    offer.onCounted = function(name, count) offer.name = name .. count end
  end)",
      {offer});
  EXPECT_EQ(bought, 1);
  offer->onCounted("Arrow", 20);
  EXPECT_EQ(offer->name, "Arrow20");
}

TEST_F(NativesTest, ScriptsUseComponentsThroughHandles) {
  const Ref<Object> object = makeObject("Market");
  const Ref<Stall> stall = object->add<Stall>();
  EXPECT_EQ(call("function(object, stall) return object:component('" + typeOf<Stall>().name() +
                     "') == stall and stall:object() == object end",
                {object, stall}),
      Value(true));
  call(R"(function(stall)
    kept, heard = stall, 0
    local listener = function(count) heard = heard + count end
    stall.onOpened:add(listener)
    stall:Open({price = {gems = 4}})
    stall.onOpened:remove(listener)
    stall.onClosed:add(listener)
    stall:Open(Offer{price = {gems = 4}})
    stall.width = 7
  end)",
      {stall});
  EXPECT_THAT(errorIn("kept.onOpened.add(kept, print)"), testing::HasSubstr("Write event:add"));
  EXPECT_THAT(errorIn("kept.onOpened.remove(Offer{}, print)"), testing::HasSubstr("Write event:add"));
  EXPECT_EQ(stall->opened, 8);
  EXPECT_EQ(stall->width, 7);
  EXPECT_EQ(stall->measured, 1);  // onFieldSet was called once, for the width
  EXPECT_EQ(eval("heard"), Value(104));

  destroy(object);
  EXPECT_EQ(eval("alive(kept)"), Value(false));
  frames();
  EXPECT_THAT(errorIn("kept.width = 1"), testing::HasSubstr("was destroyed"));
}

// Proxies for objects of the script module.

namespace {

class IGuide : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectProperty<bool> IsRunning{this, "IsRunning"};
  ScriptObjectProperty<int32_t> Level{this, "Level"};
  ScriptObjectMethod<std::string(std::string, int64_t)> Describe{this, "Describe"};
  ScriptObjectMethod<int32_t()> Count{this, "Count"};
  ScriptObjectMethod<std::vector<std::string>()> Names{this, "Names"};
  ScriptObjectMethod<void(int32_t&)> SetSum{this, "SetSum"};
  ScriptObjectMethod<void(Callback<int32_t>)> Ask{this, "Ask"};
  ScriptObjectMethod<Routine(Callback<>)> Load{this, "Load"};
  ScriptObjectEvent<std::string> OnFinished{this, "OnFinished"};
};

struct Runner : Component {};

struct Listener : CallbackReceiver {
  std::string heard;
  void hear(std::string what) { heard += what; }
};

}  // namespace

TEST_F(NativesTest, ProxyReadsWritesAndCallsAScriptObject) {
  run(R"(
    local Guide = class("Guide")
    Guide.IsRunning = true
    function Guide:__init() self.OnFinished = newEvent() end
    function Guide:get_Level() return self.level or 1 end
    function Guide:set_Level(value) self.level = value * 2 end
    function Guide:Describe(name, id) return name .. id end
    function Guide:Names() return {"a", "b"} end
    function Guide:SetSum(sum) return sum + 30 end
    function Guide:Ask(answer) answer(5) end
  )");
  const IGuide guide(domain->create("Guide"));
  EXPECT_TRUE(guide.IsRunning());
  guide.IsRunning(false);
  EXPECT_FALSE(guide.IsRunning());
  guide.Level(4);
  EXPECT_EQ(guide.Level(), 8);
  EXPECT_EQ(guide.Describe("step", int64_t{1} << 40), "step1099511627776");
  EXPECT_EQ(guide.Names(), (std::vector<std::string>{"a", "b"}));
  int32_t sum = 12, answer = 0;
  guide.SetSum(sum);
  EXPECT_EQ(sum, 42);
  guide.Ask([&](int32_t value) { answer = value; });
  EXPECT_EQ(answer, 5);
}

TEST_F(NativesTest, ProxyReturnsDefaultsForMissingMembers) {
  run("class('Guide').Count = function(self) return self.count end");
  const IGuide guide(domain->create("Guide"));
  EXPECT_FALSE(guide.IsRunning());
  EXPECT_EQ(guide.Describe("a", 1), "");
  int32_t sum = 12;
  guide.SetSum(sum);
  EXPECT_EQ(sum, 12);
  EXPECT_THAT(errorOf([&] { guide.Count(); }), testing::HasSubstr("Guide.Count: the script returned no value"));
  guide.instance().set("count", 1.5);
  EXPECT_THAT(errorOf([&] { guide.Count(); }), testing::HasSubstr("doesn't fit"));
}

TEST_F(NativesTest, RemovingAListenerComparesItsObjectAndMethod) {
  run(R"(
    local Guide = class("Guide")
    function Guide:__init() self.OnFinished = newEvent() end
    function Guide:Finish(id) self.OnFinished(id) end
  )");
  const IGuide guide(domain->create("Guide"));
  Listener listener;
  guide.OnFinished += {&listener, &Listener::hear};
  guide.instance().call("Finish", {"1"});
  guide.OnFinished -= {&listener, &Listener::hear};
  guide.instance().call("Finish", {"2"});
  EXPECT_EQ(listener.heard, "1");
}

TEST_F(NativesTest, ScriptRoutineRunsOverSeveralFrames) {
  run(R"(
    local Guide = class("Guide")
    function Guide:Load(finished)
      return function()
        steps = "a"
        coroutine.yield()
        steps = steps .. "b"
        coroutine.yield(0.25)
        steps = steps .. "c"
        coroutine.yield(coroutine.create(function() coroutine.yield() steps = steps .. "d" end))
        finished()
      end
    end
  )");
  const IGuide guide(domain->create("Guide"));
  const Ref<Runner> runner = makeObject()->add<Runner>();
  bool finished = false;
  const RoutineHandle handle = runner->start(guide.Load([&] { finished = true; }));
  EXPECT_EQ(eval("steps"), Value("a"));
  frames();
  EXPECT_EQ(eval("steps"), Value("ab"));
  frames(3, 0.1);
  EXPECT_EQ(eval("steps"), Value("abc"));
  frames(2);
  EXPECT_TRUE(finished);
  EXPECT_EQ(handle.state(), RoutineHandle::State::Ended);
}

TEST_F(NativesTest, CycleOfScriptObjectAndClientRecordIsCollected) {
  const auto given = std::make_shared<Offer>(), shared = std::make_shared<Offer>();
  call(R"(function(given, shared)
    heard, kept = "", Offer{onBought = function() heard = heard .. "kept " end}
    given.onBought = function() heard = heard .. "given " end
    Offer{onBought = function() heard = heard .. "shared " end}:shareWith(shared)
  end)",
      {given, shared});
  domain->collect();
  const size_t before = domain->memoryUsed();
  run(R"(
    for i = 1, 100 do
      local screen = {text = ("x"):rep(10000) .. i}
      screen.offer = Offer{onBought = function() return screen end}
    end)");
  domain->collect();
  EXPECT_LT(domain->memoryUsed(), before + 100'000);

  given->onBought();
  shared->onBought();
  run("kept.onBought()");
  EXPECT_EQ(eval("heard"), Value("given shared kept "));
}

// Lua frees a record with a callback in two steps, and the client may start a garbage collection between them.
TEST_F(NativesTest, GarbageCollectionHandlesRecordsThatLuaHasJustFreed) {
  run(R"(
    for i = 1, 3000 do
      Offer{onBought = function() end}
      local text = ("x"):rep(1000) .. i
    end)");
  domain->collect();
  EXPECT_EQ(eval("Offer{name = 'Sword'}.name"), Value("Sword"));
}

TEST_F(NativesTest, CyclesBetweenScriptAndClientAreFreedAtShutdown) {
  run("offer = Offer{} offer.onBought = function() offer.name = 'x' end");
}

}  // namespace Ostra
