#include "game/presentation/canvases/ui_openers.hpp"

#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/world_core/interfaces/world_completion.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

void OpenShopOverPopup(IUICanvasManager& canvases, const CanvasUIsAccessor& screens, SignalBus& signals,
                       const std::string& currency) {
  ShopUIData data{"Footer", currency, OpenTrigger::InstantUpgrade};
  data.IsAdditive = true;  // or the goods would be shown in the popup's place
  canvases.RequestCanvas(screens.ShopUIIdentifier(), data, CanvasOpenType::Additive);
  if (!canvases.IsCanvasOpen(screens.ShopUIIdentifier())) signals.fire(NoInternetPromptRequiredEvent{});
}

FIELDS(UIOpenerMono)
FIELDS_OF(UIOpenerButton, UIOpenerMono, openShopByHire_)
METHODS(UIOpenerButton, Open, OpenMenuUI, OpenLastProductLine, OpenShopUI, OpenShopUIFromManager, OpenWorldsUI,
        OpenNewWorldPopupUI, OpenAccountUI, OpenLeaderboard, OpenIntroPopupUI, PromptConnectToInternet)

void UIOpenerButton::OpenMenuUI() {
  OpenUI(canvasAccessor_->MenuUIIdentifier(), RecipeContextUIData{"Footer"});
}

void UIOpenerButton::OpenLastProductLine() {
  OpenUI(canvasAccessor_->ProductLineUIIdentifier(), ProductLineContextData{.OpenType = "Footer"});
}

void UIOpenerButton::OpenShopUI(std::string currency) {
  OpenShop(std::move(currency), OpenTrigger::ShopUIButton);
}

void UIOpenerButton::OpenShopUIFromManager(std::string currency) {
  OpenShop(std::move(currency), OpenTrigger::Manager);
}

void UIOpenerButton::OpenShop(std::string currency, OpenTrigger trigger) {
  canvasManager_->CloseAllCanvases(true);
  OpenUI(canvasAccessor_->ShopUIIdentifier(), ShopUIData{"Footer", std::move(currency), trigger, openShopByHire_});
}

void UIOpenerButton::OpenWorldsUI() {
  canvasManager_->CloseAllCanvases(true);
  OpenUI(canvasAccessor_->WorldsUIIdentifier(), SagaMapContextData{std::string(enumName(CanvasOpenType::ClearStack))});
}

void UIOpenerButton::OpenNewWorldPopupUI() {
  if (!completion_ || !completion_->IsWorldCompleteRewardClaimed()) OpenUI(canvasAccessor_->NewWorldUIIdentifier());
}

void UIOpenerButton::OpenAccountUI() {
  OpenUI(canvasAccessor_->AccountUIIdentifier());
}

void UIOpenerButton::OpenLeaderboard() {
  OpenUI(canvasAccessor_->LeaderboardUIIdentifier());
}

void UIOpenerButton::OpenIntroPopupUI() {
  OpenUI(canvasAccessor_->WorldIntroUIIdentifier());
}

void UIOpenerButton::PromptConnectToInternet() {
  signals_->fire(NoInternetPromptRequiredEvent{});
}

}  // namespace ladle::world::inline ui
