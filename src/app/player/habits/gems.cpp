// He keeps his gems, or with gems=cleverly spends them on coins and on what he lacks coins for, where one gem saves him
// half a minute.
#include <algorithm>
#include <cmath>

#include "app/player/errands.hpp"
#include "app/player/forecast.hpp"
#include "app/player/player.hpp"
#include "app/player/wishes.hpp"
#include "game/data/economic_data.hpp"
#include "game/economy/rewards/offline_earning_system.hpp"
#include "game/shop/free_shop_items.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/closing_world.hpp"
#include "kernel/text.hpp"

namespace ladle::player {
namespace {

using namespace world;

struct Bargain {
  double minutes, gems;  // of income that he gains, and what it costs
  std::string what;
  std::function<void()> take;
};

class Gems final : public Habit {
 public:
  explicit Gems(Player& player) : isWanted_(player.choice("gems", {"never", "cleverly"}) == "cleverly") {}

 private:
  bool act(Player& player) override {
    constexpr double leastMinutesAGem = 0.5;
    if (!isWanted_ || player.get<const IClosingWorld>().IsClosing()) return false;
    const CurrencyDefinitionData& currencies = player.get<const EconomicData>().currencyDefinitionData;
    const EconomyAccessor& coins = player.get<EconomyContextAccessor>().Get(currencies.softCurrency);
    const EconomyAccessor& gems = player.get<EconomyContextAccessor>().Get(currencies.hardCurrency);
    const double balance = coins.CurrentAmount().ToFloat(), purse = gems.CurrentAmount().ToFloat();

    std::vector<Bargain> bargains = packsOfCoins(player, coins);
    for (Bargain& one : whatHeLacksCoinsFor(player, balance)) bargains.push_back(std::move(one));
    std::erase_if(bargains, [&](auto& one) { return one.gems > purse || one.minutes < one.gems * leastMinutesAGem; });
    const auto best = std::ranges::max_element(bargains, {}, [](auto& one) { return one.minutes / one.gems; });
    if (best == bargains.end()) return false;
    best->take();
    player.noteDone(toText(std::lround(purse - gems.CurrentAmount().ToFloat())) + " gems for " + best->what);
    return true;
  }

  static std::vector<Bargain> packsOfCoins(Player& player, const EconomyAccessor& coins) {
    auto& shop = player.get<FreeShopItemsAccessor>();
    const double income = Forecast(player).income();
    std::vector<Bargain> packs;
    for (int pack = shop.IsSCRewardClaimed() ? 0 : 1; pack < shop.GetSCPackCount(); ++pack) {  // one is free each day
      const std::chrono::hours hours(shop.GetOfflineHourAmount(pack));
      const CurrencyValue goods = player.get<OfflineEarningSystem>().GetAmountForGivenHour(hours);
      auto buy = [&player, &coins, pack] {
        if (!openShop(player)) throw Mishap("expected a way into the shop");
        const zeph::BigNum before = coins.CurrentAmount();
        player.tapInScrollView("Shop/Panel/Body/List/Rows/SC/Packs/" + toText(pack + 1) + "/Buy");
        player.expect("coins for gems", [&] { return coins.CurrentAmount() > before * 1.01; });
      };
      packs.push_back({amountOf(goods) / income, amountOf(shop.GetFreeAmount(pack, "SC")), "coins", buy});
    }
    return packs;
  }

  static std::vector<Bargain> whatHeLacksCoinsFor(Player& player, double balance) {
    constexpr double worthWaitingFor = 300;  // minutes in which a purchase has paid for itself
    const double income = Forecast(player).income();
    std::vector<Bargain> bargains;
    for (const Wish& wish : wishesOf(player)) {
      const double price = amountOf(wish.first.price), missing = price - balance;
      if (missing <= 0 || wish.first.gems <= 0) continue;
      const double minutes = std::min(missing / income, (wish.income / income - 1) * worthWaitingFor);
      bargains.push_back({minutes, std::ceil(missing / price * wish.first.gems), "a purchase", wish.first.buy});
    }
    return bargains;
  }

  const bool isWanted_;
};

const Learned<Gems> gems{"gems", Turn::Leisure};

}  // namespace
}  // namespace ladle::player
