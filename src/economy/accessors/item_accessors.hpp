#pragma once
#include <map>
#include <string>
#include <vector>

#include "data/records.hpp"
#include "kernel/factory.hpp"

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
      if (Find(content, record.identifier) && accessors_.try_emplace(record.identifier).second)
        identifiers_.push_back(record.identifier);
  }

  const std::vector<std::string>& Identifiers() const { return identifiers_; }
  bool Has(const std::string& identifier) const { return accessors_.contains(identifier); }
  /// Throws when there is no such item.
  Accessor& Get(const std::string& identifier) {
    auto found = accessors_.find(identifier);
    if (found == accessors_.end()) found = accessors_.emplace(identifier, make_(identifier)).first;
    if (!found->second) found->second = make_(identifier);
    return *found->second;
  }

 private:
  Factory<Accessor, std::string> make_;
  std::vector<std::string> identifiers_;
  std::map<std::string, Owned<Accessor>> accessors_;  // empty until they are made
};

}  // namespace ladle::world::inline accessors
