#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "net/XqProtocol.h"

// The content of C2S_Battle_Log, sent as its second parameter.
namespace Ostra::XqProtocol {

struct Battle_Log_Cmd {
  std::string testData;  // a part of the battle's record, or its result, as text
};
struct Battle_Log_HP {  // the remaining hit points of a building
  int64_t uid = 0;
  float hp = 0, rate = 0;  // `rate`: part of the hit points that is left, from 0 to 1
  int32_t killType = 0;
  std::string killCodeName;
};
struct Battle_Log_DieHero {  // a hero that was defeated
  int64_t uid = 0;
  int32_t killType = 0;
  std::string killCodeName;
};
struct Battle_Log_BattleHero {  // a hero that the player deployed
  std::string codename;
  int32_t level = 0, num = 0;
  int64_t uid = 0;
};
struct Battle_Log_Spell {  // a tactic that the player used
  std::string id;
};

class C2S_Battle_Log : public Message<C2S_Battle_Log> {
public:
  int32_t endTick = 0;  // number of the battle step at which the log was sent
  std::vector<Battle_Log_Cmd> cmds, gateCmds;
  std::vector<Battle_Log_HP> hps;
  std::vector<Battle_Log_DieHero> selfHeros, oppHeros;
  std::vector<Battle_Log_BattleHero> cmdHeros;
  int32_t selfMorale = 0, oppMorale = 0;
  std::vector<Battle_Log_DieHero> selfGateHeros, oppGateHeros;
  std::vector<Battle_Log_BattleHero> cmdGateHeros;
  std::vector<std::string> dead;
  int32_t flag = 0;
  std::vector<Battle_Log_Spell> Spells;
  int32_t killUnitCount = 0;
};

}  // namespace Ostra::XqProtocol
