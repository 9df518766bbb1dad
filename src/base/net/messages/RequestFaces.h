#pragma once

#include <fmt/ranges.h>

#include "net/XqProtocol.h"
#include "net/messages/Battles.h"
#include "net/messages/City.h"
#include "net/messages/Heroes.h"
#include "net/messages/MessageTable.h"

// The same requests for those who join their parameters themselves: see ServerMessage::sendMessage.

namespace Ostra::GameModel::Message {

template <class Record>
struct RequestFace : Record {
  static const std::string& TargetMessageType() { return messageOf(typeOf<Record>()).type; }
  static int32_t SendCount() { return static_cast<int32_t>(typeOf<Record>().fields().size()); }
  std::string ToMessageData() const {
    std::vector<std::string> texts = writeParameters(typeOf<Record>(), static_cast<const Record*>(this));
    for (std::string& text : texts) text = XqProtocol::withoutSeparator(text);
    return fmt::format("{}", fmt::join(texts, XqProtocol::FenGeFu));
  }
};

using C2S_Building_Add_BuffRequest = RequestFace<C2S_Building_Add_Buff>;
using C2S_Building_DecosRequest = RequestFace<C2S_Building_Decos>;
using C2S_Building_Decos_MoveRequest = RequestFace<C2S_Building_Decos_Move>;
using C2S_Building_Decos_SellRequest = RequestFace<C2S_Building_Decos_Sell>;
using C2S_Recover_GateRequest = RequestFace<C2S_Recover_Gate>;
using C2S_Unit_Speciality_RefreshRequest = RequestFace<C2S_Unit_Speciality_Refresh>;
using C2S_RevengeRequest = RequestFace<C2S_Revenge>;
using C2S_Explore_Event_EndRequest = RequestFace<C2S_Explore_Event_End>;
using C2S_Feat_Event = RequestFace<C2S_USEREXINFO_REWARD_GET>;
using C2S_Feat_Select_HeroRequest = RequestFace<C2S_USEREXINFO_REWARD>;
using C2S_Feat_Talent_LevelUpRequest = RequestFace<C2S_USEREXINFO_TALENT_LIGNTEN>;
using C2S_Feat_Law_UseRequest = RequestFace<C2S_USEREXINFO_LAW_USE>;

}  // namespace Ostra::GameModel::Message
