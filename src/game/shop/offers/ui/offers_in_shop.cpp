/*
 * Keeps one list of offer cards in step with what can be bought now. Each opening of the shop
 * subscribes to loaded bundles, asks for a load and refreshes at once; a finished load refreshes
 * again. A refresh works out the wanted offers, destroys the cards that are not among them and
 * then makes or updates the others in order. Between refreshes cards_ remembers which cards exist,
 * so a card that stays is reused.
 */
#include <algorithm>
#include <map>

#include "engine/scene/object.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/logging/logger.hpp"
#include "game/shop/offers/shop_offer_accessors.hpp"
#include "game/shop/offers/ui/offer_card.hpp"
#include "game/shop/ui/shop_ui.hpp"
#include "game/world_core/interfaces/shop_offer_world_manager.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/contains.hpp"

namespace ladle::world::inline ui {

/// One of the shop's two lists of offers: the bundles, or this world's manager. Whenever the shop opens it has a card
/// for each that can be bought, those that are offered first. A list without cards and without a message is left out.
class ShopUIShopOffers final : public Component {
  DESCRIBED(ShopUIShopOffers);
  void created() override;
  void Refresh();
  bool IsListed(const ShopOfferAccessor& offer) const;
  ShopOfferContextAccessor::Offers Listed() const;
  ShopOfferShopCard& CardOf(const ShopOfferAccessor& offer);

  // When true, the list takes the offers whose first content is a manager; otherwise it takes all
  // the others.
  bool isManagerBundle_ = false;
  Ref<ShopUI> shopUI_;
  Ref<Object> elementsParent_;
  Ref<Label> messageText_;

  const ShopOfferContextAccessor* offers_ = nullptr;
  Owned<zeph::ITrackableAssetProvider> assets_;
  universe::IShopOfferWorldManager* bundles_ = nullptr;
  const universe::IWorldManager* world_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;
  // Keyed by the accessor's address, which Refresh also dereferences when it drops an entry, so an
  // accessor must outlive its entry here. The card may be empty if making it failed.
  std::map<const ShopOfferAccessor*, Ref<ShopOfferShopCard>> cards_;
  Subscription listening_;
  WANTS(ShopUIShopOffers, offers_, assets_, bundles_, world_, logger_);
};

FIELDS(ShopUIShopOffers, isManagerBundle_, shopUI_, elementsParent_, messageText_)

void ShopUIShopOffers::created() {
  listening_ = shopUI_->UIOpened().add([this](Subscriptions& whileOpen) {
    // Subscribed before the load is asked for, so that even one that finishes at once is heard.
    whileOpen += bundles_->BundlesLoaded().add([this] { Refresh(); });
    bundles_->Load({}, world_->WorldIdentifier()).forget();
    Refresh();
  });
}

void ShopUIShopOffers::Refresh() {
  const bool isReady = bundles_->IsShopOfferBundlesReady(world_->WorldIdentifier());
  // While the bundles are not ready the list counts as empty, which also removes cards from an
  // earlier opening.
  const auto listed = isReady ? Listed() : ShopOfferContextAccessor::Offers();
  // Cards go before new ones are made, and each is destroyed before the asset it came from is
  // released.
  std::erase_if(cards_, [&](auto& entry) {
    auto& [offer, card] = entry;
    if (std::ranges::count(listed, offer) > 0) return false;
    if (card) card->object().destroy();
    assets_->ReleaseAsset(offer->Definition().shopItemPrefabAddress);
    return true;
  });

  // Counts only the cards that worked, since it grows in the last step of the try block. If the
  // second of three offers throws, the first gets index 0 and the third index 1, without a gap; if
  // the first throws, the ribbon goes to the second.
  int shown = 0;
  for (const ShopOfferAccessor* offer : listed) {
    try {
      ShopOfferShopCard& card = CardOf(*offer);
      card.Refresh();
      card.SetActiveRibbon(shown == 0);
      card.object().setSiblingIndex(shown++);
    } catch (const std::exception&) {
      logger_->E("Exception at ShopUIShopOffers.Setup: " + console::describe(std::current_exception()));
    }
  }

  elementsParent_->parent()->setActive(shown > 0 || messageText_);
  if (!messageText_) return;
  messageText_->object().setActive(shown == 0);
  messageText_->setKey(isReady ? "Shop/noBundles" : "Shop/bundlesNeedNetwork");
}

// The first content alone decides whether an offer is a manager's, so the check for empty contents
// has to come before front(). Only manager offers are compared with the current world here.
bool ShopUIShopOffers::IsListed(const ShopOfferAccessor& offer) const {
  const SingleShopOfferData& data = offer.Definition();
  if (!data.showInShop || data.offerContents.empty()) return false;
  const bool isManager = data.offerContents.front().contentType == ShopContentType::ManagerOffer;
  if (isManager != isManagerBundle_ || (isManager && data.worldIdentifier != world_->WorldIdentifier())) return false;
  const std::vector paidFor{ShopOfferState::IsActive, ShopOfferState::IsPurchased};
  // An offer that is paid for is left out, and so is one whose type has another offer in such a
  // state.
  return !contains(paidFor, offer.OfferState()) && offers_->GetOffersAtStateOfSameType(offer, paidFor).empty();
}

ShopOfferContextAccessor::Offers ShopUIShopOffers::Listed() const {
  auto listed = offers_->GetAllEnabledOfferAccessors();
  std::erase_if(listed, [this](auto* offer) { return !IsListed(*offer); });
  // Stable, so both groups keep their order: of A, B, C, D with B and D on offer, the result is B,
  // D, A, C.
  std::ranges::stable_partition(listed, &ShopOfferAccessor::IsOffered);
  return listed;
}

ShopOfferShopCard& ShopUIShopOffers::CardOf(const ShopOfferAccessor& offer) {
  // This inserts an empty entry for a new offer. If Make throws, the entry stays empty and the
  // next refresh tries again.
  Ref<ShopOfferShopCard>& card = cards_[&offer];
  if (card) return *card;
  card = ShopOfferUIElementView::Make<ShopOfferShopCard>(*assets_, offer.Definition().shopItemPrefabAddress,
                                                         offer.Identifier(), *elementsParent_);
  card->Setup(offer, *shopUI_);
  return *card;
}

}  // namespace ladle::world::inline ui
