#pragma once
#include <algorithm>
#include <cstddef>
#include <memory>
#include <typeinfo>
#include <utility>
#include <vector>

namespace ladle::zeph::inline util {

/// A list of shared `From` records as a list of `To`, mostly the interface that others know. It works on the list
/// itself, which must outlive it. Items of another kind throw std::bad_cast; an empty pointer is of every kind.
template <class From, class To>
class CastList {
 public:
  using Item = std::shared_ptr<To>;

  explicit CastList(std::vector<std::shared_ptr<From>>& list) : originalList_(&list) {}

  std::size_t Count() const { return originalList_->size(); }
  Item operator[](std::size_t index) const { return cast<To>(originalList_->at(index)); }
  void Set(std::size_t index, const Item& item) { originalList_->at(index) = cast<From>(item); }

  void Add(const Item& item) { originalList_->push_back(cast<From>(item)); }
  void Insert(std::size_t index, const Item& item) { originalList_->insert(place(index), cast<From>(item)); }
  /// Whether it was there.
  bool Remove(const Item& item) {
    int index = IndexOf(item);
    if (index >= 0) RemoveAt(std::size_t(index));
    return index >= 0;
  }
  void RemoveAt(std::size_t index) { originalList_->erase(place(index)); }
  void Clear() { originalList_->clear(); }

  bool Contains(const Item& item) const { return IndexOf(item) >= 0; }
  /// -1 where it is not in the list.
  int IndexOf(const Item& item) const {
    auto found = std::find(originalList_->begin(), originalList_->end(), cast<From>(item));
    return found == originalList_->end() ? -1 : int(found - originalList_->begin());
  }

  struct Iterator {
    const CastList* list;
    std::size_t index;
    Item operator*() const { return (*list)[index]; }
    Iterator& operator++() { return ++index, *this; }
    bool operator==(const Iterator&) const = default;
  };
  Iterator begin() const { return {this, 0}; }
  Iterator end() const { return {this, Count()}; }

 private:
  template <class Wanted, class Given>
  static std::shared_ptr<Wanted> cast(const std::shared_ptr<Given>& item) {
    auto result = std::dynamic_pointer_cast<Wanted>(item);
    if (item && !result) throw std::bad_cast();
    return result;
  }
  auto place(std::size_t index) { return originalList_->begin() + std::ptrdiff_t(index); }

  std::vector<std::shared_ptr<From>>* originalList_;
};

}  // namespace ladle::zeph::inline util
