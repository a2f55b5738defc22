// He buys what pays for itself first, and saves up for it if need be.
#include <algorithm>

#include "app/player/forecast.hpp"
#include "app/player/player.hpp"
#include "app/player/wishes.hpp"
#include "game/data/economic_data.hpp"
#include "game/world_core/economy_accessor.hpp"

namespace ladle::player {
namespace {

using namespace world;

class Shopping final : public Habit {
  /// While he has a screen open he goes on with what is there. Anything else may have become more pressing.
  bool act(Player& player) override {
    if (!buyTheBest(player)) return false;
    const Object* screen = player.uppermost();
    for (int more = 0; more < 20 && screen && player.uppermost() == screen && buyTheBest(player);) ++more;
    return true;
  }

  static bool buyTheBest(Player& player) {
    auto& economy = player.get<EconomyContextAccessor>();
    const std::string& coins = player.get<const EconomicData>().currencyDefinitionData.softCurrency;
    const double balance = economy.Get(coins).CurrentAmount().ToFloat(), income = Forecast(player).income();

    std::vector<Wish> wishes = wishesOf(player);
    std::erase_if(wishes, [&](const Wish& wish) { return wish.income <= income; });
    // Minutes until it has paid for itself, those of saving up included
    auto best = std::ranges::min_element(wishes, {}, [&](const Wish& wish) {
      return std::max(0.0, wish.cost - balance) / std::max(income, 1e-3) + wish.cost / (wish.income - income);
    });
    if (best == wishes.end() || !economy.CanAfford(best->first.price)) return false;
    best->first.buy();
    return true;
  }
};

const Learned<Shopping> shopping{"shopping", Turn::Shopping};

}  // namespace
}  // namespace ladle::player
