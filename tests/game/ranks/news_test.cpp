#include "../PlayerTest.h"

namespace Ostra {
namespace {

class NewsTest : public PlayerTest {};

// The service informs all players that are online. The new first player gets the message, too.
TEST_F(NewsTest, NewFirstPlaceInARankingIsAnnouncedInTheBanner) {
  enterCity(R"({"propertyIntValue": {"Honor": 6000, "UnitDraft1": 0, "UnitDraft2": 0, "UnitDraft3": 0}})");
  waitUntil([this] { return read("News/Text_MoveText") == "ann夺得荣誉第一名！"; }, "the news");
}

}  // namespace
}  // namespace Ostra
