#pragma once

#include <vector>

#include "objects/Template.h"
#include "ui/BaseWidget.h"

namespace Ostra {

// One tile of the gallery: a template from content/Exhibits/, and what has to be said to it when it is there.
struct Exhibit {
  const char* title;
  const char* original;
  void (*start)(Object& object) = [](Object&) {};
};

// What it shows, in this order: add yours in Exhibits.cpp.
const std::vector<Exhibit>& exhibits();

class Panel_Gallery : public KvLib::BaseWidget {
public:
  Ref<Object> Grid;
  std::shared_ptr<Template> Tile;

protected:
  void init() override;
};

}  // namespace Ostra
