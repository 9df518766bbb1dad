#include "HeroesTest.h"
#include "module/ModuleTest.h"

namespace Ostra {

using HeroScriptsTest = WithHeroes<ModuleTest>;

TEST_F(HeroScriptsTest, ScriptModuleReadsHeroesAndChangesTheirStats) {
  add(11, "Her_yunque");
  lineups.AddLineup(BattleLineupType::Attack, {.attackIndex = 1, .heroId = 11});
  heroes.SetSoldier(11, std::make_shared<SoldierModel>("Uni_daodun1"), 2);
  ASSERT_TRUE(loadWith(R"(
    local Rule = class("HotScript.GameModule.HeroProperty.HotScriptHeroPropertyHelper")
    function Rule.FillHeroProperty(from, id, hero, enemy, base, add, after)
      if hero == "Her_yunque" then after:Add("MaxHP", 1000, 0) end
    end

    local Test = class("Test")
    function Test.read()
      local place = native["GameData::LineupData"].Instance():GetLineupHeroList(native.BattleLineupType.Attack)[1]
      local hero = native["GameData::PlayerHeroData"].Instance():GetDataByKey(place.heroId)
      local soldier = hero.AddditionSoldier[3]
      return hero.heroTableItem.Icon .. " " .. soldier.tableSoldier.ClientName .. " " ..
        math.floor(hero:GetBattleUnitModel(native.BattleLineupType.Attack).MaxHP) .. " " ..
        native.FeatTalentData.Instance():All()[1]:GetCurTalent().ListID
    end
  )"));
  const float before = HeroDataHelper::NewHeroData(1, "Her_shizhu", 1)->BattleData()->MaxHP;
  EXPECT_FLOAT_EQ(before, 1650);
  EXPECT_EQ(
      HotScriptManager::Instance().Invoke("Test", "read"), Value("icon_her_yunque Uni_daodun 1912 Feat_ResProduce_1"));
}

TEST_F(HeroesTest, HeroIsWrittenAsJson) {
  const Hero hero = add(11, "Her_yunque");
  heroes.SetSoldier(11, std::make_shared<SoldierModel>("Uni_daodun1"), 2);
  const Json json = TypeConverter<Hero>::write(hero);
  EXPECT_EQ(json.at("GUID"), 11);
  EXPECT_EQ(json.at("heroTableItem"), "Her_yunque");
  EXPECT_EQ(json.at("AddditionSoldier").at(2).at("levels"), 1);
}

}  // namespace Ostra
