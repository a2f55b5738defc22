#pragma once
#include <string>
#include <vector>

#include "game/data/persistent_data.hpp"

/// What the shop wants of timed offers. A world may do without them: then nobody binds these.
namespace ladle::world {

/// One thing that a product gives.
struct ShopOfferContentWrapper {
  ladle::OfferContentData OfferContentData;
  float ActiveDuration = 0;  // the hours of the offer that it is part of
};

class IOfferCatalogue {
 public:
  struct Offer {
    std::string identifier, undiscountedProductIdentifier;
    std::vector<ShopOfferContentWrapper> contents;
  };
  virtual ~IOfferCatalogue() = default;
  /// Those that are enabled in this world, the universal ones too, in their order.
  virtual std::vector<Offer> OffersOfThisWorld() = 0;
};

/// What these change in the save reaches the disk together with the purchase, so they must not save by themselves.
class IBoughtOffers {
 public:
  virtual ~IBoughtOffers() = default;
  /// It is paid for, and waits for its claim.
  virtual void OfferPurchased(const std::string& offerId) = 0;
  /// Its contents have been granted.
  virtual void ActivateOffer(const std::string& offerId) = 0;
  /// Such a one is claimed on a screen of its own.
  virtual bool IsManagerOffer(const std::string& offerId) = 0;
};

}  // namespace ladle::world
