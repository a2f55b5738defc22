#pragma once
#include <string>

#include "foundation/scenes/registrator.hpp"
#include "game/presentation/flights/flight_request.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline ui {

/// Finds the places of its world that things fly to, each by the name of its type. It keeps none, since they come and
/// go with their buttons.
class FlightTargetFinder final {
 public:
  INJECTED(FlightTargetFinder, (Named<const std::string&, "RegistratorGlobalIdentity"> identity))
      : world_(identity.value) {}

  /// None, with a warning, where the world has no such place.
  zeph::Registrator* GetRegistrator(FlightTargetType type) const {
    return zeph::Registrator::Get(enumName(type), world_);
  }

 private:
  std::string world_;
};

}  // namespace ladle::world::inline ui
