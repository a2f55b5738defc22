/*
 * Runs a step's undo actions, looks registered objects up by key and waits a limited time for a
 * key.
 */
#include "game/tutorials/nodes/node_tools.hpp"

#include <ranges>

#include "kernel/after_seconds.hpp"

namespace ladle::world::inline tutorials {

CleanUp::~CleanUp() {
  for (auto& step : steps_ | std::views::reverse) step();
}

Object& RegisteredObject(const std::string& key) {
  if (zeph::Registrator* registrator = zeph::Registrator::Get(key)) return registrator->object();
  throw std::runtime_error("Nothing is registered as '" + key + "'");
}

Task<bool> WaitForKey(Lifetime&, std::string key, double seconds, CancelToken token) {
  const auto isOver = afterSeconds(seconds);
  co_await when([&] { return zeph::Registrator::KeyExists(key) || isOver(); }, token);
  // Asked again because the wait also ends on a time-out; a key that arrives together with it
  // still counts.
  co_return zeph::Registrator::KeyExists(key);
}

}  // namespace ladle::world::inline tutorials
