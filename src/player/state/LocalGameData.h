#pragma once

#include "core/EventHelper.h"
#include "core/Singletons.h"
#include "state/LocalRecords.h"
#include "world/Event.h"

namespace Ostra {

namespace GameData {

// A record that this device stores for the current user. Save() must be called after each change; most functions of the
// derived classes do that.
template <class T, LocalData::LocalDataType kType>
class LocalGameData {
public:
  bool IsInit() const { return data_ != nullptr; }
  const T& data() const { return *loadedData(); }

  // Called at each login and return home. If the file is damaged, reports that and starts with an empty record.
  void Load(int64_t userID) {
    const LocalData::LocalDataParam key{userID, kType, {}};
    data_ = nullptr;
    EventHelper::Do([&] { data_ = LocalData::LocalDataManager::Instance().GetLocalData<T>(key); });
    if (data_) return;
    data_ = std::make_shared<T>();
    data_->Param = key;
  }
  void Save() {
    if (data_) LocalData::LocalDataManager::Instance().SetLocalData(data_);
  }

protected:
  const std::shared_ptr<T>& loadedData() const {
    if (!data_) throw Error("本地数据还未初始化");
    return data_;
  }

private:
  std::shared_ptr<T> data_;
};

// Kinds of things that can have a "new" badge. All ids of a kind have the same type.
struct NewStatusType {
  static constexpr const char* BagItem = "BagItem";
  static constexpr const char* SpoilItem = "SpoilItem";
  static constexpr const char* ExploreItem = "ExploreItem";
  static constexpr const char* NoticeAlreadyReadItem = "NoticeAlreadyReadItem";
  static constexpr const char* HeroItem = "HeroItem";
  static constexpr const char* SoldierItem = "SoldierItem";
  static constexpr const char* EquipmentItem = "EquipmentItem";
  static constexpr const char* HeroFragmentItem = "HeroFragmentItem";
  static constexpr const char* SoldierFragmentItem = "SoldierFragmentItem";
  static constexpr const char* EquipmentFragmentItem = "EquipmentFragmentItem";
  static constexpr const char* ArmorFragmentItem = "ArmorFragmentItem";
  static constexpr const char* BuildUnlockType = "BuildUnlockType";
  static constexpr const char* FeatLevelUpTalentNewStatus = "FeatLevelUpTalentNewStatus";
  static constexpr const char* SuperGift = "SuperGift";
  static constexpr const char* CheckedSuperGift = "CheckedSuperGift";
};

class NewStatusData
    : public LocalGameData<LocalData::SubLocalData::NewStatusItem, LocalData::LocalDataType::GetNewStatus>,
      public Singleton<NewStatusData> {
public:
  Event<std::string> onNewStatusChange;  // receives the NewStatusType of the "new" badges that have changed

  // An id is a text, an int64_t or an int32_t.
  template <class Id>
  void AddNewStatus(const std::string& kind, const Id& id);
  template <class Id>
  void DeleteNewStatus(const std::string& kind, const Id& id);
  template <class Id>
  bool GetNewStatus(const std::string& kind, const Id& id) const;
  // Adds or removes the "new" badge of a thing. Before the login, this does nothing.
  template <class Id>
  void SetNewStatus(const std::string& kind, const Id& id, bool isNew) {
    if (IsInit()) {
      if (isNew)
        AddNewStatus(kind, id);
      else
        DeleteNewStatus(kind, id);
    }
  }
  template <class Id>
  bool IsNew(const std::string& kind, const Id& id) const {
    return IsInit() && GetNewStatus(kind, id);
  }

  int32_t GetNewStatusNumByType(const std::string& kind) const;
  void DeleteAllNewStatusByType(const std::string& kind);
};

// The heroes that cast their skills automatically in battles.
class AutoSkillData
    : public LocalGameData<LocalData::SubLocalData::HeroAutoSkillItem, LocalData::LocalDataType::HeroAutoSkill2>,
      public Singleton<AutoSkillData> {
public:
  bool GetBattleAutoSkill(int64_t heroGuid) const;
  void SetBattleAutoSkill(int64_t heroGuid, bool isAuto);
  BattleHeroSkillTypeAutoType GetBattleAllAutoSkill() const { return data().AutoSkillType; }
  void SetBattleAllAutoSkill(BattleHeroSkillTypeAutoType type);
};

// The city layouts that are being edited, and the positions of the heroes in the saved layouts. It has the functions of
// EditModelItem. Change... and Remove... also save the record. After changes through a returned reference or pointer,
// call Save().
class EditModelData
    : public LocalGameData<LocalData::SubLocalData::EditModelItem, LocalData::LocalDataType::EditModelState>,
      public Singleton<EditModelData> {
public:
  LocalEditData& GetEditDataByKey(int32_t key) { return loadedData()->GetEditDataByKey(key); }
  std::vector<EditHeroData>& GetEditHeroGroupListByKey(int32_t key) {
    return loadedData()->GetEditHeroGroupListByKey(key);
  }

  EditBuildData* GetBuildData(int32_t key, int64_t guid) { return loadedData()->GetBuildData(key, guid); }
  void ChangeBuildData(int32_t key, int64_t guid, int32_t x, int32_t y);
  void RemoveBuildData(int32_t key, int64_t guid);
  EditHeroData* GetHeroData(int32_t key, int64_t guid) { return loadedData()->GetHeroData(key, guid); }
  void ChangeHeroData(int32_t key, int64_t guid, int32_t x, int32_t y);
  void RemoveHeroData(int32_t key, int64_t guid);
};

// The notices that the current user has read.
class ReadNoticeItemData
    : public LocalGameData<LocalData::SubLocalData::ReadNoticeItem, LocalData::LocalDataType::ReadNotice>,
      public Singleton<ReadNoticeItemData> {
public:
  void AddId(int32_t id);
  void DeleteId(int32_t id);
  void DeleteAllId();
  bool IsRead(int32_t id) const;
};

class CurOpenBanqueData
    : public LocalGameData<LocalData::SubLocalData::CurOpenBanqueItem, LocalData::LocalDataType::CurOpenBanque>,
      public Singleton<CurOpenBanqueData> {
public:
  bool IsCurOpenBanque() const { return data().IsCurOpenBanque; }
  void IsCurOpenBanque(bool isOpen);
};

}  // namespace GameData
}  // namespace Ostra
