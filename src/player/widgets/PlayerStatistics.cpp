#include "widgets/PlayerStatistics.h"

#include <charconv>

#include "ui/Screens.h"
#include "ui/widgets/NumHelper.h"

namespace Ostra {

namespace {

template <class T, class Act>
void withItem(const std::vector<Ref<T>>& row, int32_t index, const Act& act) {
  if (index >= 0 && std::cmp_less(index, row.size())) act(*row[static_cast<size_t>(index)]);
}

std::string shortNumber(const std::string& num) {
  int32_t whole = 0;
  const char* const begin = num.data() + (num.starts_with('+') ? 1 : 0);
  const auto read = std::from_chars(begin, num.data() + num.size(), whole);
  const bool isWhole = read.ec == std::errc() && read.ptr == num.data() + num.size();
  return isWhole ? NumHelper::ToNumberString(static_cast<float>(whole)) : num;
}

}  // namespace

void PlayerIconItem::SetInfo(IconType set, const std::string& icon, const std::string& num, const std::string& id) {
  if (set == IconType::TokenIcon) iconType_ = ShowItemType::Token;
  if (set == IconType::ItemIcon) iconType_ = ShowItemType::Item;
  Image_Icon->sprite = iconOf(set, icon);
  RefreshNum(num);
  if (!id.empty()) listID_ = id;
  if (Image_Button)
    Image_Button->onEnableClick = id.empty() ? Callback<>() : Callback<>(this, &PlayerIconItem::ShowMes);
}
void PlayerIconItem::RefreshNum(const std::string& num) { Text_Num->text = shortNumber(num); }
void PlayerIconItem::ShowMes() { screens().ShowParticulars(iconType_, listID_, -1); }

void PlayerTextItem::SetInfo(const std::string& title, const std::string& num) {
  Text_Title->text = title;
  Text_Num->text = num;
}

void PlayerAttackInfo::SetAttackTitle(int32_t index, const std::string& title, const std::string& num) {
  withItem(AttackTitleInfo, index, [&](PlayerTextItem& item) { item.SetInfo(title, num); });
}
void PlayerAttackInfo::SetInStar(int32_t index, const std::string& num) {
  withItem(InStarNum, index, [&](Text& text) { text.text = num; });
}

void PlayerDefenseInfo::SetDefenseTitle(int32_t index, const std::string& title, const std::string& num) {
  withItem(DefenseTitleInfo, index, [&](PlayerTextItem& item) { item.SetInfo(title, num); });
}
void PlayerDefenseInfo::SetInLevel(int32_t index, const std::string& num) {
  withItem(InLevelNum, index, [&](Text& text) { text.text = num; });
}

void PlayerPlunderInfo::SetPlunderInfo(int32_t index, const std::string& title, const std::string& num) {
  withItem(PlunderInfo, index, [&](PlayerTextItem& item) { item.SetInfo(title, num); });
}
void PlayerPlunderInfo::SetPlunderAllRes(
    int32_t index, IconType set, const std::string& icon, const std::string& num, const std::string& id) {
  withItem(PlunderAllRes, index, [&](PlayerIconItem& item) { item.SetInfo(set, icon, num, id); });
}
void PlayerPlunderInfo::SetPlunderSingleRes(
    int32_t index, IconType set, const std::string& icon, const std::string& num, const std::string& id) {
  withItem(PlunderSingleRes, index, [&](PlayerIconItem& item) { item.SetInfo(set, icon, num, id); });
}

const MemberTable<PlayerIconItem> kPlayerIconItem = Members<&PlayerIconItem::Image_Icon, &PlayerIconItem::Text_Num,
    &PlayerIconItem::Image_Button, &PlayerIconItem::SetInfo, &PlayerIconItem::RefreshNum, &PlayerIconItem::ShowMes>{};
const MemberTable<PlayerTextItem> kPlayerTextItem = Members<&PlayerTextItem::Text_Title, &PlayerTextItem::Text_Num,
    taking<const std::string&, const std::string&>(&PlayerTextItem::SetInfo),
    taking<const std::string&>(&PlayerTextItem::SetInfo)>{};
const MemberTable<PlayerAttackInfo> kPlayerAttackInfo = Members<&PlayerAttackInfo::AttackTitleInfo,
    &PlayerAttackInfo::InStarNum, &PlayerAttackInfo::SetAttackTitle, &PlayerAttackInfo::SetInStar>{};
const MemberTable<PlayerDefenseInfo> kPlayerDefenseInfo = Members<&PlayerDefenseInfo::DefenseTitleInfo,
    &PlayerDefenseInfo::InLevelNum, &PlayerDefenseInfo::SetDefenseTitle, &PlayerDefenseInfo::SetInLevel>{};
const MemberTable<PlayerPlunderInfo> kPlayerPlunderInfo = Members<&PlayerPlunderInfo::PlunderInfo,
    &PlayerPlunderInfo::PlunderAllRes, &PlayerPlunderInfo::PlunderSingleRes, &PlayerPlunderInfo::SetPlunderInfo,
    &PlayerPlunderInfo::SetPlunderAllRes, &PlayerPlunderInfo::SetPlunderSingleRes>{};

}  // namespace Ostra
