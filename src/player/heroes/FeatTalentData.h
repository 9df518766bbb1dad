#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "values/Event.h"
#include "values/Json.h"
#include "values/OrderedMap.h"

namespace Ostra {

struct BuffData;
struct Feat_talentTableItem;

// One talent of the feat tree, with a row for each of its levels. A law is learnt like a talent, and works when it is
// used.
class FeatTalentModel {
public:
  static constexpr int32_t FEAT_TALENT_TYPE_TALENT = 1, FEAT_TALENT_TYPE_LAW = 2;

  FeatTalentModel(std::string name, std::vector<const Feat_talentTableItem*> rows);

  int32_t CurLevel = 0;  // 0: not learnt
  std::string TalentName;
  int32_t TalentType = 0;
  std::vector<const Feat_talentTableItem*> data_list;  // never empty

  int32_t GetMaxLevel() const { return static_cast<int32_t>(data_list.size()); }
  bool IsMaxLevel();                                  // cuts a level that is too high
  const Feat_talentTableItem& GetCurTalent() const;   // the first level's when it isn't learnt
  const Feat_talentTableItem* GetNextTalent() const;  // none at the highest
  int32_t GetFeatLevel() const;
  int32_t GetPosLevel() const { return GetFeatLevel(); }
  int32_t GetPosIndex() const;  // its column in the tree
  int32_t GetUsedPoint() const { return GetUsedTalentPoint(); }
  int32_t GetUsedTalentPoint() const;
  bool IsLock() const;         // another talent must be learnt first
  bool IsUnFeatLevel() const;  // the player's feats don't suffice
  std::string GetNeedTalentName(int32_t index) const;
  int32_t GetNeedTalentLevel(int32_t index) const;
  void SetInfo(const Json& data);

  const Feat_talentTableItem* curRow() const { return &GetCurTalent(); }  // for scripts
};

struct FeatTalentLevelModel {
  int32_t CurLevel = 0;                          // a feat level
  std::vector<std::string> FeatLevelTalentList;  // the talents that it opens
};

// The tree of talents, and how far the player has come in it.
class FeatTalentData : public Singleton<FeatTalentData>, public Bindable {
public:
  using Talents = OrderedMap<std::string, std::shared_ptr<FeatTalentModel>>;

  FeatTalentData();

  Event<> OnUpdate;  // after any change of levels
  int32_t MaxTalentColumn = 0;
  std::vector<FeatTalentLevelModel> FeatLevelTalentList;  // ascending
  int32_t UsePalentPoint = 0;
  Talents FeatLawtDic;         // the laws, which are among the talents too
  std::string FeatLawRunName;  // the one in effect, as the player's buffs say; empty: none

  const Talents& All() const { return talents_; }
  std::shared_ptr<FeatTalentModel> Find(const std::string& name) const;  // none for an unknown one

  void SetTalentLevelInfo(const std::string& name, const std::string& level);
  void GetUsedTalentPoint();       // counts UsePalentPoint anew
  int32_t GetTalentPoint() const;  // still to be spent
  void ResetTalent();
  bool CheckHasCanAddTalent() const;

  // What a locked function says; empty when it is open.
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
