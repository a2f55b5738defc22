/*
 * Opens the popup for an offer and ties its buttons to the systems that keep the boost going.
 * Accepting an ordinary offer goes through the paid boosts, which record the debt before they
 * accept it; rejecting goes straight to the offered state. Double revenue has no such state, so
 * accepting it adds the time directly.
 */
#include "game/boosts/offers/offer_request_prompter.hpp"

#include "game/boosts/offers/boost_offer_types.hpp"
#include "game/boosts/offers/paid_boosts.hpp"
#include "game/boosts/offers/state_delayers.hpp"
#include "game/economy/boosts/revenue_boost.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"

namespace ladle::world::inline boosts {

/// A popup may outlast its boost.
static std::shared_ptr<const IBoostData> Copy(const IBoostData& data) {
  // The derived types are tried first, because a copy made through the base would lose the recipe
  // or product and its amount.
  if (auto* delivery = dynamic_cast<const DeliveryBoostData*>(&data))
    return std::make_shared<DeliveryBoostData>(*delivery);
  if (auto* stock = dynamic_cast<const StockBoostData*>(&data)) return std::make_shared<StockBoostData>(*stock);
  return std::make_shared<IBoostData>(data);
}

void OfferRequestPrompter::PromptOffer(BoostId id, const IBoostData& boostData, std::string openType) {
  if (!offers_.IsStanding(id)) return;
  const std::string& screen = id == BoostId::DeliveryBoost ? screens_.DeliveryOfferUIIdentifier()
                              : id == BoostId::StockBoost  ? screens_.StockOfferUIIdentifier()
                              : id == BoostId::VIPBoost    ? screens_.VipOfferUIIdentifier()
                                                           : screens_.OfferUIIdentifier();
  // The popup and its accept action share this one copy, so what is shown is also what becomes
  // owed.
  auto offer = Copy(boostData);
  // IsStanding asks anew on each call, so an open popup can notice that its offer has timed out.
  // The functions hold this object, which must outlive them.
  canvases_.RequestCanvas(screen, OfferPopupCanvasData{.OfferType = BoostOfferTypes::GetBoostString(id),
                                                       .AcceptAction = [this, id, offer] { paid_.Paid(id, *offer); },
                                                       .RejectAction = [this, id] { offers_.RejectClicked(id); },
                                                       .OpenType = std::move(openType),
                                                       .BoostData = offer,
                                                       .IsStanding = [this, id] { return offers_.IsStanding(id); }});
}

void OfferRequestPrompter::PromptRevenueBoostOffer(std::string openType) {
  canvases_.RequestCanvas(screens_.RevenueOfferUIIdentifier(),
                          OfferPopupCanvasData{.OfferType = BoostOfferTypes::RevenueBoostString,
                                               .AcceptAction = [this] { revenue_.AddDurationToRevenueFromBoost(); },
                                               .OpenType = std::move(openType),
                                               .BoostData = std::make_shared<RevenueBoostData>()});
}

}  // namespace ladle::world::inline boosts
