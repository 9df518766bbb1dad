#include "raids/Dialog_MatchTipUIScript.h"

#include "account/CommonMessageHandle.h"
#include "account/PlayerInfo.h"
#include "match/GameBattleHelper.h"
#include "raids/Raids.h"
#include "state/PlayerData.h"

namespace Ostra {

void Dialog_MatchTipUIScript::Open() {
  constexpr int32_t kLowest = 1, kHighest = 15;
  const int32_t section = player().HonorSection();
  Button_MatchDown->setActive(section > kLowest);
  Button_MatchUp->setActive(section < kHighest);
}

void Dialog_MatchTipUIScript::search(int32_t direction) {
  if (GameBattleHelper::IsReSearchEnemy()) Raids::SearchBeside(direction);
}

void Dialog_MatchTipUIScript::OnClickButton_Close() {
  const bool isInMyCity = args.at(0).as<bool>();
  CloseThis();
  if (!isInMyCity) CommonMessageHandle::Instance().SendOnC2S_Return_Home();
}

const MemberTable<Dialog_MatchTipUIScript, KvLib::BaseWidget> kDialog_MatchTipUIScript =
    Members<&Dialog_MatchTipUIScript::Button_MatchUp, &Dialog_MatchTipUIScript::Button_MatchDown,
        &Dialog_MatchTipUIScript::OnClickButton_Close, &Dialog_MatchTipUIScript::OnClickUpFloat,
        &Dialog_MatchTipUIScript::OnClickDownFloat>{};

}  // namespace Ostra
