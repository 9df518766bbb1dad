#pragma once

#include <vector>

#include "town/BuildingInfo.h"

namespace Ostra {

// The behaviour of a building, which depends on the kind of scene.
class EngineBuilding : public Component {
public:
  // Call it when the building is in its place. For new buildings, BuildingInfo::Create does that.
  void Init();
  void Init(Ref<BuildingInfo> info);

  Ref<BuildingInfo> BuildInfo() const { return buildInfo_; }
  bool IsDie() const;  // destroyed in a battle

  void ShowSoldiers(bool show);  // soldiers around the building; hidden while the player moves it
  void RemoveSoldiers() { ShowSoldiers(false); }

  void onStart() override;
  void onDestroyed() override;

private:
  void beginCityLife(Object& body);
  void summonSoldiers();

  Ref<BuildingInfo> buildInfo_;
  std::vector<Ref<GameBattle::BaseObject>> soldiers_;
};

}  // namespace Ostra
