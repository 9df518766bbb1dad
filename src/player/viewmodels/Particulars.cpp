#include "viewmodels/Particulars.h"

#include "state/ReqsData.h"
#include "tables/ExcelData.h"
#include "ui/Screens.h"
#include "viewmodels/ItemSource.h"

namespace Ostra {

namespace {

// The code of each item type in cost and reward data.
constexpr std::pair<ShowItemType, const char*> kCatalogues[] = {
    {ShowItemType::Item, "Ite"},
    {ShowItemType::Token, "Tok"},
    {ShowItemType::Hero, "Her"},
    {ShowItemType::Soldier, "Uni"},
    {ShowItemType::Equipment, "Equ"},
    {ShowItemType::Fragment, "Fra"},
    {ShowItemType::Spoll, "Spo"},
    {ShowItemType::Title, "Tit"},
    {ShowItemType::Pst, "Pst"},
    {ShowItemType::Arm, "Arm"},
};

}  // namespace

Particulars Particulars::of(ShowItemType kind, const std::string& listID) {
  if (kind == ShowItemType::Item && ExcelData::HasSpoilListID(listID)) kind = ShowItemType::Spoll;  // see ShowDetails
  const auto catalogue = std::ranges::find(kCatalogues, kind, &std::pair<ShowItemType, const char*>::first);
  if (catalogue == std::end(kCatalogues)) return {};
  const ReqBaseData thing(catalogue->second, listID, 1);
  const ItemSource source = ItemSource::of(thing);
  Particulars particulars{.name = textOf(thing.NameID),
      .info = thing.InfoItexID.empty() ? "" : textOf(thing.InfoItexID),
      .source = source.place.empty()       ? ""
                : source.condition.empty() ? textOf("UI_Particulars_Source", {source.place})
                                           : textOf("UI_Particulars_SourceLater", {source.place, source.condition}),
      .icon = iconOf(thing.IconType, thing.Icon),
      .quality = thing.Quality};
  if (kind == ShowItemType::Item || kind == ShowItemType::Token || kind == ShowItemType::Fragment)
    particulars.held = Holdings::HasNum(kind, listID);
  return particulars;
}

const EnumTable<ShowItemType> kShowItemType = Members<ShowItemType::None, ShowItemType::Item, ShowItemType::Token,
    ShowItemType::Hero, ShowItemType::Soldier, ShowItemType::Equipment, ShowItemType::Fragment, ShowItemType::Spoll,
    ShowItemType::Title, ShowItemType::Pst, ShowItemType::Arm>{};

const MemberTable<Particulars> kParticulars = Members<&Particulars::name, &Particulars::info, &Particulars::source,
    &Particulars::icon, &Particulars::quality, &Particulars::held, &Particulars::of>{};

}  // namespace Ostra
