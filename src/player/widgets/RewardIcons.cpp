#include "widgets/RewardIcons.h"

#include "heroes/HeroDataHelper.h"
#include "heroes/SoldierModel.h"
#include "state/EquipmentModel.h"
#include "widgets/ItemBoxScript.h"
#include "widgets/ListItemBoxScript.h"

namespace Ostra {

namespace {

std::string groupOf(std::string_view codename) {
  for (const char* group : {"Ite", "Fra", "Equ", "Her", "Uni", "Tok", "Gem", "Pst"})
    if (codename.starts_with(group)) return group;
  return "Tok";
}

}  // namespace

void CSSRewardIcon::initRewardIcon(const std::string& codename, int32_t num, float size, int32_t) {
  transform().setLocalScale(vec3(size));
  if (!QDNWDef::DefInstance::getDefObj(codename)) return Log::error("no def: {}", codename);
  if (!curItemBox_) curItemBox_ = ItemBoxScript::GetItemBox(Trans_ItemBox);
  curItemBox_->SetData(ReqBaseData(groupOf(codename), codename, num), {.isShowName = false, .isShowLineOrLuck = true});
}

ListItemBoxScript& CSSHeroBookIcon::card(const std::string& codename, TapHandler handle, bool isMasked) {
  Codename = codename;
  HandleFunc = std::move(handle);
  Image_Mask->setActive(isMasked);
  listBox_ = Rect_Icon->componentBelow<ListItemBoxScript>(Search::All);
  if (!listBox_) listBox_ = ListItemBoxScript::GetListItemBox(Rect_Icon);
  return *listBox_;
}

void CSSHeroBookIcon::initHeroBookIcon(const std::string& codename, TapHandler handle, bool isMasked) {
  ListItemBoxScript& shown = card(codename, std::move(handle), isMasked);
  shown.InitListItemBox(HeroDataHelper::NewHeroData(codename, 1, 0, 0));
  shown.SetShowLineupOrLuck(codename, true);
}
void CSSHeroBookIcon::initUnitBookIcon(const std::string& codename, TapHandler handle, bool isMasked) {
  card(codename, std::move(handle), isMasked).InitListItemBox(std::make_shared<SoldierModel>(codename), {});
}
void CSSHeroBookIcon::initEquBookIcon(const std::string& codename, TapHandler handle, bool isMasked) {
  card(codename, std::move(handle), isMasked).InitListItemBox(EquipmentModel::Preview(codename), {}, false);
}

const MemberTable<CSSRewardIcon> kCSSRewardIcon = {
    Members<&CSSRewardIcon::Trans_ItemBox,
        taking<const std::string&, int32_t, float, int32_t>(&CSSRewardIcon::initRewardIcon)>{},
    {"initRewardIcon", +[](CSSRewardIcon& icon, const QDNWDef::DefReq& req) { icon.initRewardIcon(req); }},
};

using BookIcon = CSSHeroBookIcon;
const MemberTable<BookIcon> kCSSHeroBookIcon = {
    Members<&BookIcon::Rect_Icon, &BookIcon::Image_Mask, &BookIcon::Codename, &BookIcon::HandleFunc,
        &BookIcon::initHeroBookIcon, &BookIcon::initUnitBookIcon, &BookIcon::initEquBookIcon,
        &BookIcon::OnBtnIconClick>{},
    {"initHeroBookIcon", +[](BookIcon& icon, const QDNWDef::DefHero& hero, BookIcon::TapHandler handle,
                              bool isMasked) { icon.initHeroBookIcon(hero.codename, std::move(handle), isMasked); }},
    {"initUnitBookIcon", +[](BookIcon& icon, const QDNWDef::DefUnit& unit, BookIcon::TapHandler handle,
                              bool isMasked) { icon.initUnitBookIcon(unit.codename, std::move(handle), isMasked); }},
    {"initEquBookIcon", +[](BookIcon& icon, const QDNWDef::DefEquipment& equipment, BookIcon::TapHandler handle,
                             bool isMasked) { icon.initEquBookIcon(equipment.codename, std::move(handle), isMasked); }},
};

}  // namespace Ostra
