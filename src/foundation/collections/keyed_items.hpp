#pragma once
#include <cstddef>
#include <iterator>
#include <list>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_set>
#include <utility>

namespace ladle::zeph::inline util {

/// How a key is passed: any kind of text will do for a text.
template <class Key>
using KeyView = std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, const Key&>;

/// The key type's own equality.
template <class Key>
struct KeyComparer {
  bool Equals(KeyView<Key> a, KeyView<Key> b) const { return a == b; }
  std::size_t GetHashCode(KeyView<Key> key) const { return std::hash<std::remove_cvref_t<KeyView<Key>>>()(key); }
};

template <class T>
concept Sequence = requires(const T& sequence) {
  sequence.begin();
  sequence.end();
};

/// What dictionaries and sets are made of: items in the order in which they were added, each found by its key. Items
/// never move, so pointers to them last until they are removed.
template <class Key, class Item, class KeyOf, class Comparer>
class KeyedItems {
 public:
  using Iterator = typename std::list<Item>::iterator;
  using ConstIterator = typename std::list<Item>::const_iterator;

  KeyedItems() = default;
  explicit KeyedItems(const Comparer& comparer) : index_(0, Hash{comparer}, Same{comparer}) {}
  KeyedItems(const KeyedItems& other) : KeyedItems(other.index_.key_eq().comparer) {
    for (auto& item : other.items_) Append(item);
  }
  KeyedItems(KeyedItems&&) = default;
  KeyedItems& operator=(KeyedItems other) {
    items_.swap(other.items_);
    index_.swap(other.index_);
    return *this;
  }

  std::size_t Count() const { return items_.size(); }
  const Item* Find(KeyView<Key> key) const {
    auto found = index_.find(key);
    return found == index_.end() ? nullptr : &**found;
  }
  Item* Find(KeyView<Key> key) { return const_cast<Item*>(std::as_const(*this).Find(key)); }

  /// The key must be new.
  void Append(Item item) {
    items_.push_back(std::move(item));
    index_.insert(std::prev(items_.end()));
  }
  bool Remove(KeyView<Key> key) {
    auto found = index_.find(key);
    if (found == index_.end()) return false;
    Iterator item = *found;
    index_.erase(found);
    items_.erase(item);
    return true;
  }
  void Clear() {
    index_.clear();
    items_.clear();
  }

  Iterator begin() { return items_.begin(); }
  Iterator end() { return items_.end(); }
  ConstIterator begin() const { return items_.begin(); }
  ConstIterator end() const { return items_.end(); }

 private:
  static const Key& keyOf(Iterator item) { return KeyOf()(*item); }
  struct Hash {
    using is_transparent = void;
    Comparer comparer;
    std::size_t operator()(KeyView<Key> key) const { return comparer.GetHashCode(key); }
    std::size_t operator()(Iterator item) const { return comparer.GetHashCode(keyOf(item)); }
  };
  struct Same {
    using is_transparent = void;
    Comparer comparer;
    bool operator()(Iterator a, Iterator b) const { return comparer.Equals(keyOf(a), keyOf(b)); }
    bool operator()(KeyView<Key> key, Iterator item) const { return comparer.Equals(key, keyOf(item)); }
    bool operator()(Iterator item, KeyView<Key> key) const { return comparer.Equals(keyOf(item), key); }
  };

  std::list<Item> items_;
  std::unordered_set<Iterator, Hash, Same> index_;
};

}  // namespace ladle::zeph::inline util
