#include "net/Messages.h"
#include "net/MessagesTest.h"
#include "net/messages/Battles.h"
#include "net/messages/City.h"
#include "net/messages/Heroes.h"
#include "net/messages/ServerRecords.h"

namespace Ostra {
namespace {

using ServerDataSynchronize::ReqPushVO, ServerDataSynchronize::ReqVO;
using testing::ElementsAre;

template <class Request>
std::vector<std::string> parameters(const Request& request) {
  return writeParameters(typeOf<Request>(), &request);
}

TEST(MessageTable, RequestFieldsSurviveTheRoundTripInOrder) {
  EXPECT_THAT(parameters(C2S_Building_Create{.codename = "C", .instanceId = 12, .x = 5, .y = 6}),
      ElementsAre("C", "12", "5", "6", "-1"));
  EXPECT_THAT(parameters(C2S_Building_Upgrade{.level = 3}), ElementsAre("0", "3"));
  EXPECT_THAT(parameters(C2S_Obstacle_Complete{}), ElementsAre());
  EXPECT_THAT(
      parameters(C2S_UserEquipment_Armor_Decompose{{7, int64_t{1} << 40}}), ElementsAre("2", "7", "1099511627776"));

  const std::vector<std::string> lineup = {"2", "11", "0", "12", "1"};
  const auto arena = readRequest<C2S_ArenaRank_Set_Lineup>(lineup);
  ASSERT_EQ(arena.heroes.size(), 2u);
  EXPECT_EQ(arena.heroes[1].heroId, 12);
  EXPECT_EQ(parameters(arena), lineup);

  const std::vector<std::string> damaged[] = {
      {}, {"1"}, {"1", "2", "3"}, {"1", "x"}, {"1", ""}, {"1", "99999999999"}, {"1", "2.5"}};
  for (const auto& texts : damaged) EXPECT_THROW(readRequest<C2S_Building_Move>(texts), Error);
  EXPECT_THROW(readRequest<C2S_ArenaRank_Set_Lineup>(std::vector<std::string>{"900000000", "1"}), Error);
}

TEST(MessageTable, EachMessageIsListedOnceAndCanBeCreated) {
  for (const NetworkMessageInfo& row : messageTable()) {
    EXPECT_EQ(findMessage(row.type), &row);
    if (!row.request) continue;
    EXPECT_EQ(&messageOf(*row.request), &row) << row.type;
    const auto request = row.request->make();
    readParameters(*row.request, row.request->make().get(), writeParameters(*row.request, request.get()));
  }
  EXPECT_EQ(findMessage("C2S_Nothing"), nullptr);
}

class Records : public MessagesTest, public CallbackReceiver {
public:
  void handleGain(const ReqPushVO& gain) { told.push_back(gain.mgsId + " " + gain.data.at(0).type); }
};

TEST_F(Records, RecordsAreSentAndReceived) {
  session().setServerNow(1'700'000'000'000);
  local().add(R"({"when": {"message": "C2S_Change_Building_LineUp"}, "answer": {"data": {"code": 200, "more": 1}}})");
  onReply<ChangeLayoutResult>("C2S_Change_Building_LineUp",
      [this](const ChangeLayoutResult& changed) { told.push_back(std::to_string(changed.code)); });
  const WallTime computedAt = session().serverNow() - std::chrono::seconds(2);
  send(C2S_Change_Building_LineUp{"2", "7,1,1!#"}, "TownHall", 9, computedAt);
  ASSERT_TRUE(stepUntilTold(1));
  EXPECT_EQ(told[0], "200");
  const JsonObject request = local().request("C2S_Change_Building_LineUp");
  EXPECT_EQ(request.at("param1"), "7,1,1");
  EXPECT_EQ(request.at("time"), 1'699'999'998'000);
  EXPECT_EQ(request.at("building"), 9);

  server.SendFields("C2S_Building_Move", "Wall", 5, ValueMap{{"y", 4}, {"x", 3}});
  EXPECT_EQ(sent("C2S_Building_Move").at("param1"), "4");
  EXPECT_THROW(server.SendFields("C2S_Building_Move", "Wall", 5, ValueMap{{"z", 4}}), Error);
  EXPECT_THROW(onReply<ReqVO>("C2S_Building_Move", [](const ReqVO&) {}), Error);
  EXPECT_THROW(onReply<Json>("C2S_Bulding_Move", [](const Json&) {}), Error);
}

TEST_F(Records, PushedItemWithAMissingFieldIsIgnored) {
  onReply<ReqPushVO>("C2S_Add_Push", {this, &Records::handleGain});
  const Json whole = {{"catalog", "Ite"}, {"type", "Rope"}, {"num", 1}, {"extend", nullptr}, {"extend2", nullptr},
      {"extendinfo", nullptr}};
  Json incomplete = whole;
  incomplete.as_object().erase("extend2");
  for (const Json& entry : {incomplete, whole})
    local().push({{"messageType", "C2S_Add_Push"}, {"data", {{"mgsId", "7"}, {"data", JsonArray{whole, entry}}}}});
  ASSERT_TRUE(stepUntilTold(1));
  EXPECT_THAT(told, ElementsAre("7 Rope"));
  EXPECT_TRUE(log.take("A gain or cost in a message has no field 'extend2'"));
}

TEST_F(Records, EachRequestReceivesItsOwnReply) {
  local().add(
      R"([{"when": {"message": "C2S_Hero_Mastery_Upgrade", "param0": "2"}, "answer": {"exInfo": "-1", "data": {"state": 2}}},
                  {"when": {"message": "C2S_Hero_Mastery_Upgrade"}, "answer": {"data": {"state": "{number:param0}"}}}])");
  for (int hero = 1; hero <= 3; ++hero)
    ask<UpgradeResult>(C2S_Hero_Mastery_Upgrade{.heroId = hero}, "TrainHero", 1,
        [this, hero](const UpgradeResult& reply) { told.push_back(fmt::format("{} hears {}", hero, reply.state)); });
  ASSERT_TRUE(stepUntilTold(3));
  EXPECT_THAT(told, ElementsAre("1 hears 1", "C2S_Hero_Mastery_Upgrade says -1", "3 hears 3"));
  local().push({{"messageType", "C2S_Hero_Mastery_Upgrade"}, {"data", {{"state", 4}}}});
  stepAWhile();
  EXPECT_EQ(told.size(), 3u);
}

TEST_F(Records, RefusedRevengeKeepsTheConnectionAndTheWaitForOtherReplies) {
  local().add(R"({"when": {"message": "C2S_Revenge"}, "answer": {"error": -5}})");
  server.AddNeedWaitReponseMessageTypesAndNotifyMessageTypes({"A", "C2S_Revenge"}, {});
  server.SendParam("A", "", 0);
  ask<Json>(C2S_Revenge{"7"}, "TownHall", 1, [this](const Json&) { told.push_back("battle"); });
  ASSERT_TRUE(stepUntilTold(1));
  EXPECT_THAT(told, ElementsAre("error -5"));
  EXPECT_TRUE(isConnected());
  EXPECT_EQ(masks, 1);
}

}  // namespace
}  // namespace Ostra
