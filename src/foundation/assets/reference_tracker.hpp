#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace ladle::zeph::inline asset_provider {

/// Counts how often each address is held. An address once named stays, also at 0.
class ReferenceTracker {
 public:
  void AddReference(const std::string& address) { ++counts_[address]; }
  void RemoveReference(const std::string& address) { --counts_[address]; }
  std::int32_t GetReferenceCount(const std::string& address) const {
    auto found = counts_.find(address);
    return found == counts_.end() ? 0 : found->second;
  }
  bool HasReference(const std::string& address) const { return !address.empty() && GetReferenceCount(address) > 0; }
  std::vector<std::pair<std::string, std::int32_t>> GenerateReferenceArray() const {
    return {counts_.begin(), counts_.end()};
  }

 private:
  std::map<std::string, std::int32_t> counts_;
};

}  // namespace ladle::zeph::inline asset_provider
