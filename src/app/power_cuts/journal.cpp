#include "app/power_cuts/journal.hpp"

#include <algorithm>
#include <cstring>

#include "kernel/text.hpp"

namespace ladle {
namespace {

constexpr long mostLostFrames = 60 * 35;  // a world saves itself sooner

template <std::size_t size>
void put(char (&place)[size], const std::string& text) {
  std::strncpy(place, text.c_str(), size - 1);
  place[size - 1] = 0;
}

template <std::size_t size>
bool isSame(const char (&place)[size], const std::string& text) {
  return std::strncmp(place, text.c_str(), size - 1) == 0;
}

/// The lines that only one of them has.
std::string difference(const std::string& before, const std::string& now) {
  const auto old = split(before, '\n'), fresh = split(now, '\n');
  std::string text;
  for (auto& line : old)
    if (!std::ranges::count(fresh, line)) text += " -[" + std::string(line) + "]";
  for (auto& line : fresh)
    if (!std::ranges::count(old, line)) text += " +[" + std::string(line) + "]";
  return text;
}

}  // namespace

void Journal::note(const Belongings& now) {
  if (!now.player.empty()) {
    Moment* latest = count_ ? &at(count_ - 1) : nullptr;
    if (!hasCompared || !isSame(latest->player, now.player)) compare(now);
    hasCompared = true;
    for (auto& [world, there] : now.inOthers)
      if (const Moment* known = last(now.player, world); !known || !isSame(known->here, there)) add(now, world, there);
    latest = count_ ? &at(count_ - 1) : nullptr;
    const bool isNew = !latest || !isSame(latest->everywhere, now.everywhere) || !isSame(latest->here, now.here) ||
                       !isSame(latest->world, now.world) || !isSame(latest->player, now.player);
    if (isNew) {
      add(now, now.world, now.here);
      ++midsts[int(Midst::Reward)];
    }
    at(count_ - 1).lastFrame = frames;
  }
  ++frames;
}

void Journal::add(const Belongings& now, const std::string& world, const std::string& here) {
  Moment& moment = at(count_++);
  put(moment.player, now.player);
  put(moment.world, world);
  put(moment.everywhere, now.everywhere);
  put(moment.here, here);
  moment.lastFrame = frames;
}

const Journal::Moment* Journal::last(const std::string& player, const std::string& world) const {
  for (long i = count_; i-- > first();)
    if (isSame(at(i).player, player) && isSame(at(i).world, world)) return &at(i);
  return nullptr;
}

void Journal::compare(const Belongings& now) {
  const Moment* latest = nullptr;
  for (long i = count_; i-- > first();) {
    Moment& moment = at(i);
    if (!isSame(moment.player, now.player)) continue;  // in between he was somebody else
    if (!latest) latest = &moment;
    if (!isSame(moment.everywhere, now.everywhere)) continue;
    // He may come back to a restaurant that he had left when the power was cut.
    const Moment* there = isSame(moment.world, now.world) ? &moment : last(now.player, now.world);
    if (there && !isSame(there->here, now.here)) continue;

    const long lost = latest->lastFrame - moment.lastFrame;
    mostLost = std::max(mostLost, lost);
    if (lost > mostLostFrames) complain("the start is " + toText(lost / 60) + " seconds of play old");
    return;  // what came later stays noted: the cloud may have it, and answer only now
  }
  if (!latest) {
    ++strangers;
    return;
  }
  std::string text = "the player " + now.player + " has what he never had, compared with the last moment:";
  text += difference(latest->everywhere, now.everywhere);
  const Moment* there = last(now.player, now.world);
  text += " in " + now.world + (there ? difference(there->here, now.here) : " where he had never been");
  complain(text);
}

void Journal::complain(const std::string& fault) {
  std::string line = fault + "\n";
  std::ranges::replace(line.begin(), line.end() - 1, '\n', ' ');
  const std::size_t used = std::strlen(faults);
  std::strncpy(faults + used, line.c_str(), sizeof faults - 1 - used);
}

}  // namespace ladle
