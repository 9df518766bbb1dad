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
    for (const rules::Price& won : rules::pricesOf(tables, "req_win_" + stage.ListID.str())) {
      const double forAPoint = static_cast<double>(won.num) / points[0].num;
      EXPECT_GE(forAPoint, most[won.type]) << won.type << " in " << stage.ListID.view();
      most[won.type] = std::max(most[won.type], forAPoint);
    }
  }
  EXPECT_EQ(most.size(), 2u);  // gold and souls
}

}  // namespace
}  // namespace Ostra
