#pragma once
#include <string>
#include <vector>

#include "game/data/overrides.hpp"

namespace ladle::inline data {

/// A test that this player takes part in, with the overrides of his variant.
struct ActiveTest {
  std::string testIdentifier;  // its key in the remote configuration
  std::string targetedWorld;   // or "Universe"
  std::vector<TestOverride> overrides;
  DESCRIBED(ActiveTest);
};

/// Lays the player's tests over a record that has just been read. An override that does not fit is logged and left out.
/// Where two name the same field, that of the later test wins.
class IABOverrideSystem {
 public:
  virtual ~IABOverrideSystem() = default;
  virtual void ApplyOverrides(const std::string& worldId, EconomicData& data) = 0;
  virtual void ApplyOverrides(const std::string& worldId, MissionData& data) = 0;
  virtual void ApplyOverrides(const std::string& worldId, VisualData& data) = 0;
  /// Of the state in which new players begin.
  virtual void ApplyOverrides(const std::string& worldId, PersistentStateData& data) = 0;
  virtual void ApplyOverrides(UniverseData& data) = 0;
  virtual std::vector<ActiveTest> GetActiveTests() const = 0;
};

}  // namespace ladle::inline data
