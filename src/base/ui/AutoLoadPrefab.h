#pragma once

#include "objects/Component.h"
#include "objects/Template.h"

namespace Ostra {

// A template inside another one: its copy hangs below this object from a chosen moment on.
class AutoLoadPrefab : public Component {
public:
  enum class AutoLoadMoment : int32_t { None, OnAwake, OnStart, OnEnable };

  AutoLoadMoment LoadMoment = AutoLoadMoment::OnStart;
  std::shared_ptr<Template> SourcePrefab;

  AutoLoadPrefab() = default;
  AutoLoadPrefab(const AutoLoadPrefab&) = delete;

  void LoadSourcePrefab();  // one that is there already stays
  void DestroyInstancePrefab();
  Ref<Object> GetLoadObject() const { return instancePrefab_; }

  void onCreated() override { loadAt(AutoLoadMoment::OnAwake); }
  void onStart() override { loadAt(AutoLoadMoment::OnStart); }
  void onEnabled() override { loadAt(AutoLoadMoment::OnEnable); }

private:
  void loadAt(AutoLoadMoment moment) {
    if (moment == LoadMoment) LoadSourcePrefab();
  }

  Ref<Object> instancePrefab_;
};

}  // namespace Ostra
