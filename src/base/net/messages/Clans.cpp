#include "net/messages/Clans.h"

#include "reflection/Type.h"

namespace Ostra {

const MemberTable<C2S_Clan_Found> kC2S_Clan_Found = Members<&C2S_Clan_Found::name>{};

}  // namespace Ostra
