#pragma once
#include <initializer_list>
#include <stdexcept>

#include "foundation/collections/item_text.hpp"
#include "foundation/collections/keyed_items.hpp"

namespace ladle::zeph::inline util {

/// Values by key, in the order in which they were added:
///
///   for (auto& [key, value] : dictionary) ...
///
/// Values never move, so pointers to them last until they are removed.
template <class Key, class Value, class Comparer = KeyComparer<Key>>
class Dictionary {
 public:
  using Entry = std::pair<const Key, Value>;

  Dictionary() = default;
  explicit Dictionary(const Comparer& comparer) : entries_(comparer) {}
  Dictionary(std::initializer_list<Entry> entries) : Dictionary(entries, Comparer()) {}
  template <Sequence Entries>
  explicit Dictionary(const Entries& entries, const Comparer& comparer = {}) : entries_(comparer) {
    for (auto& [key, value] : entries) Add(key, value);
  }

  std::size_t Count() const { return entries_.Count(); }
  bool Contains(KeyView<Key> key) const { return Find(key); }
  /// Absent when there is no such key.
  const Value* Find(KeyView<Key> key) const {
    auto* entry = entries_.Find(key);
    return entry ? &entry->second : nullptr;
  }
  Value* Find(KeyView<Key> key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }
  /// Throws std::out_of_range when there is no such key.
  const Value& operator[](KeyView<Key> key) const {
    if (auto* value = Find(key)) return *value;
    throw std::out_of_range("The dictionary has no key '" + TextOf(Key(key)) + "'");
  }

  /// Throws std::invalid_argument when the key is there already.
  void Add(Key key, Value value) {
    if (Contains(key)) throw std::invalid_argument("The dictionary already has the key '" + TextOf(key) + "'");
    entries_.Append({std::move(key), std::move(value)});
  }
  /// Adds the key or replaces its value.
  void Set(Key key, Value value) {
    if (auto* present = Find(key))
      *present = std::move(value);
    else
      entries_.Append({std::move(key), std::move(value)});
  }
  /// Whether the key was there.
  bool Remove(KeyView<Key> key) { return entries_.Remove(key); }
  void Clear() { entries_.Clear(); }

  auto begin() { return entries_.begin(); }
  auto end() { return entries_.end(); }
  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }

 private:
  struct KeyOf {
    const Key& operator()(const Entry& entry) const { return entry.first; }
  };
  KeyedItems<Key, Entry, KeyOf, Comparer> entries_;
};

}  // namespace ladle::zeph::inline util
