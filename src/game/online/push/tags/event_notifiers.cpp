#include "game/online/push/tags/event_notifiers.hpp"

#include <algorithm>

#include "game/data/persistent_universe_state_data.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/presentation/panels/openable_ui_element.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline systems {
namespace {

using std::chrono::days, std::chrono::hours;

constexpr hours earliestCall{10};

std::string HoursText(Utc::duration span) {
  return toText(floor<hours>(span).count() + 1);
}

}  // namespace

// Event worlds

void PushEventWorldsNotifierSystem::Initialize() {
  push_.DeleteTag(TagOf(NotificationKeys::WorldEvent));
  for (const char* outdated : {"WorldEventDelay", "PRWorld"}) push_.DeleteTag(outdated);
  for (EventWorldAccessor* world : eventWorlds_.GetAll()) Follow(*world);
}

void PushEventWorldsNotifierSystem::Follow(EventWorldAccessor& world) {
  auto onTick = [this, &world](Utc::duration remaining) {
    if (world.WorldId() == announced_) SetRemainingTime(remaining);
  };
  following_ += world.RegisterToEventWorldStateChange(
      [this](const std::string& id, EventWorldState state, const std::string&) { EventWorldStateChanged(id, state); });
  following_ += world.RegisterToTimers(onTick);
  onTick(world.RemainingTime());
}

void PushEventWorldsNotifierSystem::EventWorldStateChanged(const std::string& worldId, EventWorldState state) {
  if (state == EventWorldState::VisibleTimer)
    announced_ = worldId;
  else if (worldId == announced_)
    announced_.clear();
}

void PushEventWorldsNotifierSystem::Dispose() {
  following_.clear();
  WriteTag();
}

void PushEventWorldsNotifierSystem::WriteTag() {
  const Local now = clock_.local();
  Local start = now + (opening_ - clock_.utc());
  if (const hours hour = floor<hours>(start - floor<days>(start)); hour < earliestCall) start += earliestCall - hour;
  if (!announced_.empty() && start > now)
    push_.SendWorldEventNotification(TagOf(NotificationKeys::WorldEvent), HoursText(start - now));
  else
    push_.DeleteTag(TagOf(NotificationKeys::WorldEvent));
}

// Rushes

void PushRushEventsNotifierSystem::Initialize() {
  push_.DeleteTag(TagOf(NotificationKeys::WeeklyEventStart));
  for (const char* outdated : {"CustomerRushStart", "CustomerRushEnd", "UpgradeRushStart", "UpgradeRushEnd",
                               "UnlockRushStart", "UnlockRushEnd"})
    push_.DeleteTag(outdated);
}

void PushRushEventsNotifierSystem::SetRushEventNotification(WeeklyEventType type, Utc nextTime, bool isStartDate) {
  if (isStartDate)
    starts_[type] = nextTime;
  else
    starts_.erase(type);
}

void PushRushEventsNotifierSystem::WriteTag() {
  const Utc now = clock_.utc();
  Utc earliest = Utc::max();
  if (!gate_ || !gate_->IsHeldBack("events"))
    for (auto& [type, start] : starts_)
      if (start > now) earliest = std::min(earliest, start);
  if (earliest != Utc::max())
    push_.SendRushEventNotification(TagOf(NotificationKeys::WeeklyEventStart), HoursText(earliest - now));
  else
    push_.DeleteTag(TagOf(NotificationKeys::WeeklyEventStart));
}

}  // namespace ladle::world::inline systems
