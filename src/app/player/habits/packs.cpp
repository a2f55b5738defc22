// He never pays money by himself, but with money=once for the first pack that the shop has.
#include "app/player/errands.hpp"
#include "app/player/player.hpp"
#include "game/shop/shop_items.hpp"
#include "game/world_core/economy_accessor.hpp"

namespace ladle::player {
namespace {

using namespace world;

// isWanted_ carries the whole permission to pay: it starts true only with money=once, and a
// completed purchase clears it.
class Packs final : public Habit {
 public:
  explicit Packs(Player& player) : isWanted_(player.choice("money", {"never", "once"}) == "once") {}

 private:
  bool act(Player& player) override {
    // The wish is tested first, so without it the shop is not even opened.
    if (!isWanted_ || !openShop(player)) return false;
    const HCShopItemAccessor& pack = *player.get<HCShopContextAccessor>().GetShopItemAccessor(0);
    const CurrencyValue goods = pack.RewardValue().Abs();
    const EconomyAccessor& purse = player.get<EconomyContextAccessor>().Get(goods.Identifier());
    // The amount is copied before the purchase, while purse goes on showing the current one.
    const zeph::BigNum before = purse.CurrentAmount();

    player.tapInScrollView("Shop/Panel/Body/List/Rows/" + goods.Identifier() + "/Packs/" + pack.RewardProductId() +
                           "/Buy");
    player.expect("the store to sell it", [&] { return player.isUppermost("ShopPurchasedItems"); }, 10);
    player.tap("ShopPurchasedItems/Panel/Body/Claim");
    // At least, not exactly: with 100 before and 50 in the pack, 150 or more will do, as other
    // income may arrive meanwhile.
    player.expect("what he paid for", [&] { return purse.CurrentAmount() >= before + goods.Amount(); });
    player.noteDone("paid for " + pack.RewardProductId());
    isWanted_ = false;
    return true;
  }

  bool isWanted_;
};

const Learned<Packs> packs{"packs", Turn::Leisure};

}  // namespace
}  // namespace ladle::player
