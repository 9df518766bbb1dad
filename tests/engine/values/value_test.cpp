#include "values/Value.h"

#include <algorithm>
#include <random>
#include <ranges>

#include "WorldTest.h"

namespace Ostra {
namespace {

struct Record {
  int number = 0;
};
enum class Side { Left, Right };

class Values : public WorldTest {};

TEST_F(Values, ValueReturnsOnlyTheTypeItHolds) {
  EXPECT_EQ(Value(3).as<int32_t>(), 3);
  EXPECT_THROW(Value(3).as<float>(), Error);
  EXPECT_THROW(Value(3).as<int64_t>(), Error);
  EXPECT_THROW(Value().as<std::string>(), Error);
  EXPECT_EQ(Value(uint8_t{3}).kind(), Value::Kind::Byte);
  EXPECT_EQ(Value("text").as<std::string>(), "text");
  EXPECT_EQ(Value(Side::Right).as<Side>(), Side::Right);

  const auto record = std::make_shared<Record>(5);
  EXPECT_EQ(Value(record).as<std::shared_ptr<Record>>(), record);
  EXPECT_THROW(Value(record).as<std::shared_ptr<std::string>>(), Error);
  EXPECT_EQ(Value().as<std::shared_ptr<Record>>(), nullptr);

  int called = 0;
  const Value callback = Callback<int>([&](int by) { called += by; });
  callback.as<Callback<int>>()(4);
  EXPECT_EQ(called, 4);
  EXPECT_THROW(callback.as<Callback<>>(), Error);
}

// A class that converts to text, like the texts in table rows.
struct Label {
  operator std::string() const { return "label"; }
  operator std::string_view() const { return "label"; }
};

TEST_F(Values, WholeNumbersConvertBetween32And64Bits) {
  EXPECT_EQ(Value(7).whole(), 7);
  EXPECT_EQ(Value(int64_t{1} << 40).whole(), int64_t{1} << 40);
  EXPECT_THROW(Value(7.0).whole(), Error);
  int64_t milliseconds = 0;
  TypeConverter<int64_t>::fromValue(1.7e12, milliseconds);
  EXPECT_EQ(milliseconds, 1'700'000'000'000);
  for (const double doesNotFit : {0.5, 1e19, std::numeric_limits<double>::quiet_NaN()})
    EXPECT_THROW(TypeConverter<int64_t>::fromValue(doesNotFit, milliseconds), Error) << doesNotFit;
}

TEST_F(Values, ClassesThatConvertToStringBecomeTexts) {
  EXPECT_EQ(Value(Label()), Value("label"));
  EXPECT_EQ((ValueList{Label(), 1}), (ValueList{"label", 1}));
}

TEST_F(Values, ValueWithAnObjectBecomesNullWhenTheObjectIsDestroyed) {
  const Ref<Object> object = makeObject("a");
  const Value value = Handle(object);
  EXPECT_EQ(value.as<Ref<Object>>(), object);
  EXPECT_FALSE(value.is<Ref<Component>>());
  EXPECT_THROW(value.as<Ref<Component>>(), Error);
  destroyNow(object);
  EXPECT_FALSE(value.as<Ref<Object>>());
}

TEST_F(Values, NumbersAreWrittenWithADecimalPoint) {
  const std::pair<Value, const char*> cases[] = {{1.5f, "1.5"}, {0.1f, "0.1"}, {1e9f, "1000000000"}, {true, "true"},
      {-7, "-7"}, {vec3(1, 0.5f, 2), "(1, 0.5, 2)"}, {ValueList{1, "a"}, "1, a"}, {Value(), ""}};
  for (const auto& [value, text] : cases) EXPECT_EQ(value.text(), text);
}

TEST_F(Values, TimesAreClampedToTheYear9999) {
  WallTime time;
  TypeConverter<WallTime>::fromValue(int64_t{1} << 62, time);
  EXPECT_EQ(std::chrono::year_month_day(floor<std::chrono::days>(time)).year(), std::chrono::year(9999));
  std::chrono::microseconds span{0};
  TypeConverter<std::chrono::microseconds>::fromValue(1e300, span);
  EXPECT_GT(span, std::chrono::years(9999));
}

TEST(OrderedMaps, MapKeepsItsOrderThroughGrowthAndRemoval) {
  OrderedMap<std::string, int> map;
  for (int i = 99; i >= 0; --i) map[std::to_string(i)] = i;
  EXPECT_TRUE(map.erase("50"));
  EXPECT_FALSE(map.erase("50"));
  EXPECT_FALSE(map.insert("49", 0));
  map["50"] = 7;
  EXPECT_EQ(map.size(), 100u);
  EXPECT_EQ(map.begin()->first, "99");
  EXPECT_EQ(std::prev(map.end())->first, "50");
  for (int i = 0; i < 100; ++i) EXPECT_EQ(map.at(std::to_string(i)), i == 50 ? 7 : i);
  EXPECT_THROW(map.at("x"), Error);
}

TEST(OrderedMaps, MapHasTheSameEntriesAsAListAfterRandomChanges) {
  using Entry = std::pair<int, std::string>;
  OrderedMap<int, std::string> map;
  std::vector<Entry> row;
  const auto agree = [&] {
    std::vector<Entry> backwards;
    for (auto at = map.end(); at != map.begin();) backwards.push_back(*--at);
    return map.size() == row.size() && std::ranges::equal(std::as_const(map), row) &&
           std::ranges::equal(backwards | std::views::reverse, row) && OrderedMap(map) == map;
  };
  std::mt19937 random(5);
  for (int step = 0; step < 4000; ++step) {
    const int key = static_cast<int>(random() % 60);
    const auto known = std::ranges::find(row, key, &Entry::first);
    ASSERT_EQ(map.contains(key), known != row.end());
    if (known == row.end() && step % 1000 < 600) {
      row.emplace_back(key, std::to_string(step));
      map[key] = row.back().second;
    } else if (known != row.end() && (step % 1000 >= 600 || step % 3 == 0)) {
      row.erase(known);
      map.erase(key);
    }
    ASSERT_TRUE(agree()) << step;
  }
}

TEST(OrderedMaps, RemovedValueMayUseTheMapInItsDestructor) {
  struct Last {
    OrderedMap<int, std::shared_ptr<Last>>* map = nullptr;
    int* left = nullptr;
    ~Last() {
      map->erase(1);
      *left = static_cast<int>(map->size());
    }
  };
  for (const int entries : {3, 30}) {
    OrderedMap<int, std::shared_ptr<Last>> map;
    int left = 0;
    for (int i = 0; i < entries; ++i) map[i] = nullptr;
    map[0] = std::make_shared<Last>(&map, &left);
    map.erase(0);
    EXPECT_EQ(left, entries - 2);
  }
}

}  // namespace
}  // namespace Ostra
