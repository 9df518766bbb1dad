#include "core/WEFTHelper.h"
#include "heroes/HeroData.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/SoldierFragmentModel.h"
#include "heroes/SoldierModel.h"
#include "resources/Resources.h"
#include "state/EquipmentModel.h"
#include "state/PlayerData.h"
#include "ui/BaseWidget.h"
#include "ui/ChildComponents.h"
#include "widgets/CommonBtnGroupUI.h"
#include "widgets/HeroListItemUI.h"
#include "widgets/ItemBoxScript.h"
#include "widgets/ListItemBoxScript.h"
#include "widgets/PlayerHeadItem.h"
#include "widgets/PlayerStatistics.h"
#include "widgets/RedHint.h"
#include "widgets/StarWidgets.h"

namespace Ostra {

// Shows examples of items, heroes, soldiers and equipment.
class Panel_Things : public KvLib::BaseWidget {
public:
  Ref<Object> Boxes;

protected:
  void init() override {
    showBoxes();
    initFinished();
  }

private:
  Ref<ItemBoxScript> box() { return ItemBoxScript::GetItemBox(Boxes); }
  void showBoxes();
};

void Panel_Things::showBoxes() {
  using Show = ItemBoxNumShowType;
  struct ShownItem {
    const char *id, *group;
    int32_t num = 1;
    Show show = Show::ShowHasNum;
    int32_t level = 0, need = 0;
  };
  static constexpr ShownItem kThings[] = {
      {"Gold", "Res", 125000},
      {"Gem", "Gem", 30},
      {"Tok_4", "Tok", 3, Show::ShowHasNumAndNeedNum, 0, 5},
      {"Ite_AP_3", "Ite", 12, Show::ShowHasNumAndNeedNum, 0, 5},
      {"Ite_AP_1", "Ite", 2, Show::ShowHasNumColor, 0, 5},
      {"Her_yunque", "Her"},
      {"Uni_gongshou2", "Uni", 4, Show::ShowHasNum, 2},
      {"Equ_longyin", "Equ"},
      {"Fra_Her_yunque", "Fra", 12, Show::ShowHasNumAndNeedNum, 0, 30},
      {"Fra_Her_tongyong_4", "Fra", 8},
      {"Fra_Uni_qibing", "Fra", 5},
      {"Fra_Equ_chitu", "Fra", 7},
      {"Fra_Arm_tou_4", "Fra", 7},
      {"Arm_jia_4", "Arm"},
      {"Tit_4", "Tit"},
  };
  // The box of the title "Tit_4" shows the player's portrait in the frame of the title.
  GameData::PlayerData::Instance().SetHead("4");
  for (const ShownItem& thing : kThings)
    box()->SetData(thing.id, thing.group, thing.num, true, thing.show, thing.level, thing.need);
  constexpr bool kShowsName = true, kShowsStats = true, kIsButton = true;
  box()->SetItemBoxView(
      ItemBoxScript::ToPstParam("Pst_hong_5", {}, 2, 0, Show::ShowHasNum, kShowsName, kShowsStats, kIsButton));

  struct Hero {
    const char* id;
    int32_t level, star, marks;
  };
  for (const Hero& hero : {Hero{"Her_liehuo", 1, 1, 0}, {"Her_feihu", 38, 4, 3}, {"Her_baizhi", 60, 8, 5}})
    box()->SetData(HeroDataHelper::NewHeroData(hero.id, hero.level, hero.star, hero.marks));
}

// Shows the cards of heroes and items, the portraits of players, and other small widgets.
class Panel_Cards : public KvLib::BaseWidget {
public:
  Ref<Object> Cards, Heads, Dots;
  Ref<HeroListItemUI> Row_Used, Row_Chosen;
  Ref<CommonBtnGroupUI> Cost_Enough, Cost_Missing;
  Ref<HeroStarWidget> Stars_3, Stars_7;
  Ref<PlayerPlunderInfo> Plunder;

protected:
  void init() override {
    showCards();
    showHeads();
    showRows();
    Plunder->SetPlunderInfo(0, "掠夺次数", "36");
    Plunder->SetPlunderInfo(1, "被掠夺次数", "12");
    Plunder->SetPlunderAllRes(0, IconType::TokenIcon, "icon_Gold", "12345678", "Gold");
    Plunder->SetPlunderAllRes(1, IconType::TokenIcon, "icon_Elixir", "86000", "Elixir");
    Plunder->SetPlunderSingleRes(0, IconType::ItemIcon, "icon_ite_baoxiang_2", "3", "Ite_baoxiang_2");
    Stars_3->Show(3, 0);
    Stars_7->Show(7, 2);
    Cost_Enough->InitCommonBtnGroupUI({}, "升级", {});
    Cost_Missing->InitCommonBtnGroupUI(std::vector{CostModel("Res", "Gold", 5000)}, "升级", {});
    const auto dot = loadResource<Template>("GameAssets/ScenePrefab/RedHintView");
    for (const RedHintTypeEnum type : {RedHintTypeEnum::Point, RedHintTypeEnum::Number, RedHintTypeEnum::New}) {
      const auto view = WEFTHelper::AddChild<RedHintView>(Dots, dot);
      view->ShowHintObj(type);
      childComponent<Text>(*view->NumberHintObj, "Text_Number")->text = "3";
    }
    initFinished();
  }

private:
  using Hero = std::shared_ptr<HeroData>;
  Ref<ListItemBoxScript> card() { return ListItemBoxScript::GetListItemBox(Cards); }

