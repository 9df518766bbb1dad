#include "Ranking.h"

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "ui/BaseWidget.h"
#include "ui/ChildComponents.h"
#include "ui/Screens.h"
#include "ui/widgets/ListView.h"
#include "ui/widgets/NumHelper.h"
#include "ui/widgets/TabControl.h"

namespace Ostra {

class Panel_Ranking : public KvLib::BaseWidget {
public:
  Ref<KvUI::TabControl> Tabs_Kind;
  Ref<ListView> List_Ranks;

  void Open() override {
    Tabs_Kind->SelectItemChanged += [this](Ref<Object>, int32_t kind) { show(kind); };
    Tabs_Kind->SelectItem(0);
  }
  void show(int32_t kind) {
    List_Ranks->Show(ranking(kind), [](const Rank& rank, Ref<Object> cell) {
      childComponent<Image>(cell, "Image_Head")->sprite = iconOf(IconType::HeadIcon, rank.head);
      childComponent<Text>(cell, "Text_Name")->text = rank.name;
      childComponent<Text>(cell, "Text_Value")->text = NumHelper::ToNumberString(rank.value);
    });
  }
};
const MemberTable<Panel_Ranking, KvLib::BaseWidget> kPanel_Ranking =
    Members<&Panel_Ranking::Tabs_Kind, &Panel_Ranking::List_Ranks>{};

std::vector<Rank> ranking(int32_t kind) {
  static constexpr const char *kFamilies[] = {"赵", "钱", "孙", "李", "周", "吴", "郑", "王"},
                              *kNames[] = {"子龙", "云飞", "长风", "明远", "破军", "望舒", "青锋"};
  std::vector<Rank> ranks;
  for (int32_t i = 0; i < 60; ++i)
    ranks.push_back({.head = "head_" + std::to_string((i + kind) % 9 + 1),
        .name = std::string(kFamilies[(i * 3 + kind) % 8]) + kNames[(i * 5 + kind) % 7],
        .value = 980000 / (i + 2) * (kind + 1)});
  return ranks;
}

// Gives scripts the function native.GalleryData.Ranking.
struct GalleryData {};
const MemberTable<GalleryData> kGalleryData = {{"Ranking", &ranking}};
const MemberTable<Rank> kRank = Members<&Rank::head, &Rank::name, &Rank::value>{};

}  // namespace Ostra
