#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/LocalDataManager.h"
#include "values/OrderedMap.h"

namespace Ostra {

// Which heroes cast their skills automatically. ALL: all heroes, NO: none, SET: as the player has chosen for each hero.
enum class BattleHeroSkillTypeAutoType : int32_t {
  BATTLE_HERO_SKILL_TYPE_AUTO_ALL,
  BATTLE_HERO_SKILL_TYPE_AUTO_NO,
  BATTLE_HERO_SKILL_TYPE_AUTO_SET
};

namespace GameData {

// The position of a building or hero in a saved layout.
struct EditBuildData {
  int64_t instanceId = 0;
  std::string codename;
  int32_t x = 0, y = 0;
};
struct EditHeroData {
  int64_t instanceId = 0;
  int32_t x = 0, y = 0;
};
struct LocalEditData {
  bool IsEdit = false;
  std::vector<EditBuildData> EditBuildList;
  std::vector<EditHeroData> EditHeroList;
};

}  // namespace GameData

// Records of LocalData::LocalDataManager that are stored on the device for each user.
namespace LocalData::SubLocalData {

struct HeroAutoSkillItem : LocalDataItem {
  std::vector<int64_t> NoAutoInfo;  // heroes that don't cast automatically
  BattleHeroSkillTypeAutoType AutoSkillType = BattleHeroSkillTypeAutoType::BATTLE_HERO_SKILL_TYPE_AUTO_NO;
};

struct NewStatusItem : LocalDataItem {  // ids with a "new" badge, by kind
  OrderedMap<std::string, std::vector<std::string>> NewStatusInfo_StringValue;
  OrderedMap<std::string, std::vector<int64_t>> NewStatusInfo_LongValue;
  OrderedMap<std::string, std::vector<int32_t>> NewStatusInfo_IntValue;
};

struct ReadNoticeItem : LocalDataItem {
  std::vector<int32_t> IdList;
};

struct CurOpenBanqueItem : LocalDataItem {
  bool IsCurOpenBanque = false;
};

// Which activities the user has seen. See PlayerActivityRedHitData.
struct PlayerActivityRedHitItem : LocalDataItem {
  OrderedMap<std::string, int32_t> IdDic;
  OrderedMap<std::string, bool> IsChangeDic;
};

// The city layouts that are stored on this device.
struct EditModelItem : LocalDataItem {
  OrderedMap<std::string, GameData::LocalEditData> EditDataList;
  OrderedMap<std::string, std::vector<GameData::EditHeroData>> EditHeroGroupList;

  EditModelItem();  // for the current user

  // These functions create an entry if it is missing. The returned reference is valid until the next call for another
  // layout.
  GameData::LocalEditData& GetEditDataByKey(int32_t key);
  std::vector<GameData::EditHeroData>& GetEditHeroGroupListByKey(int32_t key);

  // Get...: returns null if the layout doesn't contain the building or hero. Change...: adds the building or hero if it
  // is missing.
  GameData::EditBuildData* GetBuildData(int32_t key, int64_t guid);
  void ChangeBuildData(int32_t key, int64_t guid, int32_t x, int32_t y);
  void RemoveBuildData(int32_t key, int64_t guid);
  GameData::EditHeroData* GetHeroData(int32_t key, int64_t guid);
  void ChangeHeroData(int32_t key, int64_t guid, int32_t x, int32_t y);
  void RemoveHeroData(int32_t key, int64_t guid);
};

}  // namespace LocalData::SubLocalData
}  // namespace Ostra
