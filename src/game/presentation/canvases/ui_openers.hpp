#pragma once
#include <string>

#include "engine/scene/component.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"

namespace ladle::world {
class IWorldCompletion;
inline namespace events {
enum class OpenTrigger;
}
}  // namespace ladle::world

namespace ladle::world::inline ui {

/// For a popup whose price the player cannot pay. It is still there when he has bought what he lacks.
void OpenShopOverPopup(IUICanvasManager& canvases, const CanvasUIsAccessor& screens, SignalBus& signals,
                       const std::string& currency);

/// Base of what opens screens when it is pressed.
class UIOpenerMono : public Component {
 protected:
  DESCRIBED(UIOpenerMono);
  void OpenUI(const std::string& identifier) { canvasManager_->RequestCanvas(identifier); }
  template <class T>
  void OpenUI(const std::string& identifier, T data) {
    canvasManager_->RequestCanvas(identifier, std::move(data));
  }

  IUICanvasManager* canvasManager_ = nullptr;
  const CanvasUIsAccessor* canvasAccessor_ = nullptr;
  WANTS(UIOpenerMono, canvasManager_, canvasAccessor_);
};

/// What the buttons of the head-up display call, and those of other screens that lead to the same places.
class UIOpenerButton final : public UIOpenerMono {
 public:
  /// Any screen that is opened without data: `"call": {"target": "/", "method": "Open", "with": "Stock"}`.
  void Open(std::string identifier) { OpenUI(identifier); }

  void OpenMenuUI();
  void OpenLastProductLine();
  /// At the section of that currency.
  void OpenShopUI(std::string currency);
  void OpenShopUIFromManager(std::string currency);
  void OpenWorldsUI();
  /// Only until the world's reward is claimed.
  void OpenNewWorldPopupUI();
  void OpenAccountUI();
  void OpenLeaderboard();
  void OpenIntroPopupUI();
  void PromptConnectToInternet();

 private:
  DESCRIBED(UIOpenerButton);
  void OpenShop(std::string currency, OpenTrigger trigger);

  bool openShopByHire_ = false;
  SignalBus* signals_ = nullptr;
  const IWorldCompletion* completion_ = nullptr;
  WANTS(UIOpenerButton, signals_, maybe(completion_));
};

}  // namespace ladle::world::inline ui
