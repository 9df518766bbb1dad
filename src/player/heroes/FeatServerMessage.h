#pragma once

#include <string>

#include "core/Singletons.h"
#include "heroes/FeatTalentData.h"
#include "net/messages/Heroes.h"
#include "values/Callback.h"

namespace Ostra {

// Sends requests for official ranks, such as answers to questions, the choice of a reward, talents and laws.
class FeatServerMessage : public Singleton<FeatServerMessage>, public CallbackReceiver {
public:
  Callback<> OnC2S_Feat_Event_AnswerResponse;
  Callback<> OnC2S_Feat_Select_HeroResponse;

  void SendC2S_Feat_Event_Answer(const std::string& select_id);
  void SendOnC2S_Feat_Select_Hero(const std::string& index, int32_t hero_index);
  // Upgrades the talent by one level, without waiting for the answer.
  void SendOnC2S_Feat_SetTalent(FeatTalentModel& talent_data);
  void SendOnC2S_Feat_Law_Use(FeatTalentModel& talent_data);  // starts the law's buff, without waiting for the answer

private:
  void handleAnswer(const QuestionRewards& answer);
};

}  // namespace Ostra
