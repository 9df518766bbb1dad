#include "net/messages/BattleLog.h"

#include "values/Type.h"

namespace Ostra::XqProtocol {

const Described<Battle_Log_Cmd> kBattle_Log_Cmd = {{"testData", &Battle_Log_Cmd::testData}};
const Described<Battle_Log_HP> kBattle_Log_HP = {
    {"uid", &Battle_Log_HP::uid},
    {"hp", &Battle_Log_HP::hp},
    {"rate", &Battle_Log_HP::rate},
    {"killType", &Battle_Log_HP::killType},
    {"killCodeName", &Battle_Log_HP::killCodeName},
};
const Described<Battle_Log_DieHero> kBattle_Log_DieHero = {
    {"uid", &Battle_Log_DieHero::uid},
    {"killType", &Battle_Log_DieHero::killType},
    {"killCodeName", &Battle_Log_DieHero::killCodeName},
};
const Described<Battle_Log_BattleHero> kBattle_Log_BattleHero = {
    {"codename", &Battle_Log_BattleHero::codename},
    {"level", &Battle_Log_BattleHero::level},
    {"num", &Battle_Log_BattleHero::num},
    {"uid", &Battle_Log_BattleHero::uid},
};
const Described<Battle_Log_Spell> kBattle_Log_Spell = {{"id", &Battle_Log_Spell::id}};
const Described<C2S_Battle_Log> kC2S_Battle_Log = {
    {"endTick", &C2S_Battle_Log::endTick},
    {"cmds", &C2S_Battle_Log::cmds},
    {"gateCmds", &C2S_Battle_Log::gateCmds},
    {"hps", &C2S_Battle_Log::hps},
    {"selfHeros", &C2S_Battle_Log::selfHeros},
    {"oppHeros", &C2S_Battle_Log::oppHeros},
    {"cmdHeros", &C2S_Battle_Log::cmdHeros},
    {"selfMorale", &C2S_Battle_Log::selfMorale},
    {"oppMorale", &C2S_Battle_Log::oppMorale},
    {"selfGateHeros", &C2S_Battle_Log::selfGateHeros},
    {"oppGateHeros", &C2S_Battle_Log::oppGateHeros},
    {"cmdGateHeros", &C2S_Battle_Log::cmdGateHeros},
    {"dead", &C2S_Battle_Log::dead},
    {"flag", &C2S_Battle_Log::flag},
    {"Spells", &C2S_Battle_Log::Spells},
    {"killUnitCount", &C2S_Battle_Log::killUnitCount},
};

}  // namespace Ostra::XqProtocol
