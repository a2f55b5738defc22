#pragma once
#include <string>

#include "kernel/describe.hpp"

namespace ladle::zeph::inline util {

/// What the geolocation service knows of the device.
struct IpAPIResponse {
  /// Asks for exactly these fields.
  static constexpr const char* path = "/json/?fields=3145747";
  /// Throws JsonError for a text that is no such answer.
  static IpAPIResponse Parse(const std::string& answer);

  std::string continent, continentCode, country, countryCode, city;
  DESCRIBED(IpAPIResponse);
};

}  // namespace ladle::zeph::inline util
