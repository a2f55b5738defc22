#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <utility>
#include <vector>

#include "engine/bundles/asset_makers.hpp"

namespace ladle {

/// Who holds how many references to which address, and what was made for them.
class HeldAssets {
 public:
  using Made = std::map<std::type_index, Assets>;

  /// Takes a reference. What was made stays until the last one is given back.
  Made& hold(const std::string& address);
  void release(const std::string& address);
  /// None where nobody holds it.
  Made* find(std::string_view address);
  int references(std::string_view address) const;

  /// Addresses with their references.
  std::vector<std::pair<std::string, int>> all() const;
  /// Assets that were released and yet are in somebody's hands, where tracking was on.
  std::vector<std::string> overdue() const;
  void setTracking(bool isOn) { isTracking_ = isOn; }
  void clear() { held_.clear(); }

 private:
  struct Held {
    int references = 0;
    Made made;
  };
  std::map<std::string, Held, std::less<>> held_;
  std::vector<std::pair<std::string, std::weak_ptr<const void>>> released_;
  bool isTracking_ = true;
};

}  // namespace ladle
