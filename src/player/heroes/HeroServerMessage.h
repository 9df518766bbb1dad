#pragma once

#include <memory>
#include <vector>

#include "core/Singletons.h"
#include "heroes/HeroData.h"
#include "state/DefInstance.h"
#include "values/Callback.h"

namespace Ostra {

// What the hero-training building does to heroes.
class HeroServerMessage : public Singleton<HeroServerMessage> {
public:
  Callback<const std::vector<QDNWDef::DefReq>&> OnShowGetItem;  // what a hero gave back

  void SendC2S_Trainhero_Train_Hero_Rebirth(HeroRebirthType kind, const HeroData& hero);
  void SendC2S_Trainhero_Train_Hero_Awaken(const HeroData& hero, int32_t addLevel);  // counts at once
  void SendC2S_Trainhero_Train_Hero_Resolve(const HeroData& hero);                   // who asks removes the hero
};

}  // namespace Ostra
