#pragma once

#include <algorithm>
#include <memory>
#include <vector>

#include "core/StableSort.h"
#include "reflection/Type.h"
#include "values/OrderedMap.h"

namespace Ostra {

// A copy of a list that doesn't change when the original changes, so it can be iterated safely. Copies of this object
// share the data.
template <class T>
class ListSnapshot {
public:
  using value_type = T;
  using const_iterator = typename std::vector<T>::const_iterator;

  ListSnapshot() : items_(std::make_shared<std::vector<T>>()) {}
  explicit ListSnapshot(const std::vector<T>& items) : items_(std::make_shared<std::vector<T>>(items)) {}

  const_iterator begin() const { return items_->begin(); }
  const_iterator end() const { return items_->end(); }
  size_t size() const { return items_->size(); }
  bool empty() const { return items_->empty(); }
  const T& operator[](size_t index) const { return items_->at(index); }
  bool isSame(const ListSnapshot& other) const { return items_ == other.items_; }

private:
  std::shared_ptr<const std::vector<T>> items_;
};

template <class T>
struct TypeConverter<ListSnapshot<T>> : ConverterWithoutHandles {
  static Value toValue(const ListSnapshot<T>& from) {
    return TypeConverter<std::vector<T>>::toValue(std::vector<T>(from.begin(), from.end()));
  }
};

// A dictionary with an additional list of its values. The list can be sorted; until then, it is in insertion order.
template <class TKey, class TValue>
class DicList {
public:
  // Has no effect if the key exists.
  void Add(const TKey& key, TValue value) {
    if (!dic_.insert(key, value)) return;
    list_.push_back(std::move(value));
    markChanged();
  }
  const TValue& Item(const TKey& key) const { return dic_.at(key); }  // throws if the key is missing
  // Replaces the value of an existing key. The new value goes to the end of the list. Throws if the key is missing.
  void SetItem(const TKey& key, TValue value) {
    dic_.at(key);
    TValue& held = dic_[key];
    removeFromList(held);
    held = value;
    list_.push_back(std::move(value));
    markChanged();
  }
  void Remove(const TKey& key) {
    const TValue* held = dic_.find(key);
    if (!held) return;
    removeFromList(*held);
    dic_.erase(key);
    markChanged();
  }
  void Clear() {
    dic_.clear();
    list_.clear();
    markChanged();
  }

  const TValue& getIndex(size_t index) const { return list_.at(index); }
  // Replaces the value at this index of the list. All keys that had the old value get the new value, too.
  void SetIndex(size_t index, const TValue& value) {
    const TValue old = std::exchange(list_.at(index), value);
    for (auto& [key, held] : dic_)
      if (held == old) held = value;
    markChanged();
  }
  // `comparison` returns a number below 0 if the first argument comes before the second.
  template <class Comparison>
  void Sort(const Comparison& comparison) {
    stableSort(list_, [&](const TValue& a, const TValue& b) { return comparison(a, b) < 0; });
    markChanged();
  }

  // Returns the values in the order of the list. Until the list changes, all calls return the same array.
  ListSnapshot<TValue> ToArray() const {
    if (isChanged_) array_ = ListSnapshot<TValue>(list_);
    isChanged_ = false;
    return array_;
  }
  ListSnapshot<TValue> GetValues() const { return ToArray(); }

  size_t Count() const { return dic_.size(); }
  bool ContainsKey(const TKey& key) const { return dic_.contains(key); }
  bool ContainsValue(const TValue& value) const {
    return std::any_of(begin(), end(), [&](const auto& entry) { return entry.second == value; });
  }
  const TValue* TryGetValue(const TKey& key) const { return dic_.find(key); }  // null if the key is missing
  // Iterates over keys and values in insertion order of the keys.
  auto begin() const { return dic_.begin(); }
  auto end() const { return dic_.end(); }

private:
  void removeFromList(const TValue& value) {
    // After SetIndex(), two keys can share one entry of the list, so the entry may already be gone.
    if (const auto found = std::ranges::find(list_, value); found != list_.end()) list_.erase(found);
  }
  void markChanged() { isChanged_ = true; }

  OrderedMap<TKey, TValue> dic_;
  std::vector<TValue> list_;
  mutable bool isChanged_ = true;
  mutable ListSnapshot<TValue> array_;
};

}  // namespace Ostra
