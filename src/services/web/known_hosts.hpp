#pragma once
#include <string>
#include <vector>

#include "kernel/injection/injected.hpp"

namespace ladle {

/// Where an address may lead that somebody else has written: "https" on these hosts, and nowhere else. Their names
/// stand in "outside.json". Any other could be a machine in the player's own network.
class KnownHosts final {
 public:
  INJECTED(KnownHosts, (std::vector<std::string> names)) : names_(std::move(names)) {}
  bool have(const std::string& address) const;

 private:
  std::vector<std::string> names_;
};

}  // namespace ladle
