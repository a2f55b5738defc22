#pragma once
#include <stdexcept>
#include <string>
#include <vector>

#include "game/data/forward.hpp"
#include "game/events/world/state/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

/// The only ones who change what the universe's save has of event worlds. They do not ask whether a step is due, and
/// tell of it even if it changes nothing. For a world or threshold without a record they throw, and change nothing.
namespace ladle::world::inline controllers {

struct EventWorldMissingWorldIdException : std::runtime_error {
  EventWorldMissingWorldIdException(const std::string& worldId, const std::string& dataName);
};
struct EventWorldMissingThresholdException : std::runtime_error {
  EventWorldMissingThresholdException(const std::string& worldId, int threshold);
};

class IEventWorldController {
 public:
  virtual ~IEventWorldController() = default;
  /// Any state but Idle also notes for good that a cycle has been started.
  virtual void ChangeEventWorldState(const std::string& worldId, EventWorldState state,
                                     const std::string& triggerId) = 0;
  virtual void SetIsEventVisited(bool visited, const std::string& worldId) = 0;
  virtual bool GetIsEventVisited(const std::string& worldId) const = 0;
};

class IEventWorldPassController {
 public:
  virtual ~IEventWorldPassController() = default;
  virtual void ClaimReward(const std::string& worldId, int threshold, EventPassRewardGroup group) = 0;
  virtual void UnlockThreshold(const std::string& worldId, int threshold) = 0;
  virtual void ActivateEventPass(const std::string& worldId) = 0;
  /// How many missions he has reached there, and what waits for him to claim it. Its own currencies go with the world.
  virtual void NoteMissions(const std::string& worldId, int reached, std::vector<CurrencyValue> prizes) = 0;
};

class EventWorldController final : public IEventWorldController {
 public:
  INJECTED(EventWorldController, (PersistentUniverseStateData & universeState, SignalBus& signals))
      : universeState_(universeState), signals_(signals) {}

  void ChangeEventWorldState(const std::string& worldId, EventWorldState state, const std::string& triggerId) override;
  void SetIsEventVisited(bool visited, const std::string& worldId) override;
  bool GetIsEventVisited(const std::string& worldId) const override;

 private:
  PersistentEventWorldData& Record(const std::string& worldId) const;

  PersistentUniverseStateData& universeState_;
  SignalBus& signals_;
};

class EventWorldPassController final : public IEventWorldPassController {
 public:
  INJECTED(EventWorldPassController, (PersistentUniverseStateData & universeState, SignalBus& signals))
      : universeState_(universeState), signals_(signals) {}

  void ClaimReward(const std::string& worldId, int threshold, EventPassRewardGroup group) override;
  void UnlockThreshold(const std::string& worldId, int threshold) override;
  void ActivateEventPass(const std::string& worldId) override;
  void NoteMissions(const std::string& worldId, int reached, std::vector<CurrencyValue> prizes) override;

 private:
  PersistentEventWorldData& Record(const std::string& worldId) const;

  PersistentUniverseStateData& universeState_;
  SignalBus& signals_;
};

}  // namespace ladle::world::inline controllers
