#include "ranks/ReportHeroItem.h"

#include "core/KvEventManager.h"
#include "reflection/Type.h"
#include "tables/CareerTableItem.h"
#include "tables/ExcelData.h"
#include "tables/QualityTableItem.h"
#include "tables/TableHelper.h"
#include "tables/heroTableItem.h"
#include "ui/Screens.h"
#include "widgets/ItemBoxScript.h"
#include "widgets/PlayerHeadItem.h"
#include "widgets/StarWidgets.h"

namespace Ostra {

namespace {

constexpr const char *kIsChosen = "ReportHeroItem.OnClickTarget", *kWantsHelp = "ReportHeroItem.OnClickHelp",
                     *kShowsHero = "FightRankListItemUI.OnClickEventBtn2";

void raiseEvent(const std::string& path, const ValueList& news) { KvEventManager::Inst().CallEvent(path, news); }

void place(PlayerHeadItem& head, size_t among, vec3 at, float scale) {
  head.object().setPlaceAmongSiblings(among);
  head.transform().setLocalPosition(at);
  head.SetScale(scale);
}

}  // namespace

void ReportHeroItem::onCreated() {
  if (Image_Select) Image_Select->setActive(false);
  if (Button_Help) Button_Help->onEnableClick += {this, &ReportHeroItem::OnClickHelpBtn};
  if (Button_Click1) Button_Click1->onEnableClick += {this, &ReportHeroItem::OnClickGoBtn};
  if (Button_Click2) Button_Click2->onEnableClick += {this, &ReportHeroItem::OnVisitPlayerHeroBtn};
  if (!Button_Click) return;
  Button_Click->onEnableClick += {this, &ReportHeroItem::OnClickGoBtn};
  listening_ = KvEventManager::Inst().Listen({{kIsChosen, {this, &ReportHeroItem::OnSelectHeroId}}});
}

// --- Heroes.

void ReportHeroItem::InitReportHeroItem(const LocalRecordHero& hero) {
  constexpr float kScale = 0.6f;
  constexpr bool kIsFragment = false, kShowsName = false, kIsButton = false, kShowsStars = true, kShowsLineup = false;
  if (!box_) {
    box_ = ItemBoxScript::GetItemBox(object());
    box_->transform().setLocalScale(vec3(kScale));
  }
  box_->SetItemBoxView(ItemBoxScript::ToHeroParam(hero.HeroCodeName, {}, hero.HeroLevel,
      static_cast<int8_t>(hero.HeroStar), static_cast<int8_t>(hero.HeroTupoLevel), "", ItemBoxNumShowType::ShowHasNum,
      0, 0, kIsFragment, kShowsName, kIsButton, kShowsStars, kShowsLineup));
}

void ReportHeroItem::InitRankHeroItem(const RankListHero& hero) {
  showHero(hero.HeroCodeName, hero.HeroStar, std::to_string(hero.HeroLevel));
}

void ReportHeroItem::InitRankHeroItem(const RankListHero& hero, int64_t heroUserID, int32_t heroIndex) {
  heroUserId_ = heroUserID;
  heroIndex_ = heroIndex;
  InitRankHeroItem(hero);
}

void ReportHeroItem::InitRankHeroItem(const ArenaHeroData& hero) {
  showHero(hero.HeroCodeName, std::stoi(hero.HeroStar), hero.HeroLevel);
}

void ReportHeroItem::showHero(const std::string& codeName, int32_t stars, const std::string& level) {
  const heroTableItem* const row = ExcelData::GetheroTableItem(codeName);
  if (!row) return;  // GetheroTableItem has logged the missing row
  const auto show = [](Ref<Image> image, IconType set, std::string_view icon) {
    image->sprite = iconOf(set, std::string(icon));
  };
  show(Image_Icon, IconType::HeroIcon, row->Icon);
  Image_Icon->color = {};
  show(Image_IconBottom, IconType::Quality, TableHelper::GetQualityBottomSpriteNameById(row->Quality));
  show(Image_IconTop, IconType::Quality, TableHelper::GetQualityTopSpriteNameById(row->Quality));
  if (const CareerTableItem* const career = ExcelData::GetCareerTableItem(std::to_string(row->HeroCareer)))
    show(Image_Career, IconType::Career, career->Hero_Full_Career_Icon);
  if (const QualityTableItem* const quality = ExcelData::GetQualityTableItem(std::to_string(row->Quality)))
    show(Image_StarBG, IconType::Quality, quality->heroquality_level);
  Image_StarBG->object().setActive(stars > 0);
  showFirst(StarLayout, stars);
  Text_Level->text = "Lv" + level;
}

// --- Players.

Ref<PlayerHeadItem> ReportHeroItem::showPlayer(
    const std::string& name, const std::string& title, const std::string& head, Callback<> tap) {
  if (!head_) head_ = PlayerHeadItem::GetPlayerIcon(object());
  for (const Ref<Image>& each : {Image_Icon, Image_IconBottom, Image_Career, Image_StarBG, Image_IconTop})
    if (each) each->object().setActive(false);
  Text_Name->text = name;
  constexpr bool kShowsLevel = false, kIsMySelf = false;
  return head_->InitHeadIcon(title, head, kShowsLevel, 1, kIsMySelf, std::move(tap));
}

void ReportHeroItem::InitRankHeroItem(const std::string& cityName, const std::string& activityTitle,
    const std::string& title, const std::string& head, int32_t index) {
  const Ref<PlayerHeadItem> shown = showPlayer(cityName, PlayerHeadHelper::GetTitle(activityTitle, title), head, {});
  const bool isSecondOrThird = index == 1 || index == 2;
  place(*shown, 3, {0, isSecondOrThird ? 9 : 24, 0}, isSecondOrThird ? 0.6f : 0.8f);
}

void ReportHeroItem::InitRankHeroItem(const ArenaListModel& player) {
  if (Image_Select) Image_Select->setActive(false);
  player_ = player;
  const std::string title = PlayerHeadHelper::GetTitle(player.ActivityTitle, player.Title);
  place(*showPlayer(player.CityName, title, player.Head, {this, &ReportHeroItem::OnClickGoBtn}), 5, {0, 2, 0}, 0.7f);
  if (Text_RankNum) Text_RankNum->text = textOf("UI_Panel_Arena_13", {player.Index + 1});
}

// --- Taps.

void ReportHeroItem::OnClickGoBtn() { raiseEvent(kIsChosen, {player_.UserID, player_.Index}); }

void ReportHeroItem::OnClickHelpBtn() {
  raiseEvent(kWantsHelp, {std::make_shared<ArenaListModel>(player_)});
  OnClickGoBtn();
}

void ReportHeroItem::OnVisitPlayerHeroBtn() { raiseEvent(kShowsHero + std::to_string(heroUserId_), {heroIndex_}); }

void ReportHeroItem::OnSelectHeroId(const ValueList& arguments) {
  if (Image_Select) Image_Select->setActive(arguments.at(0).whole() == player_.UserID);
}

const MemberTable<ReportHeroItem> kReportHeroItem = {
    Members<&ReportHeroItem::Image_Icon, &ReportHeroItem::Image_IconBottom, &ReportHeroItem::Image_IconTop,
        &ReportHeroItem::Image_Career, &ReportHeroItem::Image_StarBG, &ReportHeroItem::StarLayout,
        &ReportHeroItem::Text_Level, &ReportHeroItem::Text_Name, &ReportHeroItem::Text_RankNum,
        &ReportHeroItem::Button_Click, &ReportHeroItem::Button_Click1, &ReportHeroItem::Button_Click2,
        &ReportHeroItem::Button_Help, &ReportHeroItem::Image_Select, &ReportHeroItem::InitReportHeroItem,
        taking<const RankListHero&>(&ReportHeroItem::InitRankHeroItem),
        taking<const RankListHero&, int64_t, int32_t>(&ReportHeroItem::InitRankHeroItem),
        taking<const std::string&, const std::string&, const std::string&, const std::string&, int32_t>(
            &ReportHeroItem::InitRankHeroItem),
        taking<const ArenaListModel&>(&ReportHeroItem::InitRankHeroItem),
        taking<const ArenaHeroData&>(&ReportHeroItem::InitRankHeroItem)>{},
    // For plain Lua tables, which don't say to which class they belong.
    {"InitArenaHeroItem", taking<const ArenaHeroData&>(&ReportHeroItem::InitRankHeroItem)},
};

}  // namespace Ostra
