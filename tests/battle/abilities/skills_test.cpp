#include "SkillTest.h"

namespace Ostra::GameLib::KvUnit {
namespace {

TEST_F(SkillTest, EachRowHasItsScript) {
  const Ref<Fighter> hero = put(Camp::Self, 0);
  std::set<std::string> tactics;
  for (const SpellTableItem& spell : ExcelData::GetSpellDic()) {
    EXPECT_TRUE(AbilityManagerHelper::CreateBySpellBase(spell, *hero)) << std::string(spell.ListID);
    tactics.emplace(spell.SkillName);
  }
  for (const SkillBasicTableItem& row : ExcelData::GetSkillBasicDic())
    if (!tactics.contains(std::string(row.ListID))) EXPECT_TRUE(learn(hero, row.ListID)) << std::string(row.ListID);
}

}  // namespace
}  // namespace Ostra::GameLib::KvUnit
