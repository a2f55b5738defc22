#include "game/shop/offers/shop_offer_accessors.hpp"
#include "game/shop/offers/shop_offer_manager.hpp"
#include "game/world_core/console/game_console.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world {
namespace {

using Words = GameConsole::Words;

const GameConsole::Operations operations{
    {"trigger-offer", "ID [TIMER]",
     [](Container& world, Words& words) {
       const std::string identifier = words.Text("ID");
       world.get<ShopOfferManager>().TriggerOffer(identifier, words.IsEmpty() ? "" : words.Text("TIMER"));
     }},
    {"offers", "",
     [](Container& world, Words& words) {
       for (auto* offer : world.get<ShopOfferContextAccessor>().GetAllEnabledOfferAccessors())
         words.Tell(offer->Identifier() + " " + std::string(enumName(offer->OfferState())));
     }},
};

}  // namespace
}  // namespace ladle::world
