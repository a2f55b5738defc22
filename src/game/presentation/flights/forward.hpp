/*
 * Names the flight types, so that headers can point to them without including their definitions.
 */
#pragma once

namespace ladle::world::inline ui {
class Flight;
class FlightController;
class FlightElement;
class FlightMono;
class FlightOverTargetAnimator;
class FlightQueue;
class IFlightPathHandler;
class SingleFlightManager;
struct CurrencyFlightData;
struct FlightSettings;
}  // namespace ladle::world::inline ui