  void showCards() {
    const Hero strong = HeroDataHelper::NewHeroData("Her_feihu", 38, 4, 3);
    strong->IsLocked = true;
    card()->InitListItemBox(strong, {}, true);
    const Ref<ListItemBoxScript> chosen = card();
    chosen->InitListItemBox("Her_liehuo", {}, false);
    chosen->ShowHeroCombatPower("12580");
    chosen->SetSelcet(true);
    card()->InitListItemBox(std::make_shared<HeroFragmentModel>("Fra_Her_baizhi", 12));
    card()->InitListItemBox(std::make_shared<SoldierModel>("Uni_qibing2"), {});
    card()->InitListItemBox(std::make_shared<SoldierFragmentModel>("Fra_Uni_daodun", 40));
    card()->InitListItemBox(EquipmentModel::FromTable("Equ_longyin", 20, 2), {}, false);
    card()->InitListItemBox(std::make_shared<EquipmentFragmentModel>("Fra_Equ_chitu", 3));
  }

  void showHeads() {
    for (int32_t i = 1; i <= 8; ++i)
      PlayerHeadItem::GetPlayerIcon(Heads)->InitHeadIcon(fmt::format("Tit_{}", i), std::to_string(i), i % 2, i * 9);
  }

  void showRows() {
    Row_Used->curHeroData = HeroDataHelper::NewHeroData("Her_yunque", 21, 3, 0);
    Row_Used->curHeroData->SetAttackStatus(true);
    Row_Used->InitHeroItemInfo();
    Row_Chosen->curHeroData = HeroDataHelper::NewHeroData("Her_hanshuang", 4, 1, 0);
    Row_Chosen->m_nType = HeroListItemUI::ChooseForAltar;
    Row_Chosen->InitHeroItemInfo();
  }
};

const MemberTable<Panel_Cards, KvLib::BaseWidget> kPanel_Cards = Members<&Panel_Cards::Cards, &Panel_Cards::Heads,
    &Panel_Cards::Dots, &Panel_Cards::Row_Used, &Panel_Cards::Row_Chosen, &Panel_Cards::Cost_Enough,
    &Panel_Cards::Cost_Missing, &Panel_Cards::Stars_3, &Panel_Cards::Stars_7, &Panel_Cards::Plunder>{};
const MemberTable<Panel_Things, KvLib::BaseWidget> kPanel_Things = Members<&Panel_Things::Boxes>{};

}  // namespace Ostra
