#include "ui/AutoLoadPrefab.h"

namespace Ostra {

void AutoLoadPrefab::LoadSourcePrefab() {
  if (SourcePrefab && !instancePrefab_) instancePrefab_ = instantiate(*SourcePrefab, object());
}

void AutoLoadPrefab::DestroyInstancePrefab() {
  if (instancePrefab_) destroyNow(instancePrefab_);
  instancePrefab_ = nullptr;
}

const EnumTable<AutoLoadPrefab::AutoLoadMoment> kAutoLoadMoments =
    Members<AutoLoadPrefab::AutoLoadMoment::None, AutoLoadPrefab::AutoLoadMoment::OnAwake,
        AutoLoadPrefab::AutoLoadMoment::OnStart, AutoLoadPrefab::AutoLoadMoment::OnEnable>{};

const MemberTable<AutoLoadPrefab> kAutoLoadPrefab = Members<&AutoLoadPrefab::LoadMoment, &AutoLoadPrefab::SourcePrefab,
    &AutoLoadPrefab::LoadSourcePrefab, &AutoLoadPrefab::GetLoadObject, &AutoLoadPrefab::DestroyInstancePrefab>{};

}  // namespace Ostra
