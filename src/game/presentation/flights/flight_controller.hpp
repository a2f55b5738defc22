#pragma once
#include <map>
#include <string>
#include <vector>

#include "game/presentation/flights/flight_element.hpp"
#include "game/presentation/flights/flight_settings.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/random.hpp"

namespace ladle::world::inline ui {

class DuplicatedFlightSequence;

struct FlightPoolSettings {
  std::string defaultElement;
  std::vector<std::string> flightElementPrefabs;  // further templates that are made ahead
  int initialFlightElementCount = 0;              // of each
  DESCRIBED(FlightPoolSettings);
};

/// Makes a world's flights, and keeps their elements in one pool for each template.
class FlightController final : public Lifetime {
 public:
  INJECTED(FlightController,
           (Prefabs & prefabs, Named<Rectangle&, "FlightElementParent"> parent, FlightPoolSettings settings));

  Owned<Flight> Create();
  Owned<DuplicatedFlightSequence> CreateDuplicatedFlightSequence(Owned<Flight> baseFlight,
                                                                 const EmissionSettings& data);

  /// An empty address means the default template.
  FlightElement& GetElement(const std::string& prefab = "") { return PoolOf(prefab).GetInstance(); }
  void ReturnElement(FlightElement& element, const std::string& prefab = "") { PoolOf(prefab).ReturnInstance(element); }
  void AddPrefab(const std::string& prefab) { PoolOf(prefab); }
  /// Of the templates that the settings name, so that the first flight does not have to.
  void FillPools();

  /// Its own, so that what is shown never changes the luck of the game.
  Random& Dice() { return dice_; }

 private:
  using ElementPool = zeph::Pool<FlightElement, Ref<FlightElement>>;
  ElementPool& PoolOf(const std::string& prefab);
  Ref<FlightElement> Make(const std::string& prefab);

  Prefabs& prefabs_;
  Ref<Rectangle> flightElementParent_;
  FlightPoolSettings settings_;
  std::map<std::string, ElementPool> elementPools_;
  Random dice_{1};
};

}  // namespace ladle::world::inline ui
