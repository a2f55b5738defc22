#include "game/online/analytics/world_reports.hpp"

#include "foundation/analytics/vocabulary.hpp"
#include "game/online/analytics/analytics_source.hpp"
#include "game/world_core/events/analytics_events.hpp"

namespace ladle::world {
namespace {

namespace Key = zeph::ParameterKey;

void ReportPurchases(AnalyticsSource& source) {
  source.Report<UnlockHappenedAnalyticsEvent>([](auto& unlock) -> AnalyticsEvent {
    return {unlock.EventName,
            Beside::Currency,
            {{Key::ProgressionID, unlock.ProgressionID},
             {Key::Cost, unlock.Cost},
             {Key::ScreenSequenceID, unlock.ScreenSequenceID}}};
  });
  source.Report<UpgradeHappenedAnalyticsEvent>([](auto& upgrade) -> AnalyticsEvent {
    return {upgrade.EventName,
            Beside::Currency,
            {{Key::ProgressionID, upgrade.ProgressionID},
             {Key::Cost, upgrade.Cost},
             {Key::UpgradeLevel, upgrade.UpgradeLevel},
             {Key::ScreenSequenceID, upgrade.ScreenSequenceID}}};
  });
  source.Report<TimerIncreasedAnalyticsEvent>([](auto& timer) -> AnalyticsEvent {
    return {timer.EventName,
            Beside::Currency,
            {{Key::ProgressionID, timer.ProgressionId},
             {Key::Cost, timer.Cost},
             {Key::TotalTime, timer.TotalTime},
             {Key::RemainingTime, timer.RemainingTime}}};
  });
  source.Report<UnlockRealizeAnalyticEvent>([](auto& unlock) -> AnalyticsEvent {
    return {unlock.EventName, Beside::Nothing, {{Key::ProgressionID, unlock.ProgressionId}}};
  });
  source.Report<DeckInteractionAnalyticEvent>([](auto& step) -> AnalyticsEvent {
    return {step.EventName,
            Beside::Nothing,
            {{Key::Content, step.Content}, {Key::State, step.State}, {Key::ScreenSequenceID, step.ScreenSequenceID}}};
  });
  source.Report<DecorationUsageEvent>([](auto& usage) -> AnalyticsEvent {
    return {"Progression_Decoration_Usage",
            Beside::Nothing,
            {{Key::Content, usage.Content},
             {Key::Cost, usage.Cost},
             {Key::State, usage.State},
             {Key::ScreenSequenceID, usage.ScreenSequenceID}}};
  });
}

void ReportBoostsAndVisitors(AnalyticsSource& source) {
  source.Report<BoostStateChangeAnalyticsEvent>([](auto& boost) -> AnalyticsEvent {
    return {boost.EventName,
            Beside::CurrencyAndWorldId,
            {{Key::BoostCount, toText(boost.TotalBoostCount) + "-" + toText(boost.ID)},
             {Key::Cost, boost.Cost},
             {Key::State, boost.State},
             {Key::Content, boost.Content},
             {Key::ScreenSequenceID, boost.ScreenSequenceID}}};
  });
  source.Report<ManagerActivatedEvent>([](auto& manager) -> AnalyticsEvent {
    return {"Progression_Manager_Activated", Beside::WorldId, {{Key::Content, manager.Content}}};
  });
  source.Report<RatCatchEvent>([](auto& mouse) -> AnalyticsEvent {
    return {"Progression_Mouse_Catch",
            Beside::WorldId,
            {{Key::Multiplier, mouse.Multiplier}, {Key::State, mouse.State}, {Key::RewardAmount, mouse.RewardAmount}}};
  });
  source.Report<RestaurantInspectorAnalyticsEvent>([](auto& inspector) -> AnalyticsEvent {
    return {"Progression_Inspector_Activated",
            Beside::WorldId,
            {{Key::State, inspector.State}, {Key::Cost, inspector.Cost}}};
  });
}

void ReportRewards(AnalyticsSource& source) {
  source.Report<OfflineEarningInfoAnalyticsEvent>([](auto& earning) -> AnalyticsEvent {
    return {earning.EventName,
            Beside::CurrencyAndWorldId,
            {{Key::Amount, earning.Amount}, {Key::State, earning.State}, {Key::Time, earning.Time}}};
  });
  source.Report<LevelRewardCollected>([](auto& reward) -> AnalyticsEvent {
    return {
        reward.EventName, Beside::CurrencyAndWorldId, {{Key::CollectionType, reward.Type}, {Key::Value, reward.Value}}};
  });
  source.Report<MissionInfoAnalyticsEvent>([](auto& mission) -> AnalyticsEvent {
    return {mission.EventName,
            Beside::Nothing,
            {{Key::GroupID, mission.GroupId},
             {Key::State, mission.State},
             {Key::ScreenSequenceID, mission.ScreenSequenceID},
             {Key::PrestigePoint, mission.PrestigePoint},
             {Key::ProgressionID, mission.ProgressionID}}};
  });
  source.Report<DailyLoginEvent>([](auto& login) -> AnalyticsEvent {
    return {"Progression_DailyLogin_Claimed", Beside::WorldId, {{Key::Content, login.Content}}};
  });
  source.Report<LiveOpsAnalyticsEvent>([](auto& rush) -> AnalyticsEvent {
    return {"Progression_Liveops_Activated",
            Beside::CurrencyAndWorldId,
            {{Key::State, rush.State}, {Key::Content, rush.Content}}};
  });
  source.Report<LiveOpsRewardAnalyticsEvent>([](auto& reward) -> AnalyticsEvent {
    return {"Progression_Liveops_RewardCollected",
            Beside::CurrencyAndWorldId,
            {{Key::Threshold, reward.Threshold}, {Key::Content, reward.Content}}};
  });
}

void ReportShop(AnalyticsSource& source) {
  source.Report<ShopPurchaseHappenedEvent>([](auto& purchase) -> AnalyticsEvent {
    return {"Progression_Shop_Purchase",
            Beside::Nothing,
            {{Key::Content, purchase.Content}, {Key::Cost, purchase.Cost}, {Key::PurchaseType, purchase.PurchaseType}}};
  });
  source.Report<ShopOfferProgressionEvent>([](auto& offer) -> AnalyticsEvent {
    return {"Progression_Shop_Offer",
            Beside::WorldId,
            {{Key::Identifier, offer.Identifier},
             {Key::State, offer.State},
             {Key::ShopProductType, offer.OfferType},
             {Key::PriceType, offer.IsDiscounted ? 0 : 1},
             {Key::Cost, offer.Cost},
             {Key::PurchaseType, offer.PurchaseType}}};
  });
  source.Report<ShopFreeItemClaimedAnalyticsEvent>([](auto& item) -> AnalyticsEvent {
    return {"Progression_Shop_FreeClaim",
            Beside::CurrencyAndWorldId,
            {{Key::Content, item.Content},
             {Key::State, item.State},
             {Key::Index, item.Index},
             {Key::GetAmount, item.GetAmount},
             {Key::PayAmount, item.PaidAmount}}};
  });
}

void ReportScreens(AnalyticsSource& source) {
  source.Report<UIOpenAnalyticsEvent>([](auto& opening) -> AnalyticsEvent {
    return {opening.EventName,
            Beside::Nothing,
            {{Key::Content, opening.Content},
             {Key::OpenType, opening.OpenType},
             {Key::ScreenSequenceID, opening.ScreenSequenceID}}};
  });
  source.Report<UIClickAnalyticsEvent>([](auto& click) -> AnalyticsEvent {
    return {click.EventName,
            Beside::Nothing,
            {{Key::Content, click.Content}, {Key::ScreenSequenceID, click.ScreenSequenceID}}};
  });
  source.Report<UICloseAnalyticsEvent>([](auto& closing) -> AnalyticsEvent {
    return {closing.EventName,
            Beside::Currency,
            {{Key::Summary, closing.Content},
             {Key::ClosedType, closing.CloseType},
             {Key::ScreenSequenceID, closing.ScreenSequenceID},
             {Key::ScreenOpenTimeInterval, closing.ScreenOpenTimeInterval}}};
  });
}

void ReportSettings(AnalyticsSource& source) {
  source.Report<UserDataDeleteAnalyticsEvent>(
      [](auto&) -> AnalyticsEvent { return {"Player_User_Delete", Beside::CurrencyAndWorldId}; });
  source.Report<SocialMediaFollowAnalyticEvent>([](auto& follow) -> AnalyticsEvent {
    return {"Player_Follow_Click", Beside::WorldId, {{Key::Content, follow.Content}}};
  });
}

}  // namespace

void ReportWorldSignals(AnalyticsSource& source) {
  ReportPurchases(source);
  ReportBoostsAndVisitors(source);
  ReportRewards(source);
  ReportShop(source);
  ReportScreens(source);
  ReportSettings(source);
}

}  // namespace ladle::world
