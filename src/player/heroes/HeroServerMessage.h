#pragma once

#include <memory>
#include <vector>

#include "core/Singletons.h"
#include "heroes/HeroData.h"
#include "state/DefInstance.h"
#include "values/Callback.h"

namespace Ostra {

// Sends the requests for a hero's rebirth, awakening and dismissal to the tavern.
class HeroServerMessage : public Singleton<HeroServerMessage> {
public:
  // Receives what the player gets back for a rebirth or a dismissal.
  Callback<const std::vector<QDNWDef::DefReq>&> OnShowGetItem;

  void SendC2S_Trainhero_Train_Hero_Rebirth(HeroRebirthType kind, const HeroData& hero);
  // Awakens the hero without waiting for the answer.
  void SendC2S_Trainhero_Train_Hero_Awaken(const HeroData& hero, int32_t addLevel);
  void SendC2S_Trainhero_Train_Hero_Resolve(const HeroData& hero);  // dismisses the hero; another message removes it
};

}  // namespace Ostra
