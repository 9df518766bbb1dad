#include <set>

#include "core/Reflection.h"
#include "heroes/HeroDataHelper.h"
#include "state/PlayerData.h"
#include "tables/EquipmentTableItem.h"
#include "tables/FragmentTableItem.h"
#include "tables/ItemTableItem.h"
#include "tables/SpoilTableItem.h"
#include "tables/UserArmorTableItem.h"
#include "tables/UserPreciousStoneTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/title_iconTableItem.h"
#include "tables/tokenTableItem.h"
#include "tables/unitTableItem.h"
#include "ui/WidgetTest.h"
#include "widgets/ItemBoxScript.h"
#include "widgets/ListItemBoxScript.h"

namespace Ostra {
namespace {

using NumShow = ItemBoxNumShowType;

class ItemBoxTest : public WidgetTest {
protected:
  static Ref<ItemBoxScript> box() { return ItemBoxScript::GetItemBox(makeObject("Parent")); }
  static std::string written(const Ref<Text>& label) { return isShown(label) ? label->text : "-"; }
};

TEST_F(ItemBoxTest, BoxShowsTheOwnedAndNeededNumber) {
  struct Case {
    NumShow show;
    int32_t num, need;
    std::string text;
    bool isAddShown;
  };
  const Case cases[] = {
      {NumShow::ShowHasNum, 1500, 0, "<color=#FFFFFFFF>x1500</color>", false},
      {NumShow::ShowHasNum, 0, 0, "-", false},
      {NumShow::ShowHasNumColor, 3, 5, "<color=#FE6161FF>x3</color>", false},
      {NumShow::ShowHasNumAndNeedNum, 3, 5, "<color=#FE6161FF>3</color>/5", true},
      {NumShow::ShowHasNumAndNeedNum, 5, 5, "<color=#87FF7EFF>5</color>/5", false},
      {NumShow::ShowHasNumAndNeedNum, 0, 2, "<color=#FE6161FF>0</color>/2", true},
      {NumShow::Hide, 4, 0, "", false},
  };
  const Ref<ItemBoxScript> one = box();
  for (const Case& each : cases) {
    one->SetData("Gold", "Res", each.num, true, each.show, 0, each.need);
    EXPECT_EQ(written(one->Text_RightBottom), each.text);
    EXPECT_EQ(one->Image_AddBG->active(), each.isAddShown) << each.text;
  }
  EXPECT_EQ(one->ItemType(), ShowItemType::Token);
  EXPECT_EQ(one->RefListID(), "Gold");
}

// Returns all icons in icons.tsv as "Set/Name".
std::set<std::string> drawnIcons() {
  std::set<std::string> names;
  std::istringstream rows(*readFile("content/icons/icons.tsv"));
  for (std::string row; std::getline(rows, row);) {
    const size_t tab = row.find('\t'), end = row.find('\t', tab + 1);
    const std::string name = row.substr(0, tab) + "/" + row.substr(tab + 1, end - tab - 1);
    const size_t star = name.find('*');
    if (star == std::string::npos) names.insert(name);
    for (int grade = 0; star != std::string::npos && grade < 7; ++grade)
      names.insert(name.substr(0, star) + std::to_string(grade) + name.substr(star + 1));
  }
  return names;
}

template <class Rows>
void collect(const Rows& rows, ShowItemType kind, std::vector<std::pair<std::string, ShowItemType>>& things) {
  for (const auto& row : rows) things.emplace_back(row.ListID, kind);
}

TEST_F(ItemBoxTest, EachItemOfTheTablesHasItsPictures) {
  std::vector<std::pair<std::string, ShowItemType>> things;
  collect(ExcelData::GetItemDic(), ShowItemType::Item, things);
  collect(ExcelData::GettokenDic(), ShowItemType::Token, things);
  collect(ExcelData::GetheroDic(), ShowItemType::Hero, things);
  collect(ExcelData::GetunitDic(), ShowItemType::Soldier, things);
  collect(ExcelData::GetEquipmentDic(), ShowItemType::Equipment, things);
  collect(ExcelData::GetFragmentDic(), ShowItemType::Fragment, things);
  collect(ExcelData::GetSpoilDic(), ShowItemType::Spoll, things);
  collect(ExcelData::Gettitle_iconDic(), ShowItemType::Title, things);
  collect(ExcelData::GetUserPreciousStoneDic(), ShowItemType::Pst, things);
  collect(ExcelData::GetUserArmorDic(), ShowItemType::Arm, things);
  GameData::PlayerData::Instance().SetHead("1");

  const std::set<std::string> drawn = drawnIcons();
  for (const auto& [id, kind] : things) {
    constexpr bool kShowsName = true, kShowsStats = true, kShowsLineup = false;
    const auto view =
        ItemBoxScript::GetItemParam(id, kind, 1, 0, kShowsName, NumShow::ShowHasNum, 0, kShowsStats, kShowsLineup);
    ASSERT_TRUE(view) << id;
    EXPECT_EQ(view->BoxData.ItemType, kind) << id;
    for (const auto& image : {view->Image_1, view->Image_2, view->Image_3, view->Image_4, view->Image_5,
             view->Image_LeftBottom, view->Image_LeftUp, view->Image_StarBackground, view->Image_Attr})
      if (image)
        EXPECT_TRUE(drawn.contains(EnumHelper::GetName(image->IconType) + "/" + image->IconName))
            << id << " has no " << image->IconName;
  }
}

TEST_F(ItemBoxTest, RewardedChestIsShownWithItsName) {
  const Ref<ItemBoxScript> one = box();
  one->SetData(QDNWDef::DefReq{.codename = "Spo_1", .type = "Spo", .num = 1});
  EXPECT_EQ(written(one->Text_Bottom), textOf(ExcelData::GetSpoilTableItem("Spo_1")->NameID));
  EXPECT_TRUE(isShown(one->Image_3));
}

TEST_F(ItemBoxTest, HeroBoxShowsItsProgress) {
  const Ref<ItemBoxScript> one = box();
  const auto hero = HeroDataHelper::NewHeroData("Her_yunque", 12, 7, 2);
  one->SetData(hero);
  EXPECT_EQ(written(one->Text_LeftUp), "Lv12");
  EXPECT_EQ(shownOf(one->Image_Stars), 7u);
  EXPECT_EQ(shownOf(one->Image_TupoLevel), 2u);
  EXPECT_EQ(one->Text_BottomPos->anchoredPosition(), vec2(0, -25));
  EXPECT_EQ(one->RefObj().as<std::shared_ptr<HeroData>>(), hero);

  one->SetData("Fra_Her_yunque", "Fra", 3);  // a fragment shows no progress
  EXPECT_EQ(written(one->Text_LeftUp), "-");
  EXPECT_FALSE(isShown(one->Image_StarBackground));
  EXPECT_TRUE(isShown(one->Image_LeftUp));
  EXPECT_EQ(one->Text_BottomPos->anchoredPosition(), vec2(0, -20));
}

TEST_F(ItemBoxTest, SoldierIdWithoutALevelShowsTheSoldierAtLevelOne) {
  const Ref<ItemBoxScript> one = box();
  one->SetData("Uni_daodun", "Uni", 1);
  EXPECT_EQ(one->RefListID(), "Uni_daodun1");
  one->SetData("Uni_nobody", "Uni", 1);
  EXPECT_TRUE(log.take("Uni_nobody1"));
  EXPECT_EQ(one->RefListID(), "Uni_daodun1");  // an unknown soldier changes nothing
}

TEST_F(ItemBoxTest, TapOpensTheDetailsUnlessAListenerHandlesIt) {
  declare("Dialog_ItemParticulars", {.isClickMaskClose = true});
  const Ref<ItemBoxScript> one = box();
  one->SetData("Ite_AP_1", "Ite", 1);
  Ref<ItemBoxScript> tapped;
  one->OnClickItem = [&](Ref<ItemBoxScript> by) { tapped = by; };
  one->Button->onEnableClick();
  frames(5);
  EXPECT_EQ(tapped, one);
  EXPECT_FALSE(manager().IsShow("Dialog_ItemParticulars"));

  one->OnClickItem = {};
  one->Button->onEnableClick();
  frames(5);
  const Ref<TestScreen> details = manager().Get<TestScreen>("Dialog_ItemParticulars");
  ASSERT_TRUE(details);
  EXPECT_EQ(details->args, (ValueList{ShowItemType::Item, "Ite_AP_1", -1}));
}

// Scripts find the widgets of a template by name. The beginning of the name, such as "Item_", decides which kind of
// widget the script gets.
TEST_F(ItemBoxTest, ScriptsFillWidgetsOfATemplate) {
  ASSERT_TRUE(loadWith(R"(
    local Test = class("Test")
    function Test.fill(cell, hero)
      local parts, Show = native.Screens.Parts(cell), native.ItemBoxNumShowType
      parts.Item_Gain:SetData({type = "Ite", codename = "Ite_AP_1", num = 3}, true, Show.ShowHasNum, false)
      parts.Item_Gem:SetItemBoxView(
        native.ItemBoxScript.ToPstParam("Pst_hong_5", nil, 2, 0, Show.ShowHasNum, true, true, true))
      parts.Item_Hero:SetData(hero, -1, 3, -1, true, true, true, false)
      parts.Card_Hero:InitListItemBox(hero, nil, false, native.ShowBanquetType.None, false, false, {})
      parts.Head_Me:InitHeadIcon("Tit_1", "1", true, 5, false, nil)
      parts.Stars_Hero:Show(7, 2)
      parts.Text_Name.text = hero.ListID
    end
  )"));
  const Ref<Object> cell = make(R"({
    "name": "Cell", "size": [100, 100],
    "children": [
      {"template": "Widgets/ItemBox", "name": "Item_Gain"}, {"template": "Widgets/ItemBox", "name": "Item_Gem"},
      {"template": "Widgets/ItemBox", "name": "Item_Hero"}, {"template": "Widgets/ListItemBox", "name": "Card_Hero"},
      {"template": "Widgets/PlayerHead", "name": "Head_Me"}, {"template": "Widgets/HeroStars", "name": "Stars_Hero"},
      {"template": "Widgets/Label", "name": "Text_Name"}]
  })");
  const Value hero = HeroDataHelper::NewHeroData("Her_yunque", 12, 1, 0);
  HotScriptManager::Instance().Invoke("Test", "fill", {}, {cell, hero});
  const auto box = [&](const char* name) { return cell->child(name)->component<ItemBoxScript>(); };
  EXPECT_EQ(box("Item_Gain")->Text_RightBottom->text, "<color=#FFFFFFFF>x3</color>");
  EXPECT_TRUE(isShown(box("Item_Gem")->Image_Attr));
  EXPECT_EQ(shownOf(box("Item_Hero")->Image_Stars), 3u);
  EXPECT_EQ(cell->child("Card_Hero")->component<ListItemBoxScript>()->Text_Level->text, "Lv12");
  EXPECT_EQ(cell->child("Text_Name")->component<Text>()->text, "Her_yunque");
}

TEST_F(ItemBoxTest, SpareBoxesAreCreatedInAdvanceAndReleasedWithTheirTemplate) {
  box();
  frames(35, 0.1);
  const auto spares = [] {
    size_t count = 0;
    for (const Ref<Object>& root : rootObjects())
      if (root->name == "itemBoxPool") count = root->childCount();
    return count;
  };
  EXPECT_EQ(spares(), 3u);
  const Ref<Object> screen = makeObject("Screen");
  screen->layer = 5;
  const Ref<ItemBoxScript> taken = ItemBoxScript::GetItemBox(screen);
  EXPECT_EQ(taken->Image_3->object().layer, 5);
  EXPECT_TRUE(taken->object().activeInTree());
  EXPECT_EQ(spares(), 2u);
  AssetItemManager_GameUI::Instance().RemoveAssetItem("ItemBox");
  frames(20, 0.1);
  EXPECT_EQ(spares(), 0u);
  EXPECT_TRUE(taken);
}

}  // namespace
}  // namespace Ostra
