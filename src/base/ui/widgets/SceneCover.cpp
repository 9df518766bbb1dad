#include "ui/widgets/SceneCover.h"

#include "values/Type.h"

namespace Ostra {

Global<std::vector<Ref<Object>>> SceneCover::All;

void SceneCover::onEnabled() { All->push_back(object()); }
void SceneCover::onDisabled() { std::erase(*All, Ref<Object>(object())); }

const Described<SceneCover> kSceneCover = {};

}  // namespace Ostra
