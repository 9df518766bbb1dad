#include "WorldTest.h"
#include "core/DicList.h"
#include "core/Hooks.h"
#include "core/KvEventManager.h"
#include "core/ToolFuncs.h"
#include "core/Utility.h"

namespace Ostra {
namespace {

using GenUtil::Util::Utility;
using testing::ElementsAre;
using testing::IsEmpty;

class EventBus : public WorldTest {
protected:
  struct Listener : CallbackReceiver {
    explicit Listener(std::vector<std::string>& heard) : heard(heard) {}
    void hear(const ValueList& arguments) { heard.push_back(arguments.at(0).as<std::string>()); }
    std::vector<std::string>& heard;
  };
  KvEventHandler::HandleFunc say(std::string what) {
    return [this, what](const ValueList&) { heard.push_back(what); };
  }
  std::vector<std::string> call(std::string_view path) {
    heard.clear();
    bus.CallEvent(path, {"argument"});
    return heard;
  }

  KvEventManager& bus = KvEventManager::Inst();
  std::vector<std::string> heard;
};

TEST_F(EventBus, EventCallsTheHandlersOfItsPathAndBelow) {
  bus.AddEventHandler("Scene.Unit", say("unit"));
  bus.AddEventHandler("Scene.UnitEvent", say("event"));
  bus.AddEventHandler("Scene.Unit.Dead", say("dead"));
  bus.AddEventHandler("Scene", say("scene"));
  bus.AddEventHandler("Scene.Unit.", say("empty part"));
  EXPECT_THAT(call("Scene"), ElementsAre("scene", "unit", "dead", "empty part", "event"));
  EXPECT_THAT(call("Scene.Unit"), ElementsAre("unit", "dead", "empty part"));
  EXPECT_THAT(call("Scene.Unit."), ElementsAre("empty part"));
  EXPECT_THAT(call("Unit"), IsEmpty());
  EXPECT_EQ(bus.FindHandler("Unit"), nullptr);
}

TEST_F(EventBus, HandlersMayBeAddedAndRemovedDuringACall) {
  Listener listener(heard);
  const KvEventHandler::HandleFunc hear(&listener, &Listener::hear);
  bus.AddEventHandler("A.B", hear);
  bus.AddEventHandler("A.B", [&](const ValueList&) {
    heard.push_back("remover");
    bus.RemoveEventHandler("A.B", hear);
    bus.AddEventHandler("A.B.New", say("new"));
  });
  bus.AddEventHandler("A.B", hear);
  EXPECT_THAT(call("A"), ElementsAre("argument", "remover", "argument", "new"));
  EXPECT_THAT(call("A.B"), testing::Contains("argument").Times(1));
  bus.RemoveEventHandler("A.X", hear);
  bus.AddEventHandler("A", [](const ValueList&) { throw Error("reaches the caller"); });
  EXPECT_THROW(call("A"), Error);
}

class Lists : public WorldTest {
protected:
  template <class K, class V>
  static std::vector<V> order(const DicList<K, V>& list) {
    const auto values = list.ToArray();
    return {values.begin(), values.end()};
  }
};

TEST_F(Lists, DicListValuesCanBeSorted) {
  DicList<std::string, int> list;
  for (const auto& [key, value] : {std::pair("a", 1), {"b", 2}, {"c", 3}, {"a", 7}}) list.Add(key, value);
  list.SetItem("a", 9);
  EXPECT_THAT(order(list), ElementsAre(2, 3, 9));
  EXPECT_EQ(list.Item("a"), 9);
  EXPECT_THROW(list.SetItem("x", 1), Error);
  EXPECT_THROW(list.Item("x"), Error);
  EXPECT_THROW(list.getIndex(3), std::out_of_range);

  const auto before = list.ToArray();
  EXPECT_TRUE(before.isSame(list.ToArray()));
  list.Sort([](int a, int b) { return b - a; });
  for (const int value : list.ToArray()) list.Remove(value == 9 ? "a" : "b");  // iterates over a snapshot
  EXPECT_THAT(order(list), ElementsAre(3));
  EXPECT_THAT(before, ElementsAre(2, 3, 9));
}

TEST_F(Lists, ReplacingAValueInADicListChangesAllKeysWithThatValue) {
  DicList<std::string, int> list;
  list.Add("x", 5);
  list.Add("y", 5);
  list.SetIndex(0, 6);
  EXPECT_EQ(list.Item("y"), 6);
  EXPECT_THAT(order(list), ElementsAre(6, 5));
  for (const char* key : {"x", "y"}) list.Remove(key);
  EXPECT_THAT(order(list), ElementsAre(5)) << "the list still has the old value of y";
}

TEST_F(Lists, SortIsStableAndKeepsAllItemsForAnyComparison) {
  std::vector<std::string> items;
  for (int i = 0; i < 100; ++i) items.push_back(std::to_string(i * 37 % 100));
  const auto expected = items;
  stableSort(items, [](const auto& a, const auto& b) { return a.size() < b.size(); });
  EXPECT_THAT(items, testing::UnorderedElementsAreArray(expected));
  EXPECT_THAT(std::vector(items.begin(), items.begin() + 4), ElementsAre("0", "7", "3", "6"));

  int calls = 0;
  stableSort(items, [&](const auto&, const auto&) { return ++calls % 3 != 0; });
  EXPECT_THROW(stableSort(items, [&](const auto&, const auto&) -> bool { throw Error("no order"); }), Error);
  EXPECT_THAT(items, testing::UnorderedElementsAreArray(expected));
}

TEST_F(Lists, MergeListCombinesEqualRecords) {
  std::vector<std::pair<char, int>> list = {{'a', 1}, {'b', 1}, {'a', 2}, {'a', 4}};
  Utility::MergeList(
      list, [](const auto& a, const auto& b) { return a.first == b.first; },
      [](auto& kept, const auto& other) { kept.second += other.second; });
  EXPECT_THAT(list, ElementsAre(std::pair('a', 7), std::pair('b', 1)));
}

TEST_F(Lists, ShuffleUsesTheRecordedRandomNumbers) {
  std::vector<float> draws;
  hooks().recordedRandom = [&](int64_t recordId, const std::string&) {
    EXPECT_EQ(recordId, 12);
    draws.push_back(0.4f);
    return draws.back();
  };
  std::vector<int> list = {1, 2, 3, 4};
  EXPECT_THAT(ToolFuncs::Random(list, 12), ElementsAre(2, 4, 1, 3));
  std::vector<int> two = {1, 2}, one = {1};
  EXPECT_THAT(ToolFuncs::Random(two), ElementsAre(2, 1));
  EXPECT_THAT(ToolFuncs::Random(one), ElementsAre(1));
}

}  // namespace
}  // namespace Ostra
