/*
 * Counts the references to each address and keeps what was made for it until release() brings the
 * count to zero. With tracking on, weak pointers then go to a second list, from which overdue()
 * names what still lives.
 */
#include "engine/bundles/held_assets.hpp"

namespace ladle {

HeldAssets::Made& HeldAssets::hold(const std::string& address) {
  Held& held = held_[address];
  ++held.references;
  return held.made;
}

void HeldAssets::release(const std::string& address) {
  auto held = held_.find(address);
  // An unknown address is ignored. From two references, the first release leaves 1 and stops here;
  // the second reaches 0 and drops the entry.
  if (held == held_.end() || --held->second.references > 0) return;
  std::erase_if(released_, [](auto& one) { return one.second.expired(); });
  if (isTracking_)
    for (auto& [type, made] : held->second.made) released_.emplace_back(address, made.front());
  held_.erase(held);
}

HeldAssets::Made* HeldAssets::find(std::string_view address) {
  auto held = held_.find(address);
  return held == held_.end() ? nullptr : &held->second.made;
}

int HeldAssets::references(std::string_view address) const {
  auto held = held_.find(address);
  return held == held_.end() ? 0 : held->second.references;
}

std::vector<std::pair<std::string, int>> HeldAssets::all() const {
  std::vector<std::pair<std::string, int>> all;
  for (auto& [address, held] : held_) all.emplace_back(address, held.references);
  return all;
}

std::vector<std::string> HeldAssets::overdue() const {
  std::vector<std::string> all;
  for (auto& [address, asset] : released_)
    if (!asset.expired()) all.push_back(address);
  return all;
}

}  // namespace ladle
