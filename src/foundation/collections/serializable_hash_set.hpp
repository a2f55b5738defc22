#pragma once
#include <algorithm>
#include <optional>
#include <vector>

#include "foundation/collections/keyed_items.hpp"
#include "kernel/describe.hpp"

namespace ladle::zeph::inline util {

/// Each element once, in the order in which they were added. The questions take any sequence of elements.
template <class T>
class HashSet {
 public:
  HashSet() = default;
  template <Sequence Elements>
  explicit HashSet(const Elements& elements) {
    for (auto& element : elements) Add(element);
  }

  std::size_t Count() const { return elements_.Count(); }
  bool Contains(KeyView<T> element) const { return elements_.Find(element); }

  /// Whether it was new.
  bool Add(T element) {
    if (Contains(element)) return false;
    elements_.Append(std::move(element));
    return true;
  }
  /// Whether it was there.
  bool Remove(KeyView<T> element) { return elements_.Remove(element); }
  void Clear() { elements_.Clear(); }

  bool IsSupersetOf(const auto& others) const {
    return std::all_of(others.begin(), others.end(), [this](const auto& other) { return Contains(other); });
  }
  bool IsProperSupersetOf(const auto& others) const { return HashSet(others).IsProperSubsetOf(*this); }
  bool IsSubsetOf(const auto& others) const { return HashSet(others).IsSupersetOf(*this); }
  bool IsProperSubsetOf(const auto& others) const {
    HashSet set(others);
    return Count() < set.Count() && set.IsSupersetOf(*this);
  }
  bool Overlaps(const auto& others) const {
    return std::any_of(others.begin(), others.end(), [this](const auto& other) { return Contains(other); });
  }
  bool SetEquals(const auto& others) const {
    HashSet set(others);
    return Count() == set.Count() && set.IsSupersetOf(*this);
  }

  auto begin() const { return elements_.begin(); }
  auto end() const { return elements_.end(); }

 private:
  struct Itself {
    const T& operator()(const T& element) const { return element; }
  };
  KeyedItems<T, T, Itself, KeyComparer<T>> elements_;
};

/// What records show of their sets: it follows every change and allows none.
template <class T>
using ReadonlyHashSet = const HashSet<T>;

/// A set that travels in data, as {"array":["a","b"]}. Elements that are null, or empty texts, are left out.
template <class T>
class SerializableHashSet : public HashSet<T> {
 public:
  using HashSet<T>::HashSet;
  ReadonlyHashSet<T>& ReadOnlySet() const { return *this; }

  void beforeWrite() { array_.assign(this->begin(), this->end()); }
  void afterRead() {
    this->Clear();
    for (auto& element : array_)
      if (element) this->Add(*element);
  }

 private:
  std::vector<std::optional<T>> array_;  // as it was last written or read
  DESCRIBED_TEMPLATE(SerializableHashSet, array_);
};

}  // namespace ladle::zeph::inline util
