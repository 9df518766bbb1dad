#pragma once

#include <vector>

#include "town/BuildingInfo.h"

namespace Ostra {

// The behaviour of a building. It depends on the kind of scene.
class EngineBuilding : public Component {
public:
  // Call it when the building is at its final position. For new buildings, BuildingInfo::Create does that.
  void Init();
  void Init(Ref<BuildingInfo> info);

  Ref<BuildingInfo> BuildInfo() const { return buildInfo_; }
  bool IsDie() const;  // returns whether the building was destroyed in a battle

  // Shows or hides the soldiers around the building; they are hidden while the building is selected.
  void ShowSoldiers(bool show);
  void RemoveSoldiers() { ShowSoldiers(false); }  // hides the soldiers, but doesn't destroy them

  void onCreated() override;
  void onStart() override;
  void onDestroyed() override;

private:
  void beginCityLife(Object& body);
  void summonSoldiers();

  Ref<BuildingInfo> buildInfo_;
  std::vector<Ref<GameBattle::BaseObject>> soldiers_;
};

}  // namespace Ostra
