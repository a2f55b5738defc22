#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/world_core/interfaces/world_manager.hpp"
#include "game/world_core/unlockable_event_key.hpp"
#include "kernel/clock.hpp"

namespace ladle::world {

/// How a restaurant is doing while the player is elsewhere, by its save.
struct WorldStanding {
  /// None when the save or a block is absent. With a manager a restaurant earns for `managerHours`.
  static std::optional<WorldStanding> Of(const std::string& world, const universe::DataForWorld& data, int managerHours,
                                         Utc now);

  float HoursAway(Utc now) const;
  /// It has earned all that it can.
  bool IsFull(Utc now) const { return HoursAway(now) > maxHours; }

  bool wasOpened = false;
  bool isFinished = false;      // its missions have opened the next one
  std::string servedCustomers;  // as the player reads it
  float customerRate = 0;       // a minute
  Utc lastLogout{};
  float maxHours = 0;
  bool hasManager = false;
  Utc managerEndTime{};
  std::string managerIconAddress;
  std::vector<UnlockType> unlockables;  // tables and staff that wait for his tap, one entry each
};

}  // namespace ladle::world
