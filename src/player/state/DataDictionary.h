#pragma once

#include <vector>

#include "core/DicList.h"
#include "core/EventHelper.h"
#include "reflection/NotNull.h"

namespace Ostra::GameData {

enum class DataOperateResult : int32_t { Error, Success, HasItem, NoFind };

// A collection of the player's possessions by key, such as heroes, equipment, soldiers, items or lineups. Until Load()
// is called, most functions throw an error. So call it even if there is nothing to load.
template <class TKey, class TValue>
class DataDictionary {
public:
  using Values = ListSnapshot<TValue>;

  virtual ~DataDictionary() = default;

  Event<const std::vector<TValue>&> OnLoad;
  Event<TValue> OnAdd;
  Event<TValue> OnUpdate;  // raised after OnUpdateByKey
  Event<TKey, TValue> OnUpdateByKey;
  Event<TValue> OnRemove;
  Event<> OnClear;
  Event<int32_t> OnNumberChange;

  int32_t Length() const { return static_cast<int32_t>(entries_.Count()); }
  bool IsInit() const { return isInit_; }

  // If a key occurs twice, the first entry is kept.
  virtual DataOperateResult Load(const std::vector<TKey>& keys, const std::vector<TValue>& items) {
    if (keys.size() != items.size()) return DataOperateResult::Error;
    entries_.Clear();
    for (size_t i = 0; i < keys.size(); ++i) entries_.Add(keys[i], items[i]);
    isInit_ = true;
    EventHelper::Do(OnLoad, items);
    return reportNumberChange();
  }
  DataOperateResult Load(const OrderedMap<TKey, TValue>& dictionary) {
    std::vector<TKey> keys;
    std::vector<TValue> items;
    for (const auto& [key, value] : dictionary) {
      keys.push_back(key);
      items.push_back(value);
    }
    return Load(keys, items);
  }

  virtual DataOperateResult Add(const TKey& key, TValue value) {
    rejectNull(value);
    if (ContainsKey(key)) return DataOperateResult::HasItem;
    entries_.Add(key, value);
    EventHelper::Do(OnAdd, value);
    return reportNumberChange();
  }
  virtual DataOperateResult Remove(const TKey& key) {
    if (!ContainsKey(key)) return DataOperateResult::NoFind;
    const TValue removed = entries_.Item(key);
    entries_.Remove(key);
    EventHelper::Do(OnRemove, removed);
    return reportNumberChange();
  }
  virtual DataOperateResult Clear() {
    entries_.Clear();
    isInit_ = false;
    EventHelper::Do(OnClear);
    return reportNumberChange();
  }
  // Replaces the value and moves it to the end of GetAllValues().
  virtual DataOperateResult UpdateData(const TKey& key, TValue value) {
    rejectNull(value);
    if (!ContainsKey(key)) return DataOperateResult::NoFind;
    entries_.SetItem(key, value);
    EventHelper::Do(OnUpdateByKey, key, value);
    EventHelper::Do(OnUpdate, value);
    return DataOperateResult::Success;
  }

  bool ContainsKey(const TKey& key) const { return loadedEntries().ContainsKey(key); }
  TValue GetDataByKey(const TKey& key) const {  // returns the default value, such as null, if the key is missing
    const TValue* const found = loadedEntries().TryGetValue(key);
    return found ? *found : TValue{};
  }
  const TValue& GetDataByIndex(int32_t index) const { return entries_.getIndex(static_cast<size_t>(index)); }
  std::vector<TKey> GetAllKeys() const {
    std::vector<TKey> keys;
    for (const auto& [key, value] : loadedEntries()) keys.push_back(key);
    return keys;
  }
  Values GetAllValues() const { return loadedEntries().GetValues(); }  // in the order of their last update

  // Iterates over keys and values.
  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }

private:
  // Rejects null, so that code that iterates needn't check for it.
  static void rejectNull(const TValue& value) {
    if constexpr (requires { NotNull(value); }) static_cast<void>(NotNull(value));
  }
  const DicList<TKey, TValue>& loadedEntries() const {
    if (!isInit_) throw Error("this dictionary has not init.");
    return entries_;
  }
  DataOperateResult reportNumberChange() {
    EventHelper::Do(OnNumberChange, Length());
    return DataOperateResult::Success;
  }

  DicList<TKey, TValue> entries_;
  bool isInit_ = false;
};

// The members of DataDictionary that scripts can use. Derived classes add them to their MemberTable.
template <class T>
using DictionaryMembers = Members<&T::OnLoad, &T::OnAdd, &T::OnUpdate, &T::OnUpdateByKey, &T::OnRemove, &T::OnClear,
    &T::OnNumberChange, &T::Length, &T::IsInit, &T::Add, &T::Remove, &T::Clear, &T::UpdateData, &T::ContainsKey,
    &T::GetDataByKey, &T::GetDataByIndex, &T::GetAllKeys, &T::GetAllValues>;

}  // namespace Ostra::GameData
