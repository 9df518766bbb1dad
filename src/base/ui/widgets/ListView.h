#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "ui/widgets/ScrollViewLoop.h"

namespace Ostra {

// A list that creates the cells it needs, as in the template Widgets/List. Cells are copies of the first child of its
// content. Set their size, number per row and spacing in this component, not in a GridLayout.
//
//   List_Heroes->Show(heroes, [](const Hero& hero, Ref<Object> cell) {
//     childComponent<Text>(cell, "Text_Name")->text = hero.name;
//   });
class ListView : public ScrollViewLoop {
public:
  ListView() = default;
  ListView(const ListView&) = delete;

  // Shows the list from its start, or scrolled to the entry `first`. `fill` receives the index of an entry and its
  // cell.
  void Show(int32_t count, Callback<int32_t, Ref<Object>> fill, int32_t first);
  void Show(int32_t count, Callback<int32_t, Ref<Object>> fill) { Show(count, std::move(fill), 0); }
  // Fills the list again. `stays`: true keeps the scroll position, false shows the start of the list.
  void Fill(int32_t count, Callback<int32_t, Ref<Object>> fill, bool stays);
  template <class Entry, class Fill>
  void Show(std::vector<Entry> entries, Fill fill, int32_t first = 0) {
    const auto count = static_cast<int32_t>(entries.size());
    const auto held = std::make_shared<const std::vector<Entry>>(std::move(entries));
    Show(
        count, [held, fill = std::move(fill)](int32_t i, Ref<Object> cell) { fill((*held)[i], cell); }, first);
  }

private:
  void fillWith(Callback<int32_t, Ref<Object>> fill);  // sets the function that fills a cell; hides unused cells
  void makeRoomForBar();
  void arrangeCells();
  void addCells();

  Ref<Object> cell_;              // the child that is copied for each cell
  std::optional<float> barRoom_;  // width that the template reserves for the scroll bar
  // True: the cells share the width of the list, or its height if the list scrolls horizontally.
  bool fillsWidth_ = false;
};

}  // namespace Ostra
