#pragma once
#include "foundation/localisation/localization_utils.hpp"
#include "game/world_core/interfaces/universe_manager.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::universe {

/// So that a text which one world has asked for is not delivered in the next.
class RestaurantLocalizationWorldIdGetter final : public zeph::ILocalizationWorldIDGetter {
 public:
  INJECTED(RestaurantLocalizationWorldIdGetter, (const IUniverseManager& universe)) : universe_(universe) {}
  std::string GetActiveWorldID() override { return universe_.GetActiveWorld().worldIdentifier; }

 private:
  const IUniverseManager& universe_;
};

}  // namespace ladle::universe
