#pragma once
#include <string>

#include "game/economy/boosts/boost_data.hpp"

namespace ladle::world::inline boosts {

class InvalidBoostStringException final : public BoostException {
 public:
  explicit InvalidBoostStringException(const std::string& message)
      : BoostException("Invalid boost string is used. " + message) {}
};

/// The content and the popups call a boost by the name of its `BoostId`. Double revenue has a name, but no id.
struct BoostOfferTypes {
  static constexpr const char* RevenueBoostString = "RevenueBoost";

  static std::string GetBoostString(BoostId id) { return std::string(enumName(id)); }
  /// Letter case counts.
  static BoostId GetBoostEnumForBoostString(const std::string& boostString) {
    if (auto id = parseEnum<BoostId>(boostString); id && enumName(*id) == boostString) return *id;
    throw InvalidBoostStringException("BoostOfferTypes: Wrong boost string \"" + boostString +
                                      "\" is used while trying to get boost enum");
  }
};

}  // namespace ladle::world::inline boosts
