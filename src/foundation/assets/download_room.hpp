#pragma once
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"

namespace ladle::zeph::inline asset_provider {

/// Whether a bundle group stays away because the device's disk has no room for it. Ask when it has failed to come.
bool LacksRoomFor(const std::string& bundleGroup, IAssetProvider& assets, const Device& device);

}  // namespace ladle::zeph::inline asset_provider
