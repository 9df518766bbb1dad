#include "heroes/FeatTalentData.h"
#include "state/UserBuffManager.h"
#include "tables/BuffTableItem.h"
#include "tables/ExcelData.h"
#include "tables/Feat_talentTableItem.h"

namespace Ostra::UserBuff::From {

// The buffs of the talents that the player has learnt. Laws aren't included: they only work while they are in use.
class FromItem_Feat : public FromItemBase {
public:
  FromType TargetBuffFromType() const override { return FromType::Feat; }
  void Init() override { FeatTalentData::Instance().OnUpdate += {this, &FromItem_Feat::changed}; }
  ~FromItem_Feat() override {
    if (World::current().playing()) FeatTalentData::Instance().OnUpdate -= {this, &FromItem_Feat::changed};
  }

protected:
  std::vector<BuffItem> makeItems() const override {
    std::vector<BuffItem> items;
    for (const auto& [name, talent] : FeatTalentData::Instance().All()) {
      const Feat_talentTableItem& row = talent->GetCurTalent();
      if (talent->CurLevel > 0 && row.Type == FeatTalentModel::FEAT_TALENT_TYPE_TALENT)
        if (const BuffTableItem* buff = ExcelData::GetBuffDic().find(row.Buff_ID))
          items.push_back(BuffHelper::ToBuffItem(*buff));
    }
    return items;
  }
};
const BuffSourceRegistration<FromItem_Feat> kFromItem_Feat;

}  // namespace Ostra::UserBuff::From
