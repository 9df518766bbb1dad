#include "widgets/StarWidgets.h"

#include "canvas/Image.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

constexpr int32_t kRow = 5;

void paint(Ref<Object> row, const std::string& icon) {
  if (!row) return;
  for (const Ref<Object>& star : row->children()) star->component<Image>()->sprite = iconOf(IconType::Quality, icon);
}

}  // namespace

void showFirst(const Ref<Object>& row, int32_t count) {
  if (!row) return;
  for (size_t i = 0; i < row->childCount(); ++i) row->child(i)->setActive(std::cmp_less(i, count));
}

void HeroStarWidget::onCreated() {
  paint(GrayT, "icon_xing_silver");
  paint(YellowT, "icon_xing_gold");
  paint(RedT, "icon_xing_red");
}

void HeroStarWidget::Show(int32_t starNumber, int32_t tupoLevel) {
  showFirst(GrayT, starNumber);
  showFirst(YellowT, starNumber - kRow);
  showFirst(RedT, tupoLevel);
}

void PartStarWidget::Show(int32_t star) {
  static constexpr const char* kColors[] = {"icon_xing_silver", "icon_xing_silver", "icon_xing_green", "icon_xing_blue",
      "icon_xing_purple", "icon_xing_redpurple", "icon_xing_orange", "icon_xing_silver"};
  constexpr int32_t kFullRows = std::size(kColors) - 2;
  const int32_t rows = star / kRow;
  const bool isKnown = rows >= 0 && rows <= kFullRows;
  const int32_t base = isKnown ? std::max(rows, 1) : 0;
  paint(one, kColors[base]);
  paint(two, kColors[isKnown ? base + 1 : 0]);
  showFirst(one, star);
  showFirst(two, star > kRow ? star % kRow : 0);
}

const MemberTable<HeroStarWidget> kHeroStarWidget =
    Members<&HeroStarWidget::GrayT, &HeroStarWidget::YellowT, &HeroStarWidget::RedT, &HeroStarWidget::Show>{};
const MemberTable<PartStarWidget> kPartStarWidget =
    Members<&PartStarWidget::one, &PartStarWidget::two, &PartStarWidget::Show>{};

}  // namespace Ostra
