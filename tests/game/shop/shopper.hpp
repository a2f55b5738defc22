#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/data/persistent_universe_state_data.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "support/running_game.hpp"

namespace ladle::world {

struct Shopper : RunningGame {
  explicit Shopper(Driver::Settings settings = {.tutorials = Tutorials::Off}) : RunningGame(std::move(settings)) {
    Do("run 1");
  }
  int Has(const std::string& currency) { return Balance(currency).ToInt(); }
  std::size_t Pending() { return Get<const PersistentUniverseStateData>().pendingPurchasedItemsData.size(); }
  bool IsOpen(const std::string& screen) { return Get<IUICanvasManager>().IsCanvasOpen(screen); }
  void GoTo(const std::string& currency) {
    Get<IUICanvasManager>().RequestCanvas("Shop", ShopUIData{"Footer", currency});
    Do("run 1");
  }
  void Buy(const std::string& pack) {
    Tap(pack + "/Buy");
    Do("run 1");
  }
  void Claim() { Tap("ShopPurchasedItems/Panel/Body/Claim"); }
  void WatchFor(const std::string& card) {
    Tap(card + "/Ad/Watch");
    Do("run 5");
    Tap("Top/Close");
  }
};

/// Plays a purchase by tapping these keys. Then starts a game from each state of the disk that a kill could have left,
/// for `check` to claim what waits and count the goods. After that nothing may be left to claim.
void AfterEachKill(const std::function<void(Shopper&)>& prepare, const std::vector<std::string>& taps,
                   const std::function<void(Shopper&, bool isPaid)>& check);

}  // namespace ladle::world
