#pragma once
#include <string>
#include <vector>

#include "game/presentation/canvases/forward.hpp"
#include "game/shop/forward.hpp"
#include "game/shop/offers/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

inline namespace ui {

/// What the offers' popup is opened with. It shows one that is paid for as ready to claim.
struct ShopOfferUICanvasData {
  std::string ShopOfferIdentifier;
};

}  // namespace ui

inline namespace systems {

/// Opens the popups that the player has not asked for, one at a time and when nothing else has his attention: first of
/// what is paid for and not claimed, then of what was just offered. Once a session it reminds him of the offer that
/// ends soonest, unless he has paid for something meanwhile. What has changed its state while it waited is passed over.
class ShopOfferPopupSystem final : public Lifetime, public IInitializable, public IDisposable {
 public:
  INJECTED(ShopOfferPopupSystem,
           (ShopOfferManager & manager, const ShopOfferContextAccessor& offers, ShopOfferShopDataLoaderSystem& prices,
            StorePurchaseSystem& purchases, universe::IShopOfferWorldManager& bundles,
            const universe::IWorldManager& world, IUICanvasManager& canvases, const CanvasUIsAccessor& screens,
            const ITutorialManager* tutorials, Invitations& invitations));

  void Initialize() override;
  void Dispose() override;
  /// Unless the player opens something else first.
  bool IsAboutToShow() { return isShowing_ && IsTurn(); }

 private:
  enum class Reason { Paid, Triggered, Reminder };
  struct Request {
    ShopOfferAccessor* offer;
    Reason reason;
  };
  void Remind();
  void LeaveInPeace();
  void Enqueue(ShopOfferAccessor& offer, Reason reason);
  /// The first that can be shown; absent when there is none, for now.
  const Request* Next();
  Task<> ShowAll(CancelToken token);
  /// Whether the player has time for the next one, if there is any.
  bool IsTurn();
  void Show(Request request);

  ShopOfferManager& manager_;
  const ShopOfferContextAccessor& offers_;
  ShopOfferShopDataLoaderSystem& prices_;
  StorePurchaseSystem& purchases_;
  universe::IShopOfferWorldManager& bundles_;
  const universe::IWorldManager& world_;
  IUICanvasManager& canvases_;
  const CanvasUIsAccessor& screens_;
  const ITutorialManager* tutorials_;
  Invitations& invitations_;

  std::vector<Request> waiting_;
  bool isShowing_ = false;
  CancelSource living_;
  Subscriptions listening_;
};

}  // namespace systems

}  // namespace ladle::world
