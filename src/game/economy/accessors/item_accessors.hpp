#pragma once
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <vector>

#include "game/data/values/records.hpp"
#include "kernel/injection/factory.hpp"

namespace ladle::world::inline accessors {

/// The accessors of all items of one kind, each made when it is first asked for and kept as long as the world. Items
/// count that both the content and the save know, in the order of the save.
template <class Accessor>
class ItemAccessors {
 public:
  template <class Data, class Record>
  ItemAccessors(const std::vector<Data>& content, const Records<Record>& saved, Factory<Accessor, std::string> make)
      : make_(make) {
    for (auto& record : saved)
      if (Find(content, record.identifier) && places_.try_emplace(record.identifier, identifiers_.size()).second)
        identifiers_.push_back(record.identifier);
    accessors_.resize(identifiers_.size());
  }

  const std::vector<std::string>& Identifiers() const { return identifiers_; }
  bool Has(const std::string& identifier) const { return places_.contains(identifier); }
  /// Throws std::out_of_range when there is no such item.
  Accessor& Get(const std::string& identifier) {
    auto place = places_.find(identifier);
    if (place == places_.end()) throw std::out_of_range("There is no item \"" + identifier + "\"");
    return At(place->second);
  }

  template <class Action>
  void ForAll(const Action& action) {
    for (std::size_t i = 0; i < accessors_.size(); ++i) action(At(i));
  }
  template <class Condition>
  std::vector<Accessor*> Where(const Condition& condition) {
    std::vector<Accessor*> found;
    ForAll([&](Accessor& accessor) {
      if (condition(accessor)) found.push_back(&accessor);
    });
    return found;
  }

 private:
  Accessor& At(std::size_t place) {
    if (!accessors_[place]) accessors_[place] = make_(identifiers_[place]);
    return *accessors_[place];
  }

  Factory<Accessor, std::string> make_;
  std::vector<std::string> identifiers_;
  std::vector<Owned<Accessor>> accessors_;  // empty until they are made
  std::unordered_map<std::string, std::size_t> places_;
};

/// Where an item stands in the content; 0 when it is not there.
template <class Data>
int IndexOf(const std::vector<Data>& content, const std::string& identifier) {
  const Data* found = Find(content, identifier);
  return found ? int(found - content.data()) : 0;
}
inline const std::string& NameForLog(const std::string& identifier) {
  static const std::string empty = "EMPTY";
  return identifier.empty() ? empty : identifier;
}

}  // namespace ladle::world::inline accessors
