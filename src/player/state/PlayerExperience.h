#pragma once

#include <cstdint>

#include "core/Session.h"
#include "world/Event.h"

namespace Ostra::GameData {

// The player's progress, such as level, experience, privileges and honour. For official ranks see PlayerFeats.
class PlayerExperience {
public:
  int32_t level() const { return session().level(); }
  int32_t exp() const { return exp_; }               // total experience
  int32_t GetExp() const;                            // experience since the start of the current level
  int32_t GetMaxExp() const;                         // experience from the start to the end of the current level
  static int32_t GetTotalMaxExpByLv(int32_t level);  // sum of GetMaxExp for all levels up to `level`
  // The levels before and after the last level-up. The city sets EndLevel when it shows the level-up.
  int32_t BeginLevel = 0, EndLevel = 0;
  bool IsLevelUp() const { return LevelUpNum > 0; }  // whether the last gain raised the level
  int32_t LevelUpNum = 0;
  void SetLevel(int32_t level) { session().setLevel(level); }
  void SetExp(int32_t exp) { exp_ = exp; }
  void AddExp(int32_t num);

  int32_t privilege() const { return privilege_; }
  void SetPrivilege(int32_t privilege);
  int32_t Vip_Level() const;
  void Vip_Level(int32_t level);
  int32_t Exp_Vip() const;
  void Exp_Vip(int32_t exp);
  void AddVipExp(int32_t num);

  // Except for HonorSection, the following values are stored as properties of the city.
  int32_t Honor() const;
  void SetHonor(int32_t honor);
  int32_t HonorSection() const { return honorSection_; }  // row of the table Match that the honour reaches, from 1
  void SetHonorSection(int32_t honor);
  int32_t GetHonorRank() const;
  void SetHonorRank(int32_t rank);  // only raises the rank; ignores lower ranks
  int32_t ClanTask() const;
  void SetClanTask(int32_t tasks);
  int32_t onlineTime() const;
  void onlineTime(int32_t time);

  Event<> OnLevelup, OnExpChange, OnPrivilegeChange;

protected:
  void clear();

private:
  void levelUp(int32_t levels);

  int32_t exp_ = 0, privilege_ = 0, honorSection_ = 0;
};

}  // namespace Ostra::GameData
