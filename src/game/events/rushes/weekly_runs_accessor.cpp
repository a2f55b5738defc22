/*
 * Writes and compares the closing times of event windows, kept as text under names made of the
 * event type and a suffix. The Note methods store a closing time, and the questions go through
 * LeadOf, which subtracts the open window's closing time from the stored one. NoteRun has to come
 * before NoteGain, since a gain copies the run's value.
 */
#include "game/events/rushes/weekly_runs_accessor.hpp"

#include "game/events/calendar/event_timer_accessor.hpp"
#include "game/events/calendar/event_timer_follower.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline accessors {
namespace {

constexpr auto scope = zeph::PersistentScope::Universe;
constexpr const char *lastRun = "LastRun", *lastGain = "LastGain", *lastInvitation = "LastInvitation";
constexpr auto sameWindow = QuorEventTimerFollowerSystem::SameWindow;
/// A gain that lies further ahead came from a clock that was wrong, and must not keep events away for years.
constexpr std::chrono::weeks longestLead{8};

std::string NameOf(WeeklyEventType type, const char* variable) {
  return std::string(enumName(type)) + variable;
}

}  // namespace

void WeeklyRunsAccessor::NoteOpenWindow(WeeklyEventType type, const char* variable) {
  // The next edge is a closing time only while the window is open, so that is when to call this.
  store_.SetValue(scope, NameOf(type, variable), isoText(calendar_.NextEdgeOf(type)));
}

void WeeklyRunsAccessor::NoteRun(WeeklyEventType type) {
  NoteOpenWindow(type, lastRun);
}

void WeeklyRunsAccessor::NoteInvitation(WeeklyEventType type) {
  NoteOpenWindow(type, lastInvitation);
}

void WeeklyRunsAccessor::NoteGain(WeeklyEventType type) {
  const std::string run = NameOf(type, lastRun);
  // Copying the run keeps a gain with its own week, even when it is collected after that window
  // has closed.
  if (store_.HasValue(scope, run)) store_.SetValue(scope, NameOf(type, lastGain), store_.GetValue(scope, run));
}

bool WeeklyRunsAccessor::IsOpenWindow(WeeklyEventType type, const char* variable) const {
  const auto lead = LeadOf(type, variable);
  return lead && std::chrono::abs(*lead) < sameWindow;
}

bool WeeklyRunsAccessor::IsLatestRun(WeeklyEventType type) const {
  return IsOpenWindow(type, lastRun);
}

bool WeeklyRunsAccessor::IsInvited(WeeklyEventType type) const {
  return IsOpenWindow(type, lastInvitation);
}

bool WeeklyRunsAccessor::IsSpent(WeeklyEventType type) const {
  const auto lead = LeadOf(type, lastGain);
  // A gain noted two weeks ahead of the open window still counts as spent, one nine weeks ahead
  // does not.
  return lead && *lead > -sameWindow && *lead < longestLead;
}

std::optional<Utc::duration> WeeklyRunsAccessor::LeadOf(WeeklyEventType type, const char* variable) const {
  const std::string name = NameOf(type, variable);
  if (!store_.HasValue(scope, name)) return {};
  const std::optional<Utc> closing = parseDate(store_.GetValue(scope, name).text());
  // Unreadable text counts as no value.
  if (!closing) return {};
  return *closing - calendar_.NextEdgeOf(type);
}

}  // namespace ladle::world::inline accessors
