#include "engine/content/content.hpp"
#include "engine/device/device.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/data/support_settings.hpp"
#include "game/online/analytics_accessor.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

/// The links to the game's pages. The first that a player opens pays him gems.
class FollowUsView final : public Component {
 public:
  INJECT(FollowUsView, (AnalyticsAccessor & analytics, EconomyContextAccessor& economy,
                        CurrencyDefinitionAccessor& currencies, Content& content, Device& device, SignalBus& signals)) {
    analytics_ = &analytics;
    economy_ = &economy;
    currencies_ = &currencies;
    if (auto written = content.get<SupportSettings>("support.json")) support_ = *written;
    device_ = &device;
    signals_ = &signals;
  }

  void OpenInstagram() { Open(support_.instagramUrl, "Instagram"); }
  void OpenFacebook() { Open(support_.facebookUrl, "Facebook"); }
  void OpenTiktok() { Open(support_.tiktokUrl, "Tiktok"); }

 private:
  DESCRIBED(FollowUsView);
  static constexpr int reward = 30;

  void enabled() override { Refresh(); }

  void Refresh() {
    rewardText_->setText("+" + toText(reward));
    rewardImage_->setActive(!analytics_->FollowUsRewardClaimed());
    claimedImage_->setActive(analytics_->FollowUsRewardClaimed());
  }

  void Open(const std::string& address, std::string network) {
    device_->open(address);
    signals_->fire(SocialMediaFollowAnalyticEvent{std::move(network)});
    if (analytics_->FollowUsRewardClaimed()) return;
    analytics_->FollowUsClicked();  // first: the payment may lead to a save
    const std::string& gems = currencies_->GetDefinedCurrency(DefinedCurrency::HardCurrency);
    economy_->Get(gems).AddCurrency(reward);
    flights_->QueueFlight(gems, reward);
    Refresh();
  }

  Ref<Object> rewardImage_, claimedImage_;
  Ref<Label> rewardText_;
  Ref<SingleFlightManager> flights_;

  AnalyticsAccessor* analytics_ = nullptr;
  EconomyContextAccessor* economy_ = nullptr;
  CurrencyDefinitionAccessor* currencies_ = nullptr;
  SupportSettings support_;
  Device* device_ = nullptr;
  SignalBus* signals_ = nullptr;
};

FIELDS(FollowUsView, rewardImage_, claimedImage_, rewardText_, flights_)
METHODS(FollowUsView, OpenInstagram, OpenFacebook, OpenTiktok)

}  // namespace ladle::world::inline ui
