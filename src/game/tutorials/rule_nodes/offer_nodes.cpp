// The shop's offers, for any graph.
#include <algorithm>
#include <optional>

#include "flow/graphs/flow_graph.hpp"
#include "flow/graphs/node.hpp"
#include "flow/patterns/pattern.hpp"
#include "game/shop/offers/shop_offer_accessors.hpp"
#include "game/shop/offers/shop_offer_manager.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/console.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline tutorials {

/// Answers about the world's offers. Its FIELDS_OF names BaseNode.
class OfferValueNode : public zeph::BaseNode {
 protected:
  // The state is tested first, so the condition is called only for offers in that state. Without a
  // single enabled offer the answer is false.
  template <class Condition>
  bool AnyOffer(ShopOfferState state, Condition holds) const {
    return std::ranges::any_of(offers_->GetAllEnabledOfferAccessors(),
                               [&](auto* offer) { return offer->OfferState() == state && holds(*offer); });
  }
  const ShopOfferContextAccessor* offers_ = nullptr;
  WANTS(OfferValueNode, offers_);
};

/// Of those in whose identifier the expression finds something. No value without a sound expression.
class IsAnyShopOfferOfferedNode final : public OfferValueNode {
  Value GetValue(std::string_view) override {
    const std::string filter = filterRegex_();
    // An empty expression would be found in every identifier, so it gives no value instead of true
    // for whatever is on offer.
    if (filter.empty()) return {};
    try {
      // An unsound expression makes this throw std::invalid_argument; the handler below reports it
      // and gives no value, so the graph's question does not fail.
      const Pattern pattern(filter);
      return AnyOffer(ShopOfferState::Offered, [&](auto& offer) { return pattern.isFoundIn(offer.Identifier()); });
    } catch (const std::invalid_argument&) {
      console::report(std::current_exception(), "looking for an offer");
      return {};
    }
  }

  zeph::In<std::string> filterRegex_;
  zeph::Out result_;
  DESCRIBED(IsAnyShopOfferOfferedNode);
};
FIELDS_OF(IsAnyShopOfferOfferedNode, BaseNode, filterRegex_, result_)

class IsPaidRevenueBoostActiveNode final : public OfferValueNode {
  Value GetValue(std::string_view) override {
    return AnyOffer(ShopOfferState::IsActive,
                    [](auto& offer) { return offer.HasContent(ShopContentType::RevenueBoostOffer); });
  }

  zeph::Out result_;
  DESCRIBED(IsPaidRevenueBoostActiveNode);
};
FIELDS_OF(IsPaidRevenueBoostActiveNode, BaseNode, result_)

class OfferIdToTriggerId final : public OfferValueNode {
  Value GetValue(std::string_view) override {
    auto trigger = offers_->OfferIdToTriggerId(offerID_());
    return trigger ? Value(*trigger) : Value();
  }

  zeph::In<std::string> offerID_;
  zeph::Out triggerID_;
  DESCRIBED(OfferIdToTriggerId);
};
FIELDS_OF(OfferIdToTriggerId, BaseNode, offerID_, triggerID_)

/// Names an offer for several nodes.
class ShopOfferPickerNode final : public zeph::BaseNode {
  Value GetValue(std::string_view) override { return Offers_; }

  std::string Offers_;
  zeph::Out offerId_;
  DESCRIBED(ShopOfferPickerNode);
};
FIELDS_OF(ShopOfferPickerNode, BaseNode, Offers_, offerId_)

/// No value for an offer that the world lacks.
class ShopOfferStateNode final : public OfferValueNode {
  Value GetValue(std::string_view port) override {
    using enum ShopOfferState;
    // The names are those of the outputs without the trailing underscore. A new output for a state
    // needs a row here, or it would yield the state itself instead of a yes or no.
    static constexpr std::pair<std::string_view, ShopOfferState> ports[] = {
        {"notOffered", NotOffered}, {"offered", Offered}, {"timedOut", TimedOut},
        {"purchased", IsPurchased}, {"active", IsActive}, {"over", Over}};
    const ShopOfferAccessor* offer = offers_->GetAccessor(offerID_());
    if (!offer) return {};
    // For an offer that has timed out, the port timedOut gives true and offered gives false. The
    // port shopOfferState is in no row, so it falls through to the state itself.
    for (auto [name, state] : ports)
      if (name == port) return offer->OfferState() == state;
    return offer->OfferState();
  }

  zeph::In<std::string> offerID_;
  zeph::Out shopOfferState_, notOffered_, offered_, timedOut_, purchased_, active_, over_;
  DESCRIBED(ShopOfferStateNode);
};
FIELDS_OF(ShopOfferStateNode, BaseNode, offerID_, shopOfferState_, notOffered_, offered_, timedOut_, purchased_,
          active_, over_)

