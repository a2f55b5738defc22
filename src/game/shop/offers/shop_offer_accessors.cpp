#include "game/shop/offers/shop_offer_accessors.hpp"

#include <algorithm>
#include <stdexcept>

#include "foundation/logging/logger.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/shop/offers/shop_offer_controller.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/contains.hpp"

namespace ladle::world::inline accessors {

// One offer

ShopOfferAccessor::ShopOfferAccessor(std::string identifier, const ShopOffersData& offers,
                                     const PersistentUniverseStateData& universeState, const PersistentStateData& state,
                                     IShopOfferController& controller,
                                     TimelineEventSystem::ITimelineEventTrackerHandler& trackers)
    : data_(*offers.Find(identifier)),
      record_((data_.isUniversal ? universeState.persistentShopOfferData : state.persistentShopOfferData)
                  .Require(identifier)),
      controller_(controller),
      trackers_(trackers) {}

std::vector<ShopOfferContentWrapper> ShopOfferAccessor::Contents() const {
  std::vector<ShopOfferContentWrapper> contents;
  for (const OfferContentData& content : data_.offerContents)
    contents.push_back({content, data_.offerActivationDuration});
  return contents;
}

bool ShopOfferAccessor::HasContent(ShopContentType type) const {
  return std::ranges::count(data_.offerContents, type, &OfferContentData::contentType) > 0;
}

bool ShopOfferAccessor::IsOfSameTypeAs(const ShopOfferAccessor& other) const {
  return std::ranges::any_of(SingleShopOfferData::OfferBlockingContentTypes,
                             [&](ShopContentType type) { return HasContent(type) && other.HasContent(type); });
}

bool ShopOfferAccessor::IsOfferedOrNonInstantActive() const {
  return IsOffered() || (OfferState() == ShopOfferState::IsActive && !data_.isInstant);
}

std::string ShopOfferAccessor::TimerKey() const {
  return ShopOfferTimerEventKeyGenerator::GenerateOfferEventKey(Identifier(), OfferState());
}

std::chrono::seconds ShopOfferAccessor::GetRemainingTime() const {
  if (!IsOfferedOrNonInstantActive())
    throw std::logic_error("Trying to get duration from an offer that is not offered or active");
  return TimeLeft(trackers_, TimerKey());
}

Subscription ShopOfferAccessor::RegisterToRemainingTimeChange(ShopOfferState state,
                                                              TimelineEventSystem::TimelineTick callback) const {
  if (state != OfferState() || !IsOfferedOrNonInstantActive()) return {};
  return trackers_.GetTracker(TimerKey())->BindToRemainingTime([record = record_, state, callback](auto left) {
    if (record->state == int(state)) callback(left);
  });
}

void ShopOfferAccessor::AttemptChangeState(ShopOfferState state, const std::string& timelineEventKey) {
  controller_.ChangeOfferState(Identifier(), state, timelineEventKey);
}

bool ShopOfferAccessor::RealizeEvent(const EventInfo& info) {
  if (info.Identifier == TimerKey()) timerOver_();
  return true;
}

// All of them

ShopOfferContextAccessor::ShopOfferContextAccessor(Factory<ShopOfferAccessor, std::string> make,
                                                   const ShopOffersData& offers,
                                                   IPersistentTimelineRealizationRegistry& timers,
                                                   const universe::IWorldManager& world, zeph::IZephLogger& logger)
    : make_(make), offers_(offers), timers_(timers), world_(world), logger_(logger) {}

void ShopOfferContextAccessor::Initialize() {
  for (auto& offer : offers_.ShopOffers()) {
    const bool isMade = !Where([&](auto& made) { return made.Identifier() == offer->identifier; }).empty();
    if (isMade || !offer->IsEnabledIn(world_.WorldIdentifier())) continue;
    timers_.RegisterListener(*accessors_.emplace_back(make_(offer->identifier)));
  }
  isListening_ = true;
}

void ShopOfferContextAccessor::Dispose() {
  if (!std::exchange(isListening_, false)) return;
  for (auto& accessor : accessors_) timers_.UnregisterListener(*accessor);
}

auto ShopOfferContextAccessor::Where(const std::function<bool(const ShopOfferAccessor&)>& holds) const -> Offers {
  Offers found;
  for (auto& accessor : accessors_)
    if (holds(*accessor)) found.push_back(accessor.get());
  return found;
}

auto ShopOfferContextAccessor::GetAllEnabledOfferAccessors() const -> Offers {
  return Where([](auto&) { return true; });
}

auto ShopOfferContextAccessor::GetAllOfferedOffers() const -> Offers {
  return Where(&ShopOfferAccessor::IsOffered);
}

auto ShopOfferContextAccessor::OffersOfThisWorld() -> std::vector<Offer> {
  std::vector<Offer> all;
  for (auto& offer : accessors_)
    all.push_back({offer->Identifier(), offer->Definition().undiscountedProductIdentifier, offer->Contents()});
  return all;
}

bool ShopOfferContextAccessor::SellsManagers() const {
  return std::ranges::any_of(accessors_, [this](auto& offer) {
    return offer->HasContent(ShopContentType::ManagerOffer) &&
           offer->Definition().worldIdentifier == world_.WorldIdentifier();
  });
}

ShopOfferAccessor* ShopOfferContextAccessor::GetAccessor(const std::string& identifier) const {
  for (auto& accessor : accessors_)
    if (accessor->Identifier() == identifier) return accessor.get();
  logger_.I("The shop offer {0} is not enabled in this world", {identifier});
  return nullptr;
}

ShopOfferAccessor* ShopOfferContextAccessor::GetAccessorFromTriggerId(const std::string& triggerIdentifier) const {
  auto place =
      std::ranges::find(offers_.enabledShopOffers, triggerIdentifier, &ShopOfferDataWrapper::triggerIdentifier);
  auto* offer = place != offers_.enabledShopOffers.end() ? place->shopOffer.get() : offers_.Find(triggerIdentifier);
  if (!offer) throw std::invalid_argument("Shop offer with trigger '" + triggerIdentifier + "' does not exist");
  return GetAccessor(offer->identifier);
}

std::optional<std::string> ShopOfferContextAccessor::OfferIdToTriggerId(const std::string& identifier) const {
  for (const ShopOfferDataWrapper& place : offers_.enabledShopOffers)
    if (place.shopOffer && place.shopOffer->identifier == identifier) return place.triggerIdentifier;
  return {};
}

bool ShopOfferContextAccessor::HasActiveOfferOfSameType(const ShopOfferAccessor& offer) const {
  using enum ShopOfferState;
  return !GetOffersAtStateOfSameType(offer, {Offered, IsPurchased, IsActive}).empty();
}

auto ShopOfferContextAccessor::GetOffersAtStateOfSameType(const ShopOfferAccessor& offer,
                                                          const std::vector<ShopOfferState>& states) const -> Offers {
  return Where([&](const ShopOfferAccessor& other) {
    return &other != &offer && contains(states, other.OfferState()) && other.IsOfSameTypeAs(offer);
  });
}

}  // namespace ladle::world::inline accessors
