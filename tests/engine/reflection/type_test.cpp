#include "reflection/Type.h"

#include "WorldTest.h"

namespace Ostra {
namespace {

enum class Metal { Iron, Gold = 5 };
const EnumTable<Metal> kMetal = Members<Metal::Iron, Metal::Gold>{};

struct Coin {
  Metal metal = Metal::Iron;
  int64_t worth = 1;
};
const MemberTable<Coin> kCoin = Members<&Coin::metal, &Coin::worth>{};

struct Named {
  virtual ~Named() = default;
  std::string name = "nobody";
};
const MemberTable<Named> kNamed = {{"name", &Named::name}};

struct Tag {
  int tag = 9;
};
struct Seal {  // has no MemberTable; the table of Purse contains its members
  int seal = 4;
  int Sealed() const { return seal; }
};
struct Purse : Tag, Named, Seal {  // of its base classes, only Named has a MemberTable; it isn't the first one
  std::vector<Coin> coins;
  OrderedMap<std::string, float> rates;
  std::optional<bool> open;
  vec3 place{0};
  Color color;
  Curve shine;
  std::vector<Purse> pockets;
  static inline const std::string kMaker = "Ostra";

  int sum(int from) const {
    for (const Coin& coin : coins) from += static_cast<int>(coin.worth);
    return from;
  }
  void rename(std::string to) { name = std::move(to); }
  void rename() { name = "nobody"; }
  static int pursesOf(int people) { return 2 * people; }
};
const MemberTable<Purse, Named> kPurse = {
    Members<&Purse::coins, &Purse::rates, &Purse::open, &Purse::place, &Purse::color, &Purse::shine, &Purse::seal,
        &Purse::Sealed, &Purse::pockets, &Purse::kMaker, &Purse::sum, taking<std::string>(&Purse::rename),
        &Purse::pursesOf>{},
    {"forget", taking<>(&Purse::rename)},
};

class Types : public WorldTest {
protected:
  Purse read(std::string_view json) {
    Purse purse;
    ReadContext reading("purse.json");
    typeOf<Purse>().read(parseJson(json, "purse.json"), &purse, reading);
    return purse;
  }
};

TEST_F(Types, RecordsSurviveTheJsonRoundTripInOrder) {
  const char* json =
      R"({"name":"小明","coins":[{"metal":5,"worth":9007199254740993}],"rates":{"z":0.1,"a":2.0},"open":true,"place":[1.0,2.5,0.0],)"
      R"("color":[1.0,0.5,0.0,1.0],"shine":{"keys":[{"time":0.0,"value":1.0,"in":0.0,"out":2.0}]},"seal":8,"pockets":[]})";
  const Purse purse = read(json);
  EXPECT_EQ(purse.coins.at(0).worth, 9007199254740993);
  EXPECT_EQ(purse.color, (Color{1, 0.5f, 0, 1}));
  EXPECT_EQ(purse.Sealed(), 8);
  EXPECT_EQ(typeOf<Purse>().call(const_cast<Purse*>(&purse), "Sealed", {}).as<int32_t>(), 8);
  EXPECT_EQ(writeJson(typeOf<Purse>().write(&purse)), json);
  EXPECT_NE(writeJson(typeOf<Purse>().write(&purse), {.ascii = true}).find(R"("\u5c0f\u660e")"), std::string::npos);
}

TEST_F(Types, InvalidFieldKeepsItsDefaultAndIsLogged) {
  const Purse purse =
      read(R"({"name": 7, "coins": [{"metal": "Tin", "worth": 2}, {"metal": "Gold", "worth": 1e300}], "unknown": 1})");
  EXPECT_EQ(purse.name, "nobody");
  EXPECT_EQ(purse.coins.at(0).worth, 2);
  EXPECT_EQ(purse.coins.at(1).metal, Metal::Gold);
  EXPECT_EQ(purse.coins.at(1).worth, 1);
  EXPECT_TRUE(log.take("purse.json: name: the value must be a text"));
  EXPECT_TRUE(log.take("purse.json: coins.0.metal: the value must be one of Iron, Gold"));
  EXPECT_TRUE(log.take("purse.json: coins.1.worth"));
}

TEST_F(Types, FieldsAndMethodsOfBaseClassesAreFoundByName) {
  const Type& type = *Type::named("Purse");
  Purse purse;
  purse.coins.resize(2);
  EXPECT_EQ(type.get(&purse, "name").as<std::string>(), "nobody");
  EXPECT_EQ(type.get(&purse, "kMaker").as<std::string>(), "Ostra");
  EXPECT_FALSE(type.get(&purse, "Name"));
  EXPECT_EQ(type.fields().front()->name, "name");
  EXPECT_EQ(type.part(&purse, typeOf<Named>()), static_cast<Named*>(&purse));
  EXPECT_EQ(type.part(&purse, typeOf<Coin>()), nullptr);

  const Value arguments[] = {int64_t{40}};
  EXPECT_EQ(type.call(&purse, "sum", arguments).as<int32_t>(), 42);
  const Value text[] = {"Ann"};
  type.call(&purse, "rename", text);
  EXPECT_EQ(purse.name, "Ann");
  type.call(&purse, "forget", {});
  EXPECT_EQ(purse.name, "nobody");
  EXPECT_EQ(type.call(&purse, "pursesOf", arguments).as<int32_t>(), 80);
  EXPECT_THROW(type.call(&purse, "sum", text), Error);
  EXPECT_THROW(type.call(&purse, "sum", {}), Error);
}

TEST_F(Types, ListsAndPointersAreIteratedWithoutKnowingTheirType) {
  std::vector<Coin> coins(2);
  const Type::ListFunctions& entries = *typeOf<std::vector<Coin>>().entries();
  entries.resize(&coins, 3);
  EXPECT_EQ(entries.count(&coins), 3u);
  EXPECT_EQ(entries.at(&coins, 2), &coins[2]);
  EXPECT_EQ(&entries.type(), &typeOf<Coin>());

  std::shared_ptr<Coin> coin;
  const Type::ListFunctions& pointed = *typeOf<std::shared_ptr<Coin>>().entries();
  EXPECT_EQ(pointed.count(&coin), 0u);
  pointed.resize(&coin, 1);
  EXPECT_EQ(pointed.at(&coin, 0), coin.get());
  EXPECT_NE(coin, nullptr);
  EXPECT_EQ(typeOf<Coin>().entries(), nullptr);
}

TEST(JsonTexts, SyntaxErrorNamesItsPosition) {
  const std::pair<const char*, const char*> cases[] = {{"{\"a\": 1,\n  b}", "Reading file: line 2, column 3"},
      {"[1, 2", "Reading file: line 1"}, {"1 2", "Reading file"}, {"", "Reading file"}};
  for (const auto& [text, message] : cases) {
    try {
      parseJson(text, "file");
      ADD_FAILURE() << text;
    } catch (const Error& error) {
      EXPECT_THAT(error.what(), testing::HasSubstr(message));
    }
  }
  EXPECT_THROW(parseJson(std::string(100'000, '['), "deep"), Error);
  EXPECT_EQ(writeJson(parseJson("\xEF\xBB\xBF{\"z\":1E0,\"a\":[null,-0.5,18446744073709551615]}", "x")),
      R"({"z":1.0,"a":[null,-0.5,18446744073709551615]})");
}

TEST(JsonTexts, PartsOfALargeDocumentOutliveItAndCanBeChanged) {
  JsonArray rows;
  for (int i = 0; i < 2000; ++i) rows.push_back(JsonObject{{"name", std::string(40, 'n')}, {"at", JsonArray{i, 0.5}}});
  const std::string text = writeJson(rows);
  Json part;
  {
    const Json document = parseLargeJson(text, "rows");
    EXPECT_EQ(writeJson(document), text);
    part = document.at(7);
  }
  part.at("at").as_array().insert(part.at("at").as_array().begin(), 500, Json("new"));
  part.as_object()["name"] = std::string(10'000, 'x');
  EXPECT_EQ(part.at("at").at(500), 7);
  EXPECT_THROW(parseLargeJson(text.substr(0, 5000), "rows"), Error);
}

TEST_F(Types, RecordIsSetFromAMap) {
  Purse purse;
  purse.tag = 1;
  typeOf<Purse>().fromValue(
      ValueMap{{"name", "Lin"}, {"coins", ValueList{ValueMap{{"worth", 7}}}}, {"rates", ValueMap{{"gold", 2}}}},
      &purse);
  EXPECT_EQ(purse.name, "Lin");
  EXPECT_EQ(purse.coins.at(0).worth, 7);
  EXPECT_EQ(purse.rates.at("gold"), 2);
  EXPECT_EQ(purse.tag, 1);
  EXPECT_THROW(typeOf<Purse>().fromValue(ValueMap{{"colour", 1}}, &purse), Error);
}

TEST_F(Types, ScriptFunctionCanBeUsedAsACallback) {
  struct Adder : UntypedFunction {
    int64_t sum = 0;
    Value call(std::span<const Value> arguments) override {
      for (const Value& each : arguments) sum += each.as<int32_t>();
      return {};
    }
  };
  const auto adder = std::make_shared<Adder>();
  const Value function = std::shared_ptr<UntypedFunction>(adder);
  Callback<int32_t, int32_t> callback, same;
  TypeConverter<Callback<int32_t, int32_t>>::fromValue(function, callback);
  TypeConverter<Callback<int32_t, int32_t>>::fromValue(function, same);
  EXPECT_EQ(callback, same);
  callback(2, 3);
  EXPECT_EQ(adder->sum, 5);

  const Value held = TypeConverter<Callback<int32_t, int32_t>>::toValue(callback);
  const Type* type = Type::of(*held.sharedObject()->type);
  ASSERT_TRUE(type && type->calling());
  type->calling()->call(held.sharedObject()->object.get(), std::array<Value, 2>{4, 5});
  EXPECT_EQ(adder->sum, 14);
  EXPECT_THROW(type->calling()->call(held.sharedObject()->object.get(), {}), Error);
}

}  // namespace
}  // namespace Ostra
