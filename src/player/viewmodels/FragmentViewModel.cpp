#include "viewmodels/FragmentViewModel.h"

#include <algorithm>

#include "account/ModeServerMessages.h"
#include "heroes/BuildingAddress.h"
#include "heroes/PlayerHeroData.h"
#include "net/messages/City.h"
#include "rules/Gear.h"
#include "state/FragmentModel.h"
#include "state/Gains.h"
#include "state/GameRules.h"
#include "state/ReqsData.h"
#include "tables/ExcelData.h"
#include "tables/FragmentTableItem.h"
#include "ui/Screens.h"

namespace Ostra {

static Offer offerOf(const FragmentTableItem& row, int32_t held) {
  const ReqBaseData thing("Fra", row.ListID, held);
  Offer offer{.tid = std::string(row.ListID),
      .name = textOf(row.NameTextID),
      .info = textOf(row.InfoTextID),
      .icon = iconOf(thing.IconType, thing.Icon),
      .level = row.Quality,
      .held = held,
      .most = row.Num};
  const bool isHero = row.FragmentType == static_cast<int32_t>(FragmentType::Hero);
  offer.needs(!row.TargetID.empty(), "UI_Fragment_AnyKind");
  const int32_t universal = std::min(FragmentViewModel::num(row.AlmightyName), row.AlmightyMaxNum);
  offer.needs(!rules::fragmentsFor(row, held, universal).empty(), "UI_Fragment_Lacks", {row.Num - held - universal});
  offer.needs(!isHero || GameData::PlayerHeroData::Instance().CheckHousingNum(1), "UI_Recruit_Full");
  const std::string noRoom = isHero ? "" : GameUtility::noRoomFor({{.codename = std::string(row.TargetID)}});
  offer.needs(noRoom.empty(), noRoom);
  return offer;
}

std::vector<Offer> FragmentViewModel::held() {
  std::vector<Offer> offers;
  for (const FragmentTableItem& row : ExcelData::GetFragmentDic()) {
    const int32_t held = num(row.ListID);
    if (held == 0) continue;
    Offer offer = offerOf(row, held);
    if (!offer.missing.empty())
      offer.info += "  " + offer.missing;
    else if (held < row.Num)
      offer.info += "  " + textOf("UI_Fragment_Fill", {row.Num - held});
    offers.push_back(std::move(offer));
  }
  // Things that the player can make now come first.
  std::ranges::stable_partition(offers, [](const Offer& each) { return each.missing.empty(); });
  return offers;
}

int32_t FragmentViewModel::num(const std::string& tid) {
  return tid.empty() ? 0 : Holdings::HasNum(ShowItemType::Fragment, tid);
}

void FragmentViewModel::make(const std::string& tid, Callback<> done) {
  using Gains = std::vector<ServerDataSynchronize::ReqVO>;
  const FragmentTableItem* const row = ExcelData::GetFragmentTableItem(tid);
  if (!row) return;
  if (const std::string missing = offerOf(*row, num(tid)).missing; !missing.empty())
    return screens().DriftAlert(missing);
  const auto made = [done](const Gains& gains) {
    done();
    showRewards(gains);
  };
  if (row->FragmentType != static_cast<int32_t>(FragmentType::Armor))
    return BuildingAddress::townHall().ask<Gains>(C2S_Item_Fragment{tid}, made);
  const std::string armour = row->TargetID;
  BuildingAddress::townHall().ask<CraftedArmorId>(C2S_UserEquipment_Armor_Fragment{armour},
      [=](const CraftedArmorId&) { made({{.catalog = "Arm", .type = armour, .num = 1}}); });
}

const MemberTable<FragmentViewModel> kFragmentViewModel =
    Members<&FragmentViewModel::held, &FragmentViewModel::num, &FragmentViewModel::make>{};

}  // namespace Ostra
