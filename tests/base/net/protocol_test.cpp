#include "WorldTest.h"
#include "net/XqProtocol.h"

namespace Ostra {

namespace XqProtocol {

struct Hit {
  int64_t uid = 0;
  float rate = 0;
  std::string name;
};

class Battle : public Message<Battle> {
public:
  int32_t tick = 0;
  std::vector<Hit> hits;
  std::vector<std::string> dead;
};
class Nothing : public Message<Nothing> {};

const MemberTable<Hit> kHit = Members<&Hit::uid, &Hit::rate, &Hit::name>{};
const MemberTable<Battle> kBattle = Members<&Battle::tick, &Battle::hits, &Battle::dead>{};
const MemberTable<Nothing> kNothing = {};

}  // namespace XqProtocol

namespace {

using namespace XqProtocol;

TEST(Protocol, MessageIsWrittenInAllFormats) {
  RequestServerAddr request;
  request.UserId = 30'000'000'000'000'012;
  request.Name = "小 明&\"";
  request.Sign = "a!#b";
  EXPECT_EQ(request.Serialize2Client(), "!#30000000000000012!#小 明&\"!#ab!#0");
  EXPECT_EQ(request.Serialize2HttpClient(),
      "param0=30000000000000012&param1=%E5%B0%8F%20%E6%98%8E%26%22&param2=a%21%23b&param3=0");
  EXPECT_EQ(request.Serialize2Json(), R"({"UserId":30000000000000012,"Name":"小 明&\"","Sign":"a!#b","isReg":0 })");
  EXPECT_EQ(request.MessageType(), "RequestServerAddr");
  EXPECT_EQ(request.ParamsNumber(), 4);
  RequestServerAddr read;
  read.DeserializeFromJson(parseJson(request.Serialize2Json(), "test"));
  EXPECT_EQ(read.Serialize2Json(), request.Serialize2Json());

  regUserNewJSON registration;
  EXPECT_EQ(registration.ParamsNumber(), 18);
  registration.appToken = "t";
  EXPECT_TRUE(registration.Serialize2HttpClient().ends_with("&param16=&param17=t"));
}

TEST(Protocol, MessageMayHoldRecordsOrNoFields) {
  Battle battle;
  EXPECT_EQ(battle.Serialize2Json(), R"({"tick":0,"hits":[],"dead":[] })");
  battle.hits = {{5, 0.1f, "a"}, {6, 3, "\\"}};
  battle.dead = {"x", "y"};
  EXPECT_EQ(battle.Serialize2Json(),
      R"({"tick":0,"hits":[{"uid":5,"rate":0.1,"name":"a" },{"uid":6,"rate":3,"name":"\\" }],"dead":["x","y"] })");
  EXPECT_EQ(Nothing().Serialize2Json(), "{}");
  EXPECT_EQ(Nothing().Serialize2Client() + Nothing().Serialize2HttpClient(), "");
}

TEST(Protocol, MissingOrWrongFieldsAreRefused) {
  RequestServerAddr read;
  for (const char* text : {R"({"UserId":1,"Name":"","Sign":""})", R"({"UserId":1.5,"Name":"","Sign":"","isReg":0})",
           R"({"UserId":1,"Name":"","Sign":"","isReg":3000000000})", "[]"})
    EXPECT_THROW(read.DeserializeFromJson(parseJson(text, "test")), Error) << text;
  EXPECT_EQ(read.UserId, 1);  // fields before the fault are set
}

}  // namespace
}  // namespace Ostra
