#pragma once
#include <string>

#include "game/economy/boosts/boost_offer.hpp"

/// The boosts of a restaurant.
namespace ladle::world::inline boosts {

/// Its number is the boost's id, and its name what the content calls it.
enum class BoostId {
  DeliveryBoost,
  CookBoost,
  CutterBoost,
  VIPBoost,
  JukeboxBoost,
  GourmetBoost,
  ProductSaleBoost,
  StockBoost
};
ENUM(BoostId, DeliveryBoost, CookBoost, CutterBoost, VIPBoost, JukeboxBoost, GourmetBoost, ProductSaleBoost, StockBoost)
inline constexpr int BoostCount = int(BoostId::StockBoost) + 1;

/// Somebody orders many of one dish.
struct DeliveryBoostData : IBoostData {
  int DeliveryAmount = 0;
  std::string DeliveryId = "R1";  // the recipe
};
/// One more cook, and a fast one.
struct CookBoostData : IBoostData {};
/// Products are cut faster.
struct CutterBoostData : IBoostData {};
/// A party for the VIP table.
struct VIPBoostData : IBoostData {};
/// More guests come, and waiters are quicker.
struct JukeboxBoostData : IBoostData {};
/// A guest for whose dishes upgrades are cheaper.
struct GourmetBoostData : IBoostData {};
/// Upgrades of a product are cheaper.
struct ProductSaleBoostData : IBoostData {};
/// A truck brings what has run out. What that is, is filled in at the end of `BoostWaitingForCondition`.
struct StockBoostData : IBoostData {
  mutable int ProductAmount = 0;
  mutable std::string ProductId = "P1";
};
/// Guests pay double. It has no states; this is for the screen that offers it.
struct RevenueBoostData : IBoostData {};

using IDeliveryBoostOfferListener = IResBoostOfferListener<DeliveryBoostData>;
using ICookBoostOfferListener = IResBoostOfferListener<CookBoostData>;
using ICutterBoostOfferListener = IResBoostOfferListener<CutterBoostData>;
using IVIPBoostOfferListener = IResBoostOfferListener<VIPBoostData>;
using IJukeboxBoostOfferListener = IResBoostOfferListener<JukeboxBoostData>;
using IGourmetBoostOfferListener = IResBoostOfferListener<GourmetBoostData>;
using IProductSaleBoostOfferListener = IResBoostOfferListener<ProductSaleBoostData>;
using IStockBoostOfferListener = IResBoostOfferListener<StockBoostData>;

/// An empty record of that boost's kind.
std::shared_ptr<IBoostData> MakeBoostData(BoostId id);

}  // namespace ladle::world::inline boosts
