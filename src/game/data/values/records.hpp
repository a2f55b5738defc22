#pragma once
#include <algorithm>
#include <cstddef>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "kernel/describe.hpp"
#include "kernel/type_key.hpp"

namespace ladle::inline data {

/// What a record is called in the game's data: the answer of its Identifier(), or else its field of that name.
template <class Record>
decltype(auto) IdentifierOf(const Record& record) {
  if constexpr (requires { record.Identifier(); })
    return record.Identifier();
  else
    return (record.identifier);
}

[[noreturn]] void ReportMissingRecord(std::string_view type, std::string_view identifier);

/// The first of that identifier; absent when there is none. The identifiers of some records are enums.
template <class Record, class Identifier>
const Record* Find(const std::vector<Record>& records, const Identifier& identifier) {
  for (auto& record : records)
    if (IdentifierOf(record) == identifier) return &record;
  return nullptr;
}
/// The same where it must be there. Throws std::out_of_range.
template <class Record>
const Record& Require(const std::vector<Record>& records, std::string_view identifier) {
  if (auto* record = Find(records, identifier)) return *record;
  ReportMissingRecord(typeKey<Record>.name, identifier);
}

/// The records of a save. Whoever works with one may hold on to it, since none ever moves, and what is taken out lives
/// on for those who share it:
///
///   std::shared_ptr<PersistentProductData> bun = state.persistentProductData.Find("bun");
///
/// A const list gives const records: so a const save can be read but not changed. Copies have records of their own.
template <class Record>
class Records {
 public:
  using value_type = Record;

  Records() = default;
  Records(std::initializer_list<Record> records) {
    for (auto& record : records) Add(record);
  }
  Records(const Records& other) {
    for (auto& record : other) Add(record);
  }
  Records(Records&&) = default;
  Records& operator=(Records other) {
    items_.swap(other.items_);
    return *this;
  }

  std::size_t size() const { return items_.size(); }
  bool empty() const { return items_.empty(); }
  Record& operator[](std::size_t index) { return *items_[index]; }
  const Record& operator[](std::size_t index) const { return *items_[index]; }

  /// The first of that identifier; absent when there is none.
  template <class Identifier>
  std::shared_ptr<Record> Find(const Identifier& identifier) {
    for (auto& item : items_)
      if (IdentifierOf(*item) == identifier) return item;
    return nullptr;
  }
  template <class Identifier>
  std::shared_ptr<const Record> Find(const Identifier& identifier) const {
    return const_cast<Records*>(this)->Find(identifier);
  }
  /// The same where it must be there. Throws std::out_of_range.
  std::shared_ptr<Record> Require(std::string_view identifier) {
    if (auto record = Find(identifier)) return record;
    ReportMissingRecord(typeKey<Record>.name, identifier);
  }
  std::shared_ptr<const Record> Require(std::string_view identifier) const {
    return const_cast<Records*>(this)->Require(identifier);
  }
  std::shared_ptr<Record> Share(std::size_t index) { return items_[index]; }
  std::shared_ptr<const Record> Share(std::size_t index) const { return items_[index]; }

  Record& Add(Record record = {}) { return Add(std::make_shared<Record>(std::move(record))); }
  Record& Add(std::shared_ptr<Record> record) { return *items_.emplace_back(std::move(record)); }
  void Remove(const Record& record) {
    std::erase_if(items_, [&](auto& item) { return item.get() == &record; });
  }
  /// Adds new records or takes out the last ones.
  void resize(std::size_t size) {
    while (items_.size() < size) Add();
    items_.resize(size);
  }
  void clear() { items_.clear(); }

  template <class Item, class Place>
  struct Iterator {
    using iterator_category = std::forward_iterator_tag;
    using value_type = Record;
    using difference_type = std::ptrdiff_t;
    using pointer = Item*;
    using reference = Item&;

    Item& operator*() const { return **place; }
    Item* operator->() const { return place->get(); }
    Iterator& operator++() { return ++place, *this; }
    Iterator operator++(int) { return {place++}; }
    bool operator==(const Iterator&) const = default;

    Place place{};
  };
  auto begin() { return Iterator<Record, typename Items::iterator>{items_.begin()}; }
  auto end() { return Iterator<Record, typename Items::iterator>{items_.end()}; }
  auto begin() const { return Iterator<const Record, typename Items::const_iterator>{items_.begin()}; }
  auto end() const { return Iterator<const Record, typename Items::const_iterator>{items_.end()}; }

 protected:
  using Items = std::vector<std::shared_ptr<Record>>;
  Items items_;
};

/// Records that all copies of the list have in common: what changes in one changes in all of them. Records that are
/// added later belong to that copy alone.
template <class Record>
class CommonRecords : public Records<Record> {
 public:
  using Records<Record>::Records;
  CommonRecords() = default;
  CommonRecords(const CommonRecords& other) : Records<Record>() { this->items_ = other.items_; }
  CommonRecords(CommonRecords&&) = default;
  CommonRecords& operator=(CommonRecords other) {
    this->items_.swap(other.items_);
    return *this;
  }
};

}  // namespace ladle::inline data

template <class Record>
struct ladle::Describer<ladle::CommonRecords<Record>> {
  static constexpr Description table = [] {
    Description type = detail::derive<CommonRecords<Record>>();
    type.assign = &detail::Life<CommonRecords<Record>>::assign;
    return type;
  }();
};
