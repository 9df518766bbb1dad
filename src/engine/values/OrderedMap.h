#pragma once

#include <cstddef>
#include <functional>
#include <initializer_list>
#include <memory>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "values/Error.h"

namespace Ostra {

// A map that keeps the order in which its keys came. Small ones are searched in a row, larger ones through an index.
template <class Key, class T>
class OrderedMap {
public:
  using Entry = std::pair<Key, T>;
  using iterator = typename std::vector<Entry>::iterator;
  using const_iterator = typename std::vector<Entry>::const_iterator;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<Entry> entries) {
    for (const Entry& entry : entries) (*this)[entry.first] = entry.second;
  }

  iterator begin() { return entries_.begin(); }
  iterator end() { return entries_.end(); }
  const_iterator begin() const { return entries_.begin(); }
  const_iterator end() const { return entries_.end(); }
  size_t size() const { return entries_.size(); }
  bool empty() const { return entries_.empty(); }
  void reserve(size_t count) { entries_.reserve(count); }

  template <class K>
  T* find(const K& key) {
    return const_cast<T*>(std::as_const(*this).find(key));
  }
  template <class K>
  const T* find(const K& key) const {
    const size_t at = place(key);
    return at < entries_.size() ? &entries_[at].second : nullptr;
  }
  template <class K>
  bool contains(const K& key) const {
    return find(key) != nullptr;
  }
  template <class K>
  const T& at(const K& key) const {
    if (const T* found = find(key)) return *found;
    if constexpr (fmt::is_formattable<K>::value) throw Error("No entry with the key '{}'", key);
    throw Error("No entry with this key");
  }

  T& operator[](const Key& key) {
    if (T* found = find(key)) return *found;
    entries_.emplace_back(key, T{});
    if (entries_.size() > kSearchedInARow) index();
    return entries_.back().second;
  }

  // For a key that is known to be new: nothing is searched.
  void append(Key key, T value) {
    entries_.emplace_back(std::move(key), std::move(value));
    if (entries_.size() > kSearchedInARow) index();
  }

  // False, and nothing changed, when the key is there already.
  bool insert(const Key& key, T value) {
    if (contains(key)) return false;
    (*this)[key] = std::move(value);
    return true;
  }

  template <class K>
  bool erase(const K& key) {
    const size_t at = place(key);
    if (at >= entries_.size()) return false;
    entries_.erase(entries_.begin() + static_cast<std::ptrdiff_t>(at));
    index_.places.reset();
    return true;
  }

  void clear() {
    entries_.clear();
    index_.places.reset();
  }

  friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a.entries_ == b.entries_; }

private:
  static constexpr size_t kSearchedInARow = 12;

  template <class K>
  size_t place(const K& key) const {
    if (entries_.size() <= kSearchedInARow) {
      for (size_t i = 0; i < entries_.size(); ++i)
        if (entries_[i].first == key) return i;
      return entries_.size();
    }
    const auto& places = index();
    const auto found = places.find(Key(key));
    return found == places.end() ? entries_.size() : found->second;
  }

  // Catches up with what was added; after an erase it is made anew.
  const auto& index() const {
    if (!index_.places) index_.places = std::make_unique<Places>();
    Places& places = *index_.places;
    for (size_t i = places.size(); i < entries_.size(); ++i) places.emplace(entries_[i].first, i);
    return places;
  }

  // Only large maps have one. Maps lie in every Value, and most are small.
  using Places = std::unordered_map<Key, size_t>;
  struct Index {
    Index() = default;
    Index(const Index& other) : places(other.places ? std::make_unique<Places>(*other.places) : nullptr) {}
    Index(Index&&) = default;
    Index& operator=(Index other) {
      places = std::move(other.places);
      return *this;
    }
    std::unique_ptr<Places> places;
  };

  std::vector<Entry> entries_;
  mutable Index index_;
};

}  // namespace Ostra
