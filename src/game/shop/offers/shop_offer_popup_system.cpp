/*
 * Queues popups for offers that were triggered, paid for or are worth a reminder, and shows them
 * one by one when the player is free. A request can go stale while it waits, so Next checks the
 * queue against the offers' states each time it is asked. The loop in ShowAll ends when nothing
 * can be shown, and is started again by a new request or by bundles or prices that have loaded.
 */
#include "game/shop/offers/shop_offer_popup_system.hpp"

#include <algorithm>

#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/free_player.hpp"
#include "game/shop/offers/shop_offer_accessors.hpp"
#include "game/shop/offers/shop_offer_manager.hpp"
#include "game/shop/offers/shop_offer_prices.hpp"
#include "game/shop/store_purchase_system.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/shop_offer_world_manager.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/waits.hpp"
#include "kernel/while.hpp"

namespace ladle::world::inline systems {

constexpr double breath = 1.5;  // seconds, in which what the player has earned comes first

ShopOfferPopupSystem::ShopOfferPopupSystem(ShopOfferManager& manager, const ShopOfferContextAccessor& offers,
                                           ShopOfferShopDataLoaderSystem& prices, StorePurchaseSystem& purchases,
                                           universe::IShopOfferWorldManager& bundles,
                                           const universe::IWorldManager& world, IUICanvasManager& canvases,
                                           const CanvasUIsAccessor& screens, const ITutorialManager* tutorials,
                                           Invitations& invitations)
    : manager_(manager),
      offers_(offers),
      prices_(prices),
      purchases_(purchases),
      bundles_(bundles),
      world_(world),
      canvases_(canvases),
      screens_(screens),
      tutorials_(tutorials),
      invitations_(invitations) {}

void ShopOfferPopupSystem::Initialize() {
  // The flag lies outside this world's system, so a reminder comes once in a session and not again
  // with each world.
  if (!std::exchange(bundles_.OfferedInThisSession, true)) Remind();
  listening_ += manager_.Triggered().add([this](ShopOfferAccessor& offer) { Enqueue(offer, Reason::Triggered); });
  // This calls back at once for offers already in IsPurchased, so what was paid for earlier is
  // queued on starting too.
  listening_ += manager_.RegisterToOfferStateChanged(ShopOfferState::IsPurchased, [this](auto& offer, bool hasStarted) {
    if (hasStarted) Enqueue(offer, Reason::Paid);
  });
  listening_ += purchases_.BecamePending().add([this] { LeaveInPeace(); });

  auto goOn = [this] { ShowAll(living_.token()).forget(); };
  listening_ += bundles_.BundlesLoaded().add(goOn);
  listening_ += prices_.WhenLoaded(goOn);
}

void ShopOfferPopupSystem::Dispose() {
  listening_ = {};
  living_.cancel();
}

void ShopOfferPopupSystem::Remind() {
  const auto offered = offers_.GetAllOfferedOffers();
  // Reminds of the offer that ends soonest. GetRemainingTime throws for one that is not offered,
  // which this list rules out.
  if (!offered.empty()) Enqueue(*std::ranges::min(offered, {}, &ShopOfferAccessor::GetRemainingTime), Reason::Reminder);
}

/// Who has just paid, for whatever, is not asked to pay again.
void ShopOfferPopupSystem::LeaveInPeace() {
  std::erase_if(waiting_, [](const Request& request) { return request.reason == Reason::Reminder; });
  invitations_.NotePopup();
}

void ShopOfferPopupSystem::Enqueue(ShopOfferAccessor& offer, Reason reason) {
  // An offer has one request at most, and the latest reason wins: a purchase replaces the
  // invitation to buy.
  std::erase_if(waiting_, [&](const Request& request) { return request.offer == &offer; });
  // What is paid for goes to the front, the rest to the end.
  waiting_.insert(reason == Reason::Paid ? waiting_.begin() : waiting_.end(), {&offer, reason});
  if (world_.LoadingComplete()) bundles_.Load(living_.token(), world_.WorldIdentifier()).forget();
  ShowAll(living_.token()).forget();
}

auto ShopOfferPopupSystem::Next() -> const Request* {
  // An invitation is void once its offer has timed out or been bought, and a paid one once it is
  // claimed.
  std::erase_if(waiting_, [](const Request& request) {
    return request.offer->OfferState() !=
           (request.reason == Reason::Paid ? ShopOfferState::IsPurchased : ShopOfferState::Offered);
  });
  if (!bundles_.IsShopOfferBundlesReady(world_.WorldIdentifier())) return nullptr;
  // An invitation without a known price is passed over but stays queued, so a later request may
  // overtake it. The pointer holds only until the queue changes.
  for (const Request& request : waiting_)
    if (request.reason == Reason::Paid || prices_.GetShopOfferElementData(*request.offer).IsKnown()) return &request;
  return nullptr;
}

Task<> ShopOfferPopupSystem::ShowAll(CancelToken token) {
  // One loop is enough, since it asks Next again after each popup and so finds what was queued
  // meanwhile.
  if (isShowing_) co_return;
  While showing(isShowing_);
  while (Next()) {
    co_await WaitForFreeMoment(*this, [this] { return IsTurn(); }, breath, token);
    // Asked again, because during the wait the request may have gone stale or another may have
    // come to the front.
    if (const Request* next = Next()) Show(*next);
  }
}

bool ShopOfferPopupSystem::IsTurn() {
  const Request* next = Next();
  // Only invitations to buy are held back by Invitations; a paid offer waits just for the player
  // to be free.
  const bool isInvitation = next && next->reason != Reason::Paid;
  return IsPlayerFree(canvases_, tutorials_, world_, isInvitation ? &invitations_ : nullptr);
}

// Takes a copy, since erasing from the queue would leave a reference to the request invalid.
void ShopOfferPopupSystem::Show(Request request) {
  using enum ShopOfferAnalyticsProgressionState;
  std::erase_if(waiting_, [&](const Request& other) { return other.offer == request.offer; });
  // A triggered offer is reported as created and as shown, a reminder only as shown, a paid one as
  // neither.
  if (request.reason == Reason::Triggered) prices_.Report(*request.offer, Creation);
  if (request.reason != Reason::Paid) prices_.Report(*request.offer, Showed);
  canvases_.RequestCanvas(screens_.ShopOfferUIIdentifier(), ShopOfferUICanvasData{request.offer->Identifier()});
  invitations_.NotePopup();
}

}  // namespace ladle::world::inline systems
