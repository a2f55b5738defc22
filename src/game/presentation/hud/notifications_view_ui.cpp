#include <map>
#include <string>

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/need.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "kernel/class.hpp"
#include "kernel/clock.hpp"
#include "kernel/describe.hpp"
#include "kernel/loop.hpp"
#include "kernel/signals.hpp"
#include "kernel/task.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

/// One toast of the kitchen.
class NotificationItemUI final : public Component {
 public:
  /// Says that it is lacking, and offers the way to its line.
  void SetIngredient(const std::string& identifier);
  void SetMessage(std::string key);
  void OnVisibilityChanged(bool isInterfaceVisible);
  void GoToNotification();

 private:
  DESCRIBED(NotificationItemUI);
  Ref<zeph::AssetIcon> icon_;
  Ref<Label> text_;
  Ref<Object> tile_, goToButton_;
  Ref<Object> closeObject_;  // covers it while the player decorates

  ProductContextAccessor* products_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  std::string ingredientIdentifier_;
  WANTS(NotificationItemUI, products_, canvases_, screens_);
};

/// The kitchen's toasts, as its children. One that is raised again only stays longer.
class NotificationsViewUI final : public Component {
  struct Toast {
    Ref<NotificationItemUI> item;
    double end = 0;  // game time
  };
  DESCRIBED(NotificationsViewUI);
  void started() override;
  /// Stays for so many seconds from now. Answers a new one, to be filled in.
  NotificationItemUI* SpawnOrRefreshNotification(const std::string& key, float time);
  Task<> Expire(std::string key);

  std::string toast_;  // a prefab
  float defaultTime_ = 4;
  Ref<zeph::ZephAudioPlayer> audioPlayer_;

  SignalBus* signals_ = nullptr;
  Prefabs* prefabs_ = nullptr;
  IDecorationMode* decorationMode_ = nullptr;
  std::map<std::string, Toast> spawned_;
  Subscriptions listening_;
  WANTS(NotificationsViewUI, signals_, prefabs_, decorationMode_);
};

FIELDS(NotificationItemUI, icon_, text_, tile_, goToButton_, closeObject_)
METHODS(NotificationItemUI, GoToNotification)
FIELDS(NotificationsViewUI, toast_, defaultTime_, audioPlayer_)

// A toast

void NotificationItemUI::SetIngredient(const std::string& identifier) {
  const ProductAccessor& product = products_->Get(identifier);
  ingredientIdentifier_ = identifier;
  icon_->SetIcon(product.IconAddress());
  text_->setArguments({}, {{"what", "World/" + product.ProductName()}});
  if (goToButton_) goToButton_->setActive(!product.ReachedMaxUpgrade());  // else the pantry can't help
}

void NotificationItemUI::SetMessage(std::string key) {
  tile_->setActive(false);
  if (goToButton_) goToButton_->setActive(false);
  text_->setKey(std::move(key));
}

void NotificationItemUI::OnVisibilityChanged(bool isInterfaceVisible) {
  closeObject_->setActive(!isInterfaceVisible);
}

void NotificationItemUI::GoToNotification() {
  if (ingredientIdentifier_.empty()) return;
  const std::string& line = products_->Get(ingredientIdentifier_).BelongingProductLine();
  canvases_->RequestCanvas(screens_->ProductLineUIIdentifier(),
                           ProductLineContextData{line, "Notification", ingredientIdentifier_});
}

// All of them

void NotificationsViewUI::started() {
  listening_ += signals_->on<NotEnoughIngredientEvent>([this](const NotEnoughIngredientEvent& event) {
    if (auto* toast = SpawnOrRefreshNotification("notEnoughIngredients_" + event.IngredientIdentifier, defaultTime_))
      toast->SetIngredient(event.IngredientIdentifier);
  });
  // His table may be out of view, and his offer has no side button.
  listening_ += signals_->on<GourmetOfferedEvent>([this] {
    if (auto* toast = SpawnOrRefreshNotification("gourmet", 3 * defaultTime_)) toast->SetMessage("Common/gourmetWaits");
  });
  listening_ += signals_->on<GourmetOfferAcceptedEvent>([this] {
    if (auto toast = spawned_.find("gourmet"); toast != spawned_.end()) toast->second.end = 0;
  });
  listening_ += decorationMode_->RegisterToVisibilityChange([this](bool isDecorating) {
    for (auto& [key, toast] : spawned_)
      if (toast.item) toast.item->OnVisibilityChanged(!isDecorating);
  });
}

NotificationItemUI* NotificationsViewUI::SpawnOrRefreshNotification(const std::string& key, float time) {
  if (isEnding()) return nullptr;
  auto [place, isNew] = spawned_.try_emplace(key);
  place->second.end = Loop::current().clock().time() + time;
  if (!isNew) return nullptr;
  Object& made = prefabs_->make(toast_, scene(), &object(), [&key](Object& toast) { toast.setName(key); });
  Ref<NotificationItemUI> item = place->second.item = made.get<NotificationItemUI>();
  Expire(key).forget();
  item->OnVisibilityChanged(!decorationMode_->Visibility());
  made.setLocalScale({0.6f, 0.6f, 1});
  PopIn(made).onComplete([&made] { need<CanvasGroup>(made).setBlocksTouches(true); });
  if (audioPlayer_) audioPlayer_->Play();
  return item.get();
}

Task<> NotificationsViewUI::Expire(std::string key) {
  const Toast& toast = spawned_.at(key);
  co_await nextFrameWhen([&toast] { return Loop::current().clock().time() >= toast.end; });
  if (toast.item) {
    constexpr double leaving = 0.14;
    need<CanvasGroup>(toast.item->object()).setBlocksTouches(false);
    PopOut(toast.item->object(), leaving);
    toast.item->object().destroyAfter(leaving);
  }
  spawned_.erase(key);
}

}  // namespace ladle::world::inline ui
