/*
 * Turns a boost id into a fresh, default-filled record of the matching data type, shared through
 * the common base.
 */
#include "game/economy/boosts/boost_data.hpp"

namespace ladle::world::inline boosts {

std::shared_ptr<IBoostData> MakeBoostData(BoostId id) {
  switch (id) {
    case BoostId::DeliveryBoost:
      return std::make_shared<DeliveryBoostData>();
    case BoostId::CookBoost:
      return std::make_shared<CookBoostData>();
    case BoostId::CutterBoost:
      return std::make_shared<CutterBoostData>();
    case BoostId::VIPBoost:
      return std::make_shared<VIPBoostData>();
    case BoostId::JukeboxBoost:
      return std::make_shared<JukeboxBoostData>();
    case BoostId::GourmetBoost:
      return std::make_shared<GourmetBoostData>();
    case BoostId::ProductSaleBoost:
      return std::make_shared<ProductSaleBoostData>();
    case BoostId::StockBoost:
      return std::make_shared<StockBoostData>();
  }
  // Reached when a number cast to BoostId matches no enumerator, such as 8. With no default case,
  // compilers can warn when a new id is left out of the switch.
  throw BoostException("There is no boost " + std::to_string(int(id)));
}

}  // namespace ladle::world::inline boosts
