/*
 * Shows a notice with a countdown for each running boost. The system listens for the active state
 * of six boosts and passes start and end to the view beside it, with the boost's name as the key.
 * The view keeps one notice per key, which it makes, refreshes or lets go. Each notice then counts
 * down by itself in update(), from an end time fixed when its duration was set.
 */
#include <cmath>
#include <map>

#include "engine/prefab/prefabs.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "game/boosts/offers/boost_listening.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/presentation/widgets/fill_bar.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "kernel/class.hpp"
#include "kernel/loop.hpp"
#include "kernel/text.hpp"

/// The notices of the head-up display that tell which boosts are running.
namespace ladle::world::inline ui {

/// An icon in a ring that empties, and the time that is left.
class ActiveBoostNotificationItemUI final : public Component {
 public:
  void SetImage(const std::string& address) { icon_->SetIcon(address); }
  /// Without one it shows no time, and its ring stays full.
  void SetDuration(std::optional<float> duration) {
    time_->setActive(duration.has_value());
    if (!duration) return;
    // Keeping the end and not a remainder means that frame times are not added up, and a refresh
    // simply moves the end.
    end_ = Now() + *duration;
    // At least 1, so that a duration of zero does not give the ring an empty range. 90.5 seconds
    // give 9050.
    fillCircle_->SetMaxValue(std::max(1, Hundredths(*duration)));
    fillCircle_->SetValue(Hundredths(*duration), {.forceInstant = true});
    AdjustTime(*duration);
  }
  void OnVisibilityChanged(bool isDecorating) { closeObject_->setActive(!isDecorating); }
  void Exit() {
    // The object lives just as long as its animation takes.
    PopOut(object(), destructTimerAfterExit_);
    object().destroyAfter(destructTimerAfterExit_);
  }

 private:
  DESCRIBED(ActiveBoostNotificationItemUI);
  static double Now() { return Loop::current().clock().time(); }
  // Rounded up, so the ring is not empty while time is left: 0.004 seconds still give 1.
  static int Hundredths(double seconds) { return saturate<int>(std::ceil(seconds * 100)); }
  void update() override {
    // A notice that never had a duration has no end_ and is left alone.
    if (end_) AdjustTime(std::max(0.0, *end_ - Now()));
  }
  void AdjustTime(double timeLeft) {
    int whole = saturate<int>(timeLeft);
    // Ring and text change only with the whole second. At 12.7 seconds left the ring gets 1270 and
    // the text 12 seconds; at 12.3 nothing happens, and the next change comes below 12.
    if (std::exchange(shown_, whole) == whole) return;
    time_->setActive(whole > 0);  // less than a second has no text
    fillCircle_->SetValue(Hundredths(timeLeft));
    remainingDurationText_->setText(times_->ConvertToString(std::chrono::seconds(whole)));
  }

  Ref<zeph::AssetIcon> icon_;
  Ref<FillBar> fillCircle_;
  Ref<Label> remainingDurationText_;
  Ref<Object> time_, closeObject_;
  float destructTimerAfterExit_ = 0.2f;

  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  std::optional<double> end_;  // game time
  // No time left gives -1, so the first call of AdjustTime gets through.
  int shown_ = -1;
  WANTS(ActiveBoostNotificationItemUI, times_);
};
FIELDS(ActiveBoostNotificationItemUI, icon_, fillCircle_, remainingDurationText_, time_, closeObject_,
       destructTimerAfterExit_)

/// Makes the notices as its neighbours: the newest right before itself.
class ActiveBoostNotificationsViewUI final : public Component {
 public:
  void SpawnOrRefreshNotification(const std::string& key, std::optional<float> duration, const std::string& icon) {
    if (isEnding()) return;
    // A new key gets an empty Ref here, and the Ref of a destroyed notice is empty too; both lead
    // to a new notice.
    Ref<ActiveBoostNotificationItemUI>& item = spawned_[key];
    if (!item) {
      Object& made = prefabs_->make(notice_, scene(), object().parent(), [&key](Object& it) { it.setName(key); });
      // Taking the view's own index pushes the view back by one: with the view at 2, the notice
      // gets 2 and the view 3, where the next notice will go.
      made.setSiblingIndex(object().siblingIndex());
      made.setLocalScale({0.4f, 0.4f, 1});
      PopIn(made);
      item = made.get<ActiveBoostNotificationItemUI>();
      item->SetImage(icon);
      // The subscription reports only changes, so a notice made while decorating has to be told
      // the mode.
      item->OnVisibilityChanged(decorationMode_->Visibility());
    }
    item->SetDuration(duration);
  }
  void CloseNotification(const std::string& key) {
    // The entry is taken out before the notice has popped out, so a boost that starts again
    // meanwhile gets a new one. An unknown key does nothing.
    if (auto notice = spawned_.extract(key); notice && notice.mapped()) notice.mapped()->Exit();
  }

