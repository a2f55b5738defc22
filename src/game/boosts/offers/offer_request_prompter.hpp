#pragma once
#include <functional>
#include <memory>
#include <string>

#include "game/economy/boosts/boost_data.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

inline namespace accessors {
class RevenueBoostAccessor;
}
inline namespace systems {
class OfferOfferedStateDelayerSystem;
class PaidBoostsSystem;
}  // namespace systems

inline namespace boosts {

/// What an offer's popup is opened with. Each function may be missing.
struct OfferPopupCanvasData {
  std::string OfferType;  // see BoostOfferTypes
  std::function<void()> AcceptAction{}, RejectAction{};
  std::string OpenType{};  // "World" or "SideUI"
  std::shared_ptr<const IBoostData> BoostData{};
  std::function<bool()> IsStanding{};  // nobody is to pay for an offer that has ended
};

/// Puts an offer before the player, and his answer where it belongs.
class OfferRequestPrompter final {
 public:
  INJECTED(OfferRequestPrompter,
           (IUICanvasManager & canvases, const CanvasUIsAccessor& screens, OfferOfferedStateDelayerSystem& offers,
            PaidBoostsSystem& paid, RevenueBoostAccessor& revenue))
      : canvases_(canvases), screens_(screens), offers_(offers), paid_(paid), revenue_(revenue) {}

  /// Nothing happens unless the offer stands.
  void PromptOffer(BoostId id, const IBoostData& boostData, std::string openType);
  void PromptRevenueBoostOffer(std::string openType);

 private:
  IUICanvasManager& canvases_;
  const CanvasUIsAccessor& screens_;
  OfferOfferedStateDelayerSystem& offers_;
  PaidBoostsSystem& paid_;
  RevenueBoostAccessor& revenue_;
};

}  // namespace boosts

}  // namespace ladle::world
