#include "ui/widgets/KeepClearArea.h"

#include "reflection/Type.h"

namespace Ostra {

Global<std::vector<Ref<Object>>> KeepClearArea::All;

void KeepClearArea::onEnabled() { All->push_back(object()); }
void KeepClearArea::onDisabled() { std::erase(*All, Ref<Object>(object())); }

const MemberTable<KeepClearArea> kKeepClearArea = {};

}  // namespace Ostra
