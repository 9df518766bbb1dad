#pragma once

#include <functional>
#include <memory>

#include "core/DicList.h"
#include "core/EventHelper.h"
#include "core/Singletons.h"
#include "core/Stopwatch.h"
#include "state/FragmentModel.h"
#include "state/PlayerDataReset.h"
#include "values/Json.h"

namespace Ostra::GameData {

// The player's fragments of one kind.
class IPlayerFragmentData {
public:
  using Fragment = std::shared_ptr<FragmentModel>;

  virtual ~IPlayerFragmentData() = default;

  Event<std::string> OnFragmentNumChange;  // receives the ListID of the fragment

  // AddNum creates a missing entry, and the fragments get the "new" badge. If the player has fewer than `num`
  // fragments, RemoveNum removes none and logs an error. Both functions ignore a `num` below 1.
  void AddNum(const std::string& listID, int32_t num);
  void RemoveNum(const std::string& listID, int32_t num);
  int32_t GetNum(const std::string& listID) const;
  Fragment Get(const std::string& listID) const;  // null: there is no entry; an entry may have the number 0
  ListSnapshot<Fragment> GetAll() const { return fragmentDic_.GetValues(); }

  // Reads the server's list [{"codeName", "num"}], over several frames if necessary. Universal fragments come first.
  Routine Load(StopwatchItem& stopwatch, const Json& fragments);
  void Clear() { fragmentDic_.Clear(); }

  virtual Fragment NewItem(const std::string& listID, int32_t num) const = 0;

private:
  DicList<std::string, Fragment> fragmentDic_;
};

// The fragments of one kind. To add a kind, extend FragmentType and LoginAnswerReader::readFragments(), and declare a
// registration for it:
//
//   const PlayerFragmentDataRegistration<PlayerHeroFragmentData> kHeroFragments;
template <class T, FragmentType kType>
class PlayerFragmentData : public IPlayerFragmentData {
public:
  using Model = T;
  static constexpr FragmentType Type = kType;
  Fragment NewItem(const std::string& listID, int32_t num) const override { return std::make_shared<T>(listID, num); }
};

class PlayerHeroFragmentData : public PlayerFragmentData<HeroFragmentModel, FragmentType::Hero>,
                               public Singleton<PlayerHeroFragmentData> {};
class PlayerEquipmentFragmentData : public PlayerFragmentData<EquipmentFragmentModel, FragmentType::Equipment>,
                                    public Singleton<PlayerEquipmentFragmentData> {};
class PlayerItemFragmentData : public PlayerFragmentData<ItemFragmentModel, FragmentType::Item>,
                               public Singleton<PlayerItemFragmentData> {};
class PlayerArmorFragmentData : public PlayerFragmentData<ArmorFragmentModel, FragmentType::Armor>,
                                public Singleton<PlayerArmorFragmentData> {};

// Gives access to the fragments of all kinds by ListID.
class PlayerAllFragmentData : public Singleton<PlayerAllFragmentData> {
public:
  using Getter = IPlayerFragmentData& (*)();
  static void declare(FragmentType type, Getter getter);  // called by PlayerFragmentDataRegistration

  IPlayerFragmentData* FragmentsOf(FragmentType type) const;  // null: the kind isn't registered; logs an error
  IPlayerFragmentData* FragmentsOf(const std::string& listID) const;

  void AddNum(const std::string& listID, int32_t num) const;
  void RemoveNum(const std::string& listID, int32_t num) const;
  int32_t GetNum(const std::string& listID) const;
  ListSnapshot<IPlayerFragmentData::Fragment> GetAll(FragmentType type) const;
};

template <class T>
struct PlayerFragmentDataRegistration {
  PlayerFragmentDataRegistration() {
    PlayerAllFragmentData::declare(
        T::Type, +[]() -> IPlayerFragmentData& { return T::Instance(); });
  }
  const PlayerDataReset record = PlayerDataReset::of<T>();
};

}  // namespace Ostra::GameData
