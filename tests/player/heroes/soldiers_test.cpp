#include "CanvasTest.h"
#include "HeroesTest.h"
#include "core/GameColors.h"
#include "heroes/HeroHelper.h"
#include "heroes/SoldierFragmentModel.h"
#include "heroes/SoldierLevelUpItem.h"
#include "state/PlayerData.h"
#include "tables/unitTableItem.h"

namespace Ostra {

TEST_F(HeroesTest, SoldierIsReadWithItsSpecialities) {
  const Json json = parseJson(
      R"({"instanceId": "77", "level": 5, "isLock": 2, "codeName": "Uni_daodun", "speciality":
          [{"id": 1, "codeName": "a", "status": 0}, {"id": 1, "codeName": "b", "status": 1}]})",
      "");
  const auto soldier = std::make_shared<SoldierModel>(json, false);
  soldiers.Add(77, soldier);
  EXPECT_TRUE(soldier->isLock);
  EXPECT_EQ(soldier->SoldierSpecialDic.size(), 1u);
  EXPECT_EQ(soldier->SoldierSpecialDic.at(1).SpecialEffect, "b");
  EXPECT_EQ(soldier->tableSoldier->ListID, "Uni_daodun5");
  EXPECT_FALSE(HeroHelper::CanHeroSoliderUplevel(*soldier));  // it has the highest level

  int told = 0;
  soldiers.OnUpdateByKey += [&](int64_t, const std::shared_ptr<SoldierModel>&) { ++told; };
  soldier->Rebirth();
  EXPECT_EQ(soldier->levels, 1);
  EXPECT_EQ(soldier->SoldierSpecialDic.size(), 1u);
  EXPECT_EQ(told, 1);
  std::make_shared<SoldierModel>(json, false)->Rebirth();  // a soldier of another player with the same id
  EXPECT_EQ(told, 1);

  GameData::PlayerData::Instance().SetLevel(7);
  EXPECT_FALSE(HeroHelper::CanHeroSoliderUplevel(*soldier));
  GameData::PlayerData::Instance().SetFood(3000);
  EXPECT_TRUE(HeroHelper::CanHeroSoliderUplevel(*soldier));
}

TEST_F(HeroesTest, SoldierListsTheStatsItGivesToItsHero) {
  loadTable(
      "unit", "ListID Name ClientName Level MaxHP Defence ValidAttribute\nu1 u u 1 26.1 1.6 MaxHP,,Defence,Luck,MaxHP");
  SoldierModel soldier("u");
  const auto& gives = soldier.GetSupportProperty();
  ASSERT_EQ(gives.size(), 2u);
  EXPECT_EQ(gives.at("MaxHP"), 26.1);
  EXPECT_TRUE(log.take("'Luck', which is no column"));
  EXPECT_TRUE(log.take("'MaxHP' twice"));
  EXPECT_EQ(&soldier.GetSupportProperty(), &gives);
}

TEST_F(HeroesTest, EnoughFragmentsMakeASoldier) {
  loadTable("Fragment", "ListID FragmentType Num TargetID\nFra_u 2 10 Uni_daodun");
  auto& fragments = GameData::PlayerAllFragmentData::Instance();
  fragments.AddNum("Fra_u", 9);
  const auto held =
      std::dynamic_pointer_cast<SoldierFragmentModel>(GameData::PlayerSoldierFragmentData::Instance().Get("Fra_u"));
  ASSERT_TRUE(held);
  EXPECT_EQ(held->TargetSoldierInfoTable->ListID, "Uni_daodun1");
  EXPECT_EQ(held->FragmentState(), FragmentModelState::NotCanCompose);
  fragments.AddNum("Fra_u", 1);
  EXPECT_EQ(held->FragmentState(), FragmentModelState::FullFragments);
}

TEST_F(CanvasTest, LevelUpRowShowsHowAStatChanges) {
  const Ref<SoldierLevelUpItem> item = make(R"({"name": "Row", "components": [{"type": "SoldierLevelUpItem",
      "AttrBg": "A", "NumInfo": "B", "Image_Icon": "I", "Image_UpArrow": "U", "Text_Name": "N", "Text_CurNum": "C",
      "Text_ChangeNum": "T"}], "children": [{"name": "A"}, {"name": "B"},
      {"name": "I", "components": [{"type": "Image"}]}, {"name": "U", "components": [{"type": "Image"}]},
      {"name": "N", "components": [{"type": "Text"}]}, {"name": "C", "components": [{"type": "Text"}]},
      {"name": "T", "components": [{"type": "Text"}]}]})")
                                           ->component<SoldierLevelUpItem>();
  const auto shown = [&](float now, float change) {
    item->InitInfo({}, "", "Defence", now, change);
    return item->Text_CurNum->text + "|" + (item->Text_ChangeNum->object().active() ? item->Text_ChangeNum->text : "-");
  };
  EXPECT_EQ(shown(0, -0.25f), "|-0.25");
  EXPECT_EQ(item->Text_ChangeNum->color, *GameUtility::ColorRed);
  EXPECT_EQ(shown(0.5f, 1.26f), ".5|1.3");
  EXPECT_EQ(shown(3, 0), "3|-");
  item->InitEmpty();
  EXPECT_FALSE(item->AttrBg->active());
}

}  // namespace Ostra
