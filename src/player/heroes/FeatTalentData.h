#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "values/Json.h"
#include "values/OrderedMap.h"
#include "world/Event.h"

namespace Ostra {

struct BuffData;
struct Feat_talentTableItem;

// A bonus that the player learns with points from the official ranks. There are two types. A talent always works. A law
// works for some hours after the player has used it.
class FeatTalentModel {
public:
  static constexpr int32_t FEAT_TALENT_TYPE_TALENT = 1, FEAT_TALENT_TYPE_LAW = 2;

  FeatTalentModel(std::string name, std::vector<const Feat_talentTableItem*> rows);

  int32_t CurLevel = 0;  // 0: not learnt
  std::string TalentName;
  int32_t TalentType = 0;
  std::vector<const Feat_talentTableItem*> data_list;  // never empty

  int32_t GetMaxLevel() const { return static_cast<int32_t>(data_list.size()); }
  bool IsMaxLevel();                                  // also limits CurLevel to the highest level
  const Feat_talentTableItem& GetCurTalent() const;   // the row of the first level if the talent isn't learnt
  const Feat_talentTableItem* GetNextTalent() const;  // null at the highest level
  int32_t GetFeatLevel() const;                       // the official rank that the row of GetCurTalent requires
  int32_t GetPosLevel() const { return GetFeatLevel(); }
  int32_t GetPosIndex() const;  // the talent's column in the tree
  int32_t GetUsedPoint() const { return GetUsedTalentPoint(); }
  int32_t GetUsedTalentPoint() const;
  bool IsLock() const;         // another talent must first reach a certain level
  bool IsUnFeatLevel() const;  // the player's official rank is below GetFeatLevel
  std::string GetNeedTalentName(int32_t index) const;
  int32_t GetNeedTalentLevel(int32_t index) const;
  void SetInfo(const Json& data);

  const Feat_talentTableItem* curRow() const { return &GetCurTalent(); }  // the same as GetCurTalent, for scripts
};

struct FeatTalentLevelModel {
  int32_t CurLevel = 0;                          // the official rank
  std::vector<std::string> FeatLevelTalentList;  // the talents that this rank unlocks
};

// All talents and laws, with the levels that the player has learnt.
class FeatTalentData : public Singleton<FeatTalentData>, public CallbackReceiver {
public:
  using Talents = OrderedMap<std::string, std::shared_ptr<FeatTalentModel>>;

  FeatTalentData();

  Event<> OnUpdate;  // raised after a change of the levels of talents or laws
  int32_t MaxTalentColumn = 0;
  std::vector<FeatTalentLevelModel> FeatLevelTalentList;  // sorted by official rank
  int32_t UsePalentPoint = 0;
  Talents FeatLawtDic;         // laws: buffs that the player can activate for some hours
  std::string FeatLawRunName;  // name of the active law; empty: no law is active

  const Talents& All() const { return talents_; }
  std::shared_ptr<FeatTalentModel> Find(const std::string& name) const;  // null: there is no such talent

  void SetTalentLevelInfo(const std::string& name, const std::string& level);
  void GetUsedTalentPoint();       // computes UsePalentPoint again
  int32_t GetTalentPoint() const;  // points that the player can still spend
  void ResetTalent();
  // Whether the player could pay for the level of GetCurTalent of any talent. FeatViewModel::talents checks the next
  // level.
  bool CheckHasCanAddTalent() const;

  // Each of these returns the id of a text that says why the function is locked; empty: the player's official rank is
  // high enough. UnlockFunctionHelper::IsUnlock checks the other conditions, too.
  std::string CheckFeatTalentLock() const;
  std::string CheckFeatEventLock() const;
  std::string CheckFeatLawLock() const;

private:
  void handleOnFeatLevelUp();
  void handleOnBuff(const std::shared_ptr<BuffData>&) { findRunningLaw(); }
  void findRunningLaw();

  Talents talents_;
};

}  // namespace Ostra
