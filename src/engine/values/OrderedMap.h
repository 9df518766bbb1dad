#pragma once

#include <cstddef>
#include <functional>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "values/Error.h"

namespace Ostra {

// A map that keeps its insertion order. References to entries are valid until the next insertion or removal.
template <class Key, class T>
class OrderedMap {
public:
  using Entry = std::pair<Key, T>;

  template <class E>
  class Iterator {
  public:
    using iterator_category = std::bidirectional_iterator_tag;
    using value_type = Entry;
    using difference_type = std::ptrdiff_t;
    using pointer = E*;
    using reference = E&;

    Iterator() = default;
    Iterator(E* at, const char* gap) : at_(at), gap_(gap) {}
    operator Iterator<const Entry>() const { return {at_, gap_}; }

    E& operator*() const { return *at_; }
    E* operator->() const { return at_; }
    Iterator& operator++() {
      ++at_;
      if (gap_) [[unlikely]]
        for (++gap_; *gap_; ++gap_) ++at_;
      return *this;
    }
    Iterator& operator--() {
      --at_;
      if (gap_)
        for (--gap_; *gap_; --gap_) --at_;
      return *this;
    }
    Iterator operator++(int) { return std::exchange(*this, std::next(*this)); }
    Iterator operator--(int) { return std::exchange(*this, std::prev(*this)); }
    friend bool operator==(const Iterator& a, const Iterator& b) { return a.at_ == b.at_; }

  private:
    E* at_ = nullptr;
    const char* gap_ = nullptr;  // used to skip removed entries; null if there are none
  };
  using iterator = Iterator<Entry>;
  using const_iterator = Iterator<const Entry>;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<Entry> entries) {
    for (const Entry& entry : entries) (*this)[entry.first] = entry.second;
  }

  iterator begin() { return first<iterator>(entries_.data()); }
  iterator end() { return last<iterator>(entries_.data()); }
  const_iterator begin() const { return first<const_iterator>(entries_.data()); }
  const_iterator end() const { return last<const_iterator>(entries_.data()); }
  size_t size() const { return entries_.size() - (index_ ? index_->gapCount : 0); }
  bool empty() const { return size() == 0; }
  void reserve(size_t count) { entries_.reserve(count); }

  template <class K>
  T* find(const K& key) {
    return const_cast<T*>(std::as_const(*this).find(key));
  }
  template <class K>
  const T* find(const K& key) const {
    const size_t at = indexOf(key);
    return at < entries_.size() ? &entries_[at].second : nullptr;
  }
  template <class K>
  bool contains(const K& key) const {
    return find(key) != nullptr;
  }
  template <class K>
  const T& at(const K& key) const {
    if (const T* found = find(key)) return *found;
    if constexpr (fmt::is_formattable<K>::value) throw Error("The map has no entry with the key '{}'", key);
    throw Error("The map has no entry with the requested key");
  }

  T& operator[](const Key& key) {
    if (T* found = find(key)) return *found;
    entries_.emplace_back(key, T{});
    indexNewest();
    return entries_.back().second;
  }

  // Adds an entry without searching for its key. The key must be new.
  void append(Key key, T value) {
    entries_.emplace_back(std::move(key), std::move(value));
    indexNewest();
  }

  // Returns false and changes nothing if the key exists.
  bool insert(const Key& key, T value) {
    if (contains(key)) return false;
    (*this)[key] = std::move(value);
    return true;
  }

  template <class K>
  bool erase(const K& key) {
    const size_t at = indexOf(key);
    if (at >= entries_.size()) return false;
    if (index_) index_->places.erase(index_->places.find(entries_[at].first));
    // The entry is destroyed last, because its destructor may use the map.
    [[maybe_unused]] const Entry removed = std::exchange(entries_[at], Entry());
    if (index_)
      leaveGap(at);
    else
      entries_.erase(entries_.begin() + static_cast<std::ptrdiff_t>(at));
    return true;
  }

  void clear() {
    index_ = {};
    [[maybe_unused]] const std::vector<Entry> removed = std::exchange(entries_, {});
  }

  friend bool operator==(const OrderedMap& a, const OrderedMap& b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end());
  }

private:
  static constexpr size_t kMaxWithoutIndex = 12;

  // The search index of a large map, created when it gets more than kMaxWithoutIndex entries. It is allocated
  // separately, because each Value has room for an OrderedMap, and most maps are small or unused.
  struct Index {
    std::unordered_map<Key, size_t> places;
    // Tells which positions of `entries_` are gaps: 1 is a gap, 0 an entry. It ends with an additional 0. Only valid
    // while gapCount is above 0.
    std::vector<char> gaps;
    size_t gapCount = 0;
  };
  struct DeepCopyPointer : std::unique_ptr<Index> {
    DeepCopyPointer() = default;
    DeepCopyPointer(DeepCopyPointer&&) = default;
    DeepCopyPointer(const DeepCopyPointer& other)
        : std::unique_ptr<Index>(other ? std::make_unique<Index>(*other) : nullptr) {}
    DeepCopyPointer& operator=(DeepCopyPointer other) {
      this->swap(other);
      return *this;
    }
  };

  const char* gaps() const { return index_ && index_->gapCount ? index_->gaps.data() : nullptr; }
  template <class I, class E>
  I first(E* at) const {
    const char* gap = gaps();
    if (gap)
      for (; *gap; ++gap) ++at;
    return {at, gap};
  }
  template <class I, class E>
  I last(E* at) const {
    const char* const gap = gaps();
    return {at + entries_.size(), gap ? gap + entries_.size() : nullptr};
  }

  template <class K>
  size_t indexOf(const K& key) const {
    if (!index_) {
      for (size_t i = 0; i < entries_.size(); ++i)
        if (entries_[i].first == key) return i;
      return entries_.size();
    }
    const auto found = index_->places.find(Key(key));
    return found == index_->places.end() ? entries_.size() : found->second;
  }

  // Adds the newest entry to the index. Creates the index if the map has become too large to be searched linearly.
  void indexNewest() {
    if (index_) {
      index_->places.emplace(entries_.back().first, entries_.size() - 1);
      if (index_->gapCount) index_->gaps.push_back(0);
    } else if (entries_.size() > kMaxWithoutIndex) {
      index_.reset(new Index);
      for (size_t i = 0; i < entries_.size(); ++i) index_->places.emplace(entries_[i].first, i);
    }
  }

  // Moving all later entries would be slow in a large map. So a removed entry only leaves a gap. closeGaps() moves the
  // entries as soon as there are many gaps.
  void leaveGap(size_t at) {
    if (!index_->gapCount) index_->gaps.assign(entries_.size() + 1, 0);
    index_->gaps[at] = 1;
    if (++index_->gapCount > entries_.size() / 2) closeGaps();
  }

  void closeGaps() {
    size_t to = 0;
    for (size_t from = 0; from < entries_.size(); ++from) {
      if (index_->gaps[from]) continue;
      if (from != to) {
        index_->places.find(entries_[from].first)->second = to;
        entries_[to] = std::move(entries_[from]);
      }
      ++to;
    }
    entries_.erase(entries_.begin() + static_cast<std::ptrdiff_t>(to), entries_.end());
    index_->gapCount = 0;
    if (entries_.size() <= kMaxWithoutIndex) index_.reset();
  }

  std::vector<Entry> entries_;
  DeepCopyPointer index_;
};

}  // namespace Ostra
