#include "net/messages/BattleLog.h"

#include "reflection/Type.h"

namespace Ostra::XqProtocol {

const MemberTable<Battle_Log_Cmd> kBattle_Log_Cmd = Members<&Battle_Log_Cmd::testData>{};
const MemberTable<Battle_Log_HP> kBattle_Log_HP = Members<&Battle_Log_HP::uid, &Battle_Log_HP::hp, &Battle_Log_HP::rate,
    &Battle_Log_HP::killType, &Battle_Log_HP::killCodeName>{};
const MemberTable<Battle_Log_DieHero> kBattle_Log_DieHero =
    Members<&Battle_Log_DieHero::uid, &Battle_Log_DieHero::killType, &Battle_Log_DieHero::killCodeName>{};
const MemberTable<Battle_Log_BattleHero> kBattle_Log_BattleHero = Members<&Battle_Log_BattleHero::codename,
    &Battle_Log_BattleHero::level, &Battle_Log_BattleHero::num, &Battle_Log_BattleHero::uid>{};
const MemberTable<Battle_Log_Spell> kBattle_Log_Spell = Members<&Battle_Log_Spell::id>{};
const MemberTable<C2S_Battle_Log> kC2S_Battle_Log = Members<&C2S_Battle_Log::endTick, &C2S_Battle_Log::cmds,
    &C2S_Battle_Log::gateCmds, &C2S_Battle_Log::hps, &C2S_Battle_Log::selfHeros, &C2S_Battle_Log::oppHeros,
    &C2S_Battle_Log::cmdHeros, &C2S_Battle_Log::selfMorale, &C2S_Battle_Log::oppMorale, &C2S_Battle_Log::selfGateHeros,
    &C2S_Battle_Log::oppGateHeros, &C2S_Battle_Log::cmdGateHeros, &C2S_Battle_Log::dead, &C2S_Battle_Log::flag,
    &C2S_Battle_Log::Spells, &C2S_Battle_Log::killUnitCount>{};

}  // namespace Ostra::XqProtocol
