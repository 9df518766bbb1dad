#include "ui/AutoLoadPrefab.h"

namespace Ostra {

void AutoLoadPrefab::LoadSourcePrefab() {
  if (SourcePrefab && !instancePrefab_) instancePrefab_ = instantiate(*SourcePrefab, object());
}

void AutoLoadPrefab::DestroyInstancePrefab() {
  if (instancePrefab_) destroyNow(instancePrefab_);
  instancePrefab_ = nullptr;
}

const DescribedEnum<AutoLoadPrefab::AutoLoadMoment> kAutoLoadMoments = {
    {"None", AutoLoadPrefab::AutoLoadMoment::None},
    {"OnAwake", AutoLoadPrefab::AutoLoadMoment::OnAwake},
    {"OnStart", AutoLoadPrefab::AutoLoadMoment::OnStart},
    {"OnEnable", AutoLoadPrefab::AutoLoadMoment::OnEnable},
};

const Described<AutoLoadPrefab> kAutoLoadPrefab = {
    {"LoadMoment", &AutoLoadPrefab::LoadMoment},
    {"SourcePrefab", &AutoLoadPrefab::SourcePrefab},
    {"LoadSourcePrefab", &AutoLoadPrefab::LoadSourcePrefab},
};

}  // namespace Ostra
