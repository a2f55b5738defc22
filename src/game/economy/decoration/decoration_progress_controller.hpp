/*
 * Keeps one flag in the persistent state that says whether the decoration reward was claimed. The
 * interface lets DecorationAccessor use it without knowing the state behind it.
 */
#pragma once
#include "game/data/persistent_state_data.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

/// Remembers that the reward for a wholly decorated restaurant was claimed.
class IDecorationProgressController {
 public:
  virtual ~IDecorationProgressController() = default;
  virtual void SetClaim() = 0;
  virtual bool RewardClaimed() const = 0;
};

class DecorationProgressController final : public IDecorationProgressController {
 public:
  INJECTED(DecorationProgressController, (PersistentStateData & state)) : state_(state) {}
  // Sets the flag and nothing more: paying the reward is up to the caller, and calling it twice
  // changes nothing. There is no method to take a claim back.
  void SetClaim() override { state_.decorationProgressRewardClaimed = true; }
  bool RewardClaimed() const override { return state_.decorationProgressRewardClaimed; }

 private:
  PersistentStateData& state_;
};

}  // namespace ladle::world::inline controllers
