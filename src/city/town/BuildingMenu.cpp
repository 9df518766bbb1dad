#include "town/BuildingMenu.h"

namespace Ostra {

static Global<Ref<BuildingMenu>> shown;

Ref<BuildingMenu> BuildingMenu::Instance() { return *shown; }

void BuildingMenu::onCreated() { *shown = this; }

}  // namespace Ostra
