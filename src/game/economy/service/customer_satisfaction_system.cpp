/*
 * Keeps one satisfaction value and turns it into a factor for the spawn loop. Initialize loads the
 * saved value and lets it decay for the time away, or takes the initial one; after that each
 * emptied table moves it. Changes go through Set, which holds the ends, and then
 * CheckForSatisfactionChange, which saves the value, adjusts the spawn pace and tells listeners.
 */
#include "game/economy/service/customer_satisfaction_system.hpp"

#include <algorithm>

#include "game/economy/accessors/absence.hpp"
#include "game/economy/service/customer_satisfaction_accessor.hpp"
#include "game/economy/service/customer_satisfaction_controller.hpp"
#include "game/economy/service/customer_spawn_loop_system.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {
namespace {

constexpr float DECAY_INTERVAL_IN_HOURS = 6, DECAY_RATE_PER_INTERVAL = 0.15f;
// Values this close to 0 or 1 become exactly 0 or 1: 0.999995 counts as 1.
constexpr float SNAP_THRESHOLD = 1e-5f;

}  // namespace

CustomerSatisfactionSystem::CustomerSatisfactionSystem(const CustomerSatisfactionAccessor& accessor,
                                                       CustomerSatisfactionController& controller,
                                                       CustomerSpawnLoopSystem& spawnLoop,
                                                       const universe::IWorldManager& world, const Clock& clock,
                                                       SignalBus& signals)
    : accessor_(accessor),
      controller_(controller),
      spawnLoop_(spawnLoop),
      world_(world),
      clock_(clock),
      signals_(signals),
      customerSpawnSpeedCoefficients_(zeph::ToThresholdDictionary(accessor.CustomerSpawnSpeedCoefficients())) {}

void CustomerSatisfactionSystem::Initialize() {
  if (accessor_.Initialized()) {
    Set(accessor_.Satisfaction());
    CalculateSatisfactionDecaySinceLastLogout();
  } else {
    Set(accessor_.InitialSatisfaction());
    controller_.SetInitialized();
  }
  // Needed in both cases, as Set alone neither saves the value nor gives the spawn loop its
  // factor.
  CheckForSatisfactionChange();
  listening_ = signals_.on<TableEmptiedEvent>([this](const TableEmptiedEvent& event) { OnTableEmptied(event); });
}

std::vector<float> CustomerSatisfactionSystem::GetThresholds() const {
  std::vector<float> thresholds;
  for (auto& [threshold, pace] : accessor_.CustomerSpawnSpeedCoefficients()) thresholds.push_back(threshold);
  return thresholds;
}
std::vector<float> CustomerSatisfactionSystem::GetValues() const {
  std::vector<float> paces;
  for (auto& [threshold, pace] : accessor_.CustomerSpawnSpeedCoefficients()) paces.push_back(pace);
  return paces;
}

void CustomerSatisfactionSystem::Set(float satisfaction) {
  satisfaction_ = satisfaction < SNAP_THRESHOLD ? 0 : satisfaction > 1 - SNAP_THRESHOLD ? 1 : satisfaction;
}

void CustomerSatisfactionSystem::CalculateSatisfactionDecaySinceLastLogout() {
  float hours = HoursBetween(LastLogOut(world_, clock_), clock_.steadyUtc());
  // Only full intervals count, and each takes 15 percent of what is left. After 13 hours 0.8 falls
  // to 0.68 and then to 0.578; the thirteenth hour is dropped. The loop ends early once the value
  // has reached 0.
  for (; hours >= DECAY_INTERVAL_IN_HOURS && satisfaction_ > 0; hours -= DECAY_INTERVAL_IN_HOURS)
    Set(satisfaction_ - satisfaction_ * DECAY_RATE_PER_INTERVAL);
}

void CustomerSatisfactionSystem::OnTableEmptied(const TableEmptiedEvent& event) {
  // An incomplete order counts half: a ratio of 0.8 aims at 0.4, while a full one aims at 1.
  float target = event.SuccessRatio < 1 ? event.SuccessRatio / 2 : event.SuccessRatio;
  // Moves part of the way to the target. From 0.5 towards 0.4 at a rate of 0.1 gives 0.49. The
  // clamp keeps a step from overshooting the target.
  Set(satisfaction_ + (target - satisfaction_) * std::clamp(accessor_.RateOfChange(), 0.f, 1.f));
  CheckForSatisfactionChange();
}

void CustomerSatisfactionSystem::CheckForSatisfactionChange() {
  // oldSatisfaction_ is empty at first, so the first check goes through even when the value is 0.
  if (satisfaction_ == oldSatisfaction_) return;
  oldSatisfaction_ = satisfaction_;
  controller_.SetSatisfaction(satisfaction_);
  // Without a matching coefficient the modifier is removed, which leaves the pace as if its factor
  // were 1.
  if (auto* coefficient = customerSpawnSpeedCoefficients_.Find(satisfaction_))
    spawnLoop_.ActivateOrUpdateSpawnSpeedModifier(CustomerSpawnSpeedModifier::CustomerSatisfaction, *coefficient);
  else
    spawnLoop_.DeactivateSpawnSpeedModifier(CustomerSpawnSpeedModifier::CustomerSatisfaction);
  // Comes last, so listeners find the state and the spawn pace already updated.
  satisfactionUpdated_(satisfaction_);
}

}  // namespace ladle::world