/// No value for an offer that the world lacks; it fails for one whose time is not running.
class ShopOfferTimeLeft final : public OfferValueNode {
  Value GetValue(std::string_view) override {
    const ShopOfferAccessor* offer = offers_->GetAccessor(offerID_());
    return offer ? Value(saturate<int>(offer->GetRemainingTime().count())) : Value();
  }

  zeph::In<std::string> offerID_;
  zeph::Out secondsLeft_;
  DESCRIBED(ShopOfferTimeLeft);
};
FIELDS_OF(ShopOfferTimeLeft, BaseNode, offerID_, secondsLeft_)

class TriggerShopOfferNode final : public zeph::ActionNode {
  // Expects a trigger's identifier; a graph that has only an offer's can turn it into one with
  // OfferIdToTriggerId.
  void Act() override { manager_->TriggerOffer(offerID_()); }

  zeph::In<std::string> offerID_;  // its trigger's
  ShopOfferManager* manager_ = nullptr;
  DESCRIBED(TriggerShopOfferNode);
  WANTS(TriggerShopOfferNode, manager_);
};
FIELDS_OF(TriggerShopOfferNode, FlowNode, offerID_)

/// Goes on at once where the world lacks the offer, or it is bought already. A name or an expression may fit the
/// offer's identifier or its trigger's.
class WaitUntilShopOfferIsPurchasedOrTimedOut final : public zeph::FlowNode {
  Task<> Execute(CancelToken token) override {
    const std::string wanted = offerId_();
    const auto pattern = useRegex_ ? std::optional(Pattern(wanted)) : std::nullopt;
    // A plain name is looked up as a trigger's identifier, while an expression is tried on the
    // offer's and the trigger's.
    const ShopOfferAccessor* offer = pattern ? FirstThatFits(*pattern) : offers_->GetAccessorFromTriggerId(wanted);
    if (!offer || IsBought(*offer)) co_return;

    bool isDecided = false;
    // With an expression, news of any fitting offer ends the wait, not just of the one found
    // above; a plain name waits for that one offer. The |= keeps a decision once made, since a
    // later event about another offer must not undo it.
    auto decide = [&](const std::string& id) { isDecided |= pattern ? Fits(*pattern, id) : id == offer->Identifier(); };
    // Declared after isDecided and decide, which the handlers use by reference, so it is destroyed
    // before them however the step ends. It is filled before the wait, so that events during the
    // wait are heard.
    Subscriptions listening;
    listening +=
        signals_->on<ShopOfferRealizedEvent>([&](const ShopOfferRealizedEvent& event) { decide(event.Identifier); });
    // Of the state changes only the time-out matters; a purchase is taken from
    // ShopOfferRealizedEvent above.
    listening += signals_->on<ShopOfferStateChangedEvent>([&](const ShopOfferStateChangedEvent& event) {
      if (event.NewState == ShopOfferState::TimedOut) decide(event.Identifier);
    });
    // A universal offer gets an empty context, any other the world's identifier. It is set only
    // once the step has something to wait for.
    FlowGraph().SetCheckpointContext(offer->Definition().isUniversal ? "" : world_->WorldIdentifier());
    co_await when([&] { return isDecided; }, token);
  }

  // An active offer counts as bought too, so a step reached while it is running goes on at once.
  static bool IsBought(const ShopOfferAccessor& offer) {
    return offer.OfferState() == ShopOfferState::IsPurchased || offer.OfferState() == ShopOfferState::IsActive;
  }
  bool Fits(const Pattern& pattern, const std::string& offerId) const {
    // An offer without a trigger falls back to its own identifier, which was just tested, so the
    // second half then adds no match.
    return pattern.isFoundIn(offerId) || pattern.isFoundIn(offers_->OfferIdToTriggerId(offerId).value_or(offerId));
  }
  // If several offers fit, the order of the accessor's list decides.
  const ShopOfferAccessor* FirstThatFits(const Pattern& pattern) const {
    for (const ShopOfferAccessor* offer : offers_->GetAllEnabledOfferAccessors())
      if (Fits(pattern, offer->Identifier())) return offer;
    return nullptr;
  }

  zeph::In<std::string> offerId_;
  bool useRegex_ = false;
  const ShopOfferContextAccessor* offers_ = nullptr;
  const universe::IWorldManager* world_ = nullptr;
  SignalBus* signals_ = nullptr;
  DESCRIBED(WaitUntilShopOfferIsPurchasedOrTimedOut);
  WANTS(WaitUntilShopOfferIsPurchasedOrTimedOut, offers_, world_, signals_);
};
FIELDS_OF(WaitUntilShopOfferIsPurchasedOrTimedOut, FlowNode, offerId_, useRegex_)

}  // namespace ladle::world::inline tutorials
