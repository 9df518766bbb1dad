#include <map>

#include "GameTablesOfContent.h"
#include "rules/Stages.h"
#include "rules/UpgradeTerms.h"
#include "tables/StageTableItem.h"

namespace Ostra {
namespace {

// Otherwise players would have to repeat easy stages for gold.
TEST(Stages, HarderStageOfTheCampaignNeverPaysLessForAPoint) {
  const GameTables& tables = tablesOfContent();
  std::map<std::string, double> most;  // the most that an easier stage pays for a point, by type of reward
  for (const StageTableItem& stage : tables.get<StageTableItem>()) {
    if (!rules::isInCampaign(stage)) continue;
    const std::vector<rules::Price> points = rules::pricesOf(tables, stage.CostReq);
    ASSERT_EQ(points.size(), 1u) << stage.ListID.view();
    const auto pays = [&](const std::string& type, double amount) {
      const double forAPoint = amount / points[0].num;
      EXPECT_GE(forAPoint, most[type]) << type << " in " << stage.ListID.view();
      most[type] = std::max(most[type], forAPoint);
    };
    for (const rules::Price& won : rules::pricesOf(tables, "req_win_" + stage.ListID.str())) pays(won.type, won.num);
    for (int32_t i = 0; i < stage.StageDropCount; ++i)
      pays(std::string(stage.GetStageDropTypeByIndex(i)),
          static_cast<double>(stage.GetStageDropRateByIndex(i)) * stage.GetStageDropNumByIndex(i));
  }
  EXPECT_EQ(most.size(), 4u);  // gold, souls, tokens and fragments
}

}  // namespace
}  // namespace Ostra
