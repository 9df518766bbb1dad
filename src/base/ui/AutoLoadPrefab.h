#pragma once

#include "objects/Component.h"
#include "objects/Template.h"

namespace Ostra {

// Adds a copy of a template as a child of its object, when the object is created, started or enabled. With
// AutoLoadMoment::None, only LoadSourcePrefab() adds it.
class AutoLoadPrefab : public Component {
public:
  enum class AutoLoadMoment : int32_t { None, OnAwake, OnStart, OnEnable };

  AutoLoadMoment LoadMoment = AutoLoadMoment::OnStart;
  std::shared_ptr<Template> SourcePrefab;

  AutoLoadPrefab() = default;
  AutoLoadPrefab(const AutoLoadPrefab&) = delete;

  void LoadSourcePrefab();  // creates the copy of SourcePrefab if it doesn't exist yet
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