 private:
  DESCRIBED(ActiveBoostNotificationsViewUI);
  void started() override {
    decorating_ = decorationMode_->RegisterToVisibilityChange([this](bool isDecorating) {
      for (auto& [key, item] : spawned_)
        if (item) item->OnVisibilityChanged(isDecorating);
    });
  }

  std::string notice_;  // a prefab
  Prefabs* prefabs_ = nullptr;
  IDecorationMode* decorationMode_ = nullptr;
  std::map<std::string, Ref<ActiveBoostNotificationItemUI>> spawned_;
  Subscription decorating_;
  WANTS(ActiveBoostNotificationsViewUI, prefabs_, decorationMode_);
};
FIELDS(ActiveBoostNotificationsViewUI, notice_)

/// Gives the view beside it a notice for as long as a boost is active. That of a delivery has no time.
class ActiveBoostNotificationsSystem final : public Component {
  DESCRIBED(ActiveBoostNotificationsSystem);
  void started() override {
    const BoostNotificationIconAddresses& icons = boosts_->ActiveIcons();
    // Boosts that are not named here get no notice.
    Follow(BoostId::CookBoost, icons.cookBoostIconAddress);
    Follow(BoostId::CutterBoost, icons.cutterBoostIconAddress);
    Follow(BoostId::JukeboxBoost, icons.jukeboxBoostIconAddress);
    Follow(BoostId::GourmetBoost, icons.gourmetBoostIconAddress);
    Follow(BoostId::ProductSaleBoost, icons.productSaleBoostIconAddress);
    Follow(BoostId::DeliveryBoost, icons.deliveryBoostIconAddress);
  }
  void Follow(BoostId id, const std::string& icon) {
    Ref<ActiveBoostNotificationsViewUI> view = object().get<ActiveBoostNotificationsViewUI>();
    std::string key(enumName(id));
    // Key, icon and view are captured as copies because the listeners outlive this call. The view
    // is a Ref, so a missing or destroyed one is noticed.
    auto started = [=](auto, const IBoostData& data) {
      auto duration = id == BoostId::DeliveryBoost ? std::nullopt : std::optional(data.BoostDuration);
      if (view) view->SpawnOrRefreshNotification(key, duration, icon);
    };
    auto ended = [=](auto, auto&) {
      if (view) view->CloseNotification(key);
    };
    // The key depends on the kind of boost alone, so a start while its notice is still there
    // refreshes the time and makes no second one.
    registered_ += ListenToBoost(*registrator_, id, {BoostStateEnum::BoostActive}, {started, ended});
  }

  const BoostContextAccessor* boosts_ = nullptr;
  IBoostRegistrator* registrator_ = nullptr;
  Subscriptions registered_;
  WANTS(ActiveBoostNotificationsSystem, boosts_, registrator_);
};
FIELDS(ActiveBoostNotificationsSystem)

}  // namespace ladle::world::inline ui
