#include "account/BuildServerMessage.h"
#include "core/Session.h"
#include "net/MessagesTest.h"

namespace Ostra {

using testing::ElementsAre;

TEST_F(MessagesTest, EachCollectRequestReportsItsOwnAmount) {
  local().add(R"({"when": {"message": "C2S_Collect_Resource"}, "answer": {"exInfo": "1"}})");
  auto& buildings = BuildServerMessage::Instance();
  buildings.OnResponseCollectResource += [this](WallTime, int32_t amount) { told.push_back(std::to_string(amount)); };
  buildings.SendC2S_Collect_Resource(session().serverNow(), "Mine", 7, 50);
  buildings.SendC2S_Collect_Resource(session().serverNow(), "Mine", 8, 60);
  ASSERT_TRUE(stepUntilTold(2));
  EXPECT_THAT(told, ElementsAre("50", "60"));
  EXPECT_EQ(local().request("C2S_Collect_Resource").at("param1"), "60");
}

}  // namespace Ostra
