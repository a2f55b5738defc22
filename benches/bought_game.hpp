#pragma once
#include <memory>

#include "app/host/host.hpp"
#include "app/host/warm_up.hpp"
#include "kernel/clock.hpp"
#include "quiet_game.hpp"
#include "support/bought_restaurant.hpp"

namespace ladle {

/// The first restaurant with everything bought, as the player finds it at the next start, and warmed up.
inline std::unique_ptr<Host> boughtGame(const std::filesystem::path& data,
                                        Loop::Background background = Loop::Background::Threads) {
  std::unique_ptr<Host> host;
  auto open = [&] {
    host = nullptr;
    host = std::make_unique<Host>(std::make_unique<VirtualClock>(), quietGame(data, assetFolders(), background));
    while (!host->isPlaying()) host->loop().frame();
  };
  open();
  BuyEverything(*host->activeWorld());
  host->leave();
  open();
  for (WarmUp warmUp(*host); !warmUp.isDone(); host->loop().frame())
    while (warmUp.step()) continue;
  return host;
}

}  // namespace ladle
