#pragma once

#include <vector>

#include "objects/Template.h"
#include "ui/BaseWidget.h"

namespace Ostra {

// One tile of the gallery. `original` is the name of its template in tests/gallery/content/Exhibits/. `start` is called
// with the new copy of the template.
struct Exhibit {
  const char* title;
  const char* original;
  void (*start)(Object& object) = [](Object&) {};
};

// All exhibits in the order of the gallery. Add new ones in Exhibits.cpp.
const std::vector<Exhibit>& exhibits();

class Panel_Gallery : public KvLib::BaseWidget {
public:
  Ref<Object> Grid;
  std::shared_ptr<Template> Tile;

protected:
  void init() override;
};

}  // namespace Ostra
