#pragma once
#include <string>
#include <vector>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/shop/offer_interfaces.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// What each product gives: an amount of one currency, or the contents of an offer. Of two with the same identifier the
/// first counts. What is paid for gives what it gave when it was bought, whatever is on sale now.
class ShopMappingAccessor final : public IInitializable {
 public:
  INJECTED(ShopMappingAccessor, (const UniverseData& universeData, const PersistentUniverseStateData& universeState,
                                 const PersistentStateData& state, const universe::IWorldManager& world,
                                 IOfferCatalogue* offers, zeph::IZephLogger& logger));

  /// Offers are known from here on.
  void Initialize() override;

  bool HasProductId(const std::string& productId) const;

  // An unknown product is an error in the log, and gives zero coins.
  CurrencyValue GetSingleCurrencyValue(const std::string& productId) const;
  std::vector<ShopOfferContentWrapper> GetOfferContent(const std::string& productId) const;

  /// Of either kind; nothing when there is no such product of that kind.
  std::vector<ShopOfferContentWrapper> ContentsOf(const std::string& productId, bool isOffer) const;
  /// Of what is paid for, a manager is only given in her own restaurant; but where he can't go, since this save has not
  /// got as far as that in which he bought it, he need not go.
  bool IsGivenHere(const PersistentPendingPurchaseData& purchase, const OfferContentData& content) const;

 private:
  const IOfferCatalogue::Offer* FindOffer(const std::string& productId) const;
  std::vector<ShopOfferContentWrapper> PaidContentsOf(const std::string& productId) const;
  void ReportUnknown(const std::string& productId) const;

  const UniverseData& universeData_;
  const PersistentUniverseStateData& universeState_;
  const PersistentStateData& state_;
  const universe::IWorldManager& world_;
  IOfferCatalogue* catalogue_;
  zeph::IZephLogger& logger_;
  std::vector<IOfferCatalogue::Offer> offers_;
};

}  // namespace ladle::world::inline accessors
