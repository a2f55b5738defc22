#pragma once
#include <string>

#include "engine/device/device.hpp"

/// The version of the installed program.
namespace ladle::zeph::inline versioning::ZephVersioning {

inline std::string GetCurrentBuildVersion(const Device& device) {
  return device.appVersion();
}
/// Without what follows a dash: "1.0001" of "1.0001-beta".
inline std::string GetCurrentRawBuildVersion(const Device& device) {
  return device.appVersion().substr(0, device.appVersion().find('-'));
}

}  // namespace ladle::zeph::inline versioning::ZephVersioning
