// He begins nothing while an offer is about to show itself. Another habit closes it.
#include "app/player/player.hpp"
#include "game/shop/offers/shop_offer_popup_system.hpp"

namespace ladle::player {
namespace {

class Offers final : public Habit {
  bool act(Player& player) override {
    auto isComing = [&] { return player.get<world::ShopOfferPopupSystem>().IsAboutToShow(); };
    return isComing() && player.waitUntil([&] { return !isComing(); }, 3);
  }
};

const Learned<Offers> offers{"offers", Turn::Answer};

}  // namespace
}  // namespace ladle::player
