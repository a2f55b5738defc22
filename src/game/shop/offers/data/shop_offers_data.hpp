#pragma once
#include <memory>
#include <string>
#include <vector>

#include "flow/triggers/event_trigger.hpp"
#include "game/data/persistent_data.hpp"

/// What timed offers are made of, as it stands in assets/offers/.
namespace ladle::inline data {

struct ShopOfferTrigger : zeph::EventTrigger {
  DESCRIBED(ShopOfferTrigger);
};

/// One offer. Its address is its identifier.
struct SingleShopOfferData {
  /// Of these the player has one offer at a time.
  static constexpr ShopContentType OfferBlockingContentTypes[] = {ShopContentType::RevenueBoostOffer};

  std::string identifier;
  bool isDisabled = false;

  // Its looks
  std::string popupPrefabAddress, buttonPrefabAddress, shopCartIconAddress;
  bool showInShop = false;  // at the full price, while it is not offered
  std::string shopItemPrefabAddress;
  std::string bundleDescription;  // a key of the table Shop

  // When it comes, and for how long
  std::vector<ShopOfferTrigger> offerTriggers;
  bool isEvent = false;     // lasts as long as the timer that it is triggered with
  float offerDuration = 0;  // hours
  bool reofferWhenRejected = false, reofferWhenOver = false;

  // What it costs and gives. The goods are known by the first product, at either price.
  std::string undiscountedProductIdentifier, discountedProductIdentifier;
  std::vector<OfferContentData> offerContents;
  bool isInstant = false;             // over as soon as it is claimed
  float offerActivationDuration = 0;  // hours, also those of its double revenue

  // Where
  bool isUniversal = false;  // in every world, with one state for all
  std::string shopOfferWorldId;
  bool isManagerOffer = false;
  std::string worldIdentifier;  // whose manager it sells

  bool IsEnabledIn(const std::string& world) const { return !isDisabled && BelongsTo(world); }
  bool BelongsTo(const std::string& world) const { return isUniversal || shopOfferWorldId == world; }
  DESCRIBED(SingleShopOfferData);
};

/// A place for an offer, which the universe's data may fill with another.
struct ShopOfferDataWrapper {
  std::string triggerIdentifier, shopOfferAddress;
  std::shared_ptr<const SingleShopOfferData> shopOffer{};  // once it is loaded
  DESCRIBED(ShopOfferDataWrapper);
};

/// All offers. Each loaded world has a copy of its own.
class ShopOffersData {
 public:
  static constexpr const char* Address = "ShopOffers";
  std::vector<ShopOfferDataWrapper> enabledShopOffers;

  /// Into the first place with this trigger, if there is one.
  void ApplyOverride(const std::string& triggerIdentifier, std::shared_ptr<const SingleShopOfferData> shopOffer);
  void ConstructCollections();
  /// Those of all places as they were at ConstructCollections(), also the disabled ones.
  const std::vector<std::shared_ptr<const SingleShopOfferData>>& ShopOffers() const { return shopOffers_; }
  /// The first of that identifier; absent when there is none.
  const SingleShopOfferData* Find(const std::string& identifier) const;

 private:
  DESCRIBED(ShopOffersData);
  std::vector<std::shared_ptr<const SingleShopOfferData>> shopOffers_;
};

}  // namespace ladle::inline data
