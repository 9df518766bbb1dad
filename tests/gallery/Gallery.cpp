#include "Gallery.h"

#include "canvas/Text.h"
#include "core/WEFTHelper.h"
#include "resources/Resources.h"

namespace Ostra {

void Panel_Gallery::init() {
  for (const Exhibit& exhibit : exhibits()) {
    const Ref<Object> tile = WEFTHelper::AddChild(Grid, Tile);
    tile->name = exhibit.original;
    tile->child("Title")->component<Text>()->text = exhibit.title;
    const auto original = loadResource<Template>(std::string("Exhibits/") + exhibit.original);
    if (!original) throw Error("The gallery's template '{}' doesn't exist", exhibit.original);
    exhibit.start(*instantiate(*original, tile->child("Content")));
  }
  initFinished();
}

const MemberTable<Panel_Gallery, KvLib::BaseWidget> kPanel_Gallery =
    Members<&Panel_Gallery::Grid, &Panel_Gallery::Tile>{};

}  // namespace Ostra
