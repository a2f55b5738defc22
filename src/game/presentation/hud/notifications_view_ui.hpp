#pragma once
#include <map>
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/audio/forward.hpp"
#include "foundation/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"
#include "kernel/task.hpp"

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

}  // namespace ladle::world::inline ui
