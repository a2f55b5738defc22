// What the graphs of the calendar's windows are made of.
#include "flow/graphs/node.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "game/events/calendar/event_timer_accessor.hpp"
#include "game/events/rushes/weekly_events_accessor.hpp"
#include "game/shop/offers/shop_offer_accessors.hpp"
#include "kernel/class.hpp"

namespace ladle::world::inline event_nodes {

CLASS_SPACE("World.BixWorld.WeeklyEventDatas.EventNodes")

/// Answers yes or no about one event.
class WeeklyEventQuestionNode : public zeph::BaseNode {
 protected:
  DESCRIBED(WeeklyEventQuestionNode);
  WeeklyEventType eventId_ = WeeklyEventType::CustomerRush;
  zeph::Out isStarted_;
  QuorEventTimerAccessor* calendar_ = nullptr;
  WeeklyEventsAccessor* events_ = nullptr;
  WANTS(WeeklyEventQuestionNode, calendar_, events_);
};
FIELDS_OF(WeeklyEventQuestionNode, zeph::BaseNode, eventId_, isStarted_)

/// Whether it has an edge that is not read yet.
class HasStateEventNode final : public WeeklyEventQuestionNode {
  Value GetValue(std::string_view) override { return calendar_->HasState(eventId_); }
  DESCRIBED(HasStateEventNode);
};
FIELDS_OF(HasStateEventNode, WeeklyEventQuestionNode)

/// Whether that edge is an opening. Each question uses one up.
class StateGetterEventNode final : public WeeklyEventQuestionNode {
  Value GetValue(std::string_view) override { return calendar_->GetEventsCurrentState(eventId_); }
  DESCRIBED(StateGetterEventNode);
};
FIELDS_OF(StateGetterEventNode, WeeklyEventQuestionNode)

/// Whether any rush is started. Fails for the weekend.
class IsStartedEventNode final : public WeeklyEventQuestionNode {
  Value GetValue(std::string_view) override { return events_->Rush(eventId_).IsThereStartedEvent(); }
  DESCRIBED(IsStartedEventNode);
};
FIELDS_OF(IsStartedEventNode, WeeklyEventQuestionNode)

/// For a graph that cannot start its event yet: it runs again in ten seconds.
class TryTriggerEventAgainNode final : public zeph::ActionNode {
  DESCRIBED(TryTriggerEventAgainNode);
  void Act() override { calendar_->TryToTriggerEventAgain(eventId_); }

  WeeklyEventType eventId_ = WeeklyEventType::CustomerRush;
  QuorEventTimerAccessor* calendar_ = nullptr;
  WANTS(TryTriggerEventAgainNode, calendar_);
};
FIELDS_OF(TryTriggerEventAgainNode, zeph::FlowNode, eventId_)

static WeeklyEventAsset LoadEvent(zeph::ITrackableAssetProvider& assets, const std::string& address) {
  WeeklyEventAsset data = assets.Load<WeeklyEventData>(address);
  assets.ReleaseAsset(address);  // who needs it holds it
  if (!data) throw std::runtime_error("there is no weekly event " + address);
  return data;
}

/// Starts or ends the event whose address it has.
class WeeklyRushEventsNode final : public zeph::ActionNode {
  DESCRIBED(WeeklyRushEventsNode);
  void Act() override { events_->StateChanged(LoadEvent(*assets_, eventData_), isStarted_); }

  bool isStarted_ = false;
  std::string eventData_;
  WeeklyEventsAccessor* events_ = nullptr;
  Owned<zeph::ITrackableAssetProvider> assets_;
  WANTS(WeeklyRushEventsNode, events_, assets_);
};
FIELDS_OF(WeeklyRushEventsNode, zeph::FlowNode, isStarted_, eventData_)

/// Whether the offer of the event whose address it has is offered now.
class ShopOfferStateGetterNode final : public zeph::BaseNode {
  DESCRIBED(ShopOfferStateGetterNode);
  Value GetValue(std::string_view) override {
    const ShopOfferAccessor* offer = offers_->GetAccessorFromTriggerId(LoadEvent(*assets_, eventData_)->event.offerID);
    return offer && offer->IsOffered();
  }

  std::string eventData_;
  zeph::Out result_;
  const ShopOfferContextAccessor* offers_ = nullptr;
  Owned<zeph::ITrackableAssetProvider> assets_;
  WANTS(ShopOfferStateGetterNode, offers_, assets_);
};
FIELDS_OF(ShopOfferStateGetterNode, zeph::BaseNode, eventData_, result_)

}  // namespace ladle::world::inline event_nodes
