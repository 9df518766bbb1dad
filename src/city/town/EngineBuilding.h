#pragma once

#include <vector>

#include "town/BuildingInfo.h"

namespace Ostra {

// What a building does by itself, by the kind of scene that it stands in.
class EngineBuilding : public Component {
public:
  void Init();  // once the building is there; one that is still being placed waits for BuildingInfo::Create
  void Init(Ref<BuildingInfo> info);

  Ref<BuildingInfo> BuildInfo() const { return buildInfo_; }
  bool IsDie() const;  // it has fallen in a battle

  void ShowSoldiers(bool show);  // they walk around it, and vanish while the player moves it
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
