#pragma once
#include <memory>
#include <string>
#include <vector>

#include "game/economy/forward.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/canvases/scrollable_holder.hpp"
#include "game/presentation/flights/forward.hpp"
#include "game/screens/recipes/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/injection/factory.hpp"

namespace ladle {
class Toggle;
namespace zeph::inline state_machine {
class IZephStateMachine;
}
}  // namespace ladle

namespace ladle::world::inline ui {

class HCSpendUI;
class RecipeThresholdRewardFlightSystem;

/// The recipe menu: a row for each recipe, and below them the deck. While it is closed it listens to nothing.
///
/// Putting a recipe on the deck: its row calls FoodClicked(), turns over and changes the mode to UseClicked; the deck
/// takes the player's choice and calls StartFlight(); just before the dish lands, ReplaceClicked changes the save.
class RecipeContextViewUI final : public UICanvasBase<RecipeContextUIData> {
 public:
  INJECT(RecipeContextViewUI,
         (RecipeContextAccessor & recipes, ProductContextAccessor& products, MenuDeckAccessor& deck,
          Factory<zeph::IZephStateMachine> machines, Preferences& preferences, StringTables& texts));
  RecipeContextViewUI();
  ~RecipeContextViewUI() override;

  // For its rows and its deck
  using CanvasUI::ScreenSequenceID;
  RecipeContextViewStateMachine& StateMachine() const { return *stateMachine_; }
  HCSpendUI& GemDialog() const;
  void ScrollTo(const std::string& identifier, float duration);
  /// Of all dishes, as with another mix on the deck.
  void PricesChanged();

  /// The row whose recipe waits for a slot, if any.
  SingleFoodUI* FoodInUse() const;
  /// Lets this row's recipe wait. False while another does.
  bool FoodClicked(SingleFoodUI& row);
  /// The slot is chosen: there is no way back.
  void FreezeInteractions();
  Task<> StartFlight(Ref<Rectangle> endTarget, std::string recipeToReplace, CancelToken token);
  /// No recipe waits any longer, and the deck stays as it is.
  void CancelReplacement();

  // For its buttons
  void CancelReplacementClicked();
  void ChangeDeckState();

 private:
  DESCRIBED(RecipeContextViewUI);
  void OnAwake() override;
  void OnUIOpened(const RecipeContextUIData& data) override;
  void OnUIClosed(bool closedByFullscreen) override;
  RecipeContextUIData Sample() override { return {"Footer"}; }

  void FillList();
  void SetCategories();
  void SetUnlockedCountText();
  void SetUpMaxToggle();
  void MaxUpgradeTogglePressed(bool maxUpgrade);
  void ScrollToWhatMatters(const std::string& identifier);
  void ScrollToRow(int index, float duration);
  Task<> SwitchToRecipeToDeckState(std::string identifier, CancelToken token);
  void ShowChoice(bool isShown);
  void EndUse();

  Ref<MenuListAdapter> menuListAdapter_;
  Ref<MenuDeckUI> menuDeckUI_;
  Ref<RecipeThresholdRewardFlightSystem> thresholdFlights_;
  Ref<HCSpendUI> hcSpendUI_;
  Ref<Label> unlockedCountText_, categoriesText_;
  Ref<Toggle> toggle_;
  Ref<CanvasGroup> deckUsageStateBackGround_;
  Ref<Button> cancelReplacementButton_;
  Ref<Object> deckButton_;
  Ref<FlightMono> flightMono_;
  float scrollOffset_ = 0.45f, scrollPivot_ = 0.5f, timeBeforeReach_ = 0.04f;

  RecipeContextAccessor* recipes_ = nullptr;
  ProductContextAccessor* products_ = nullptr;
  Preferences* preferences_ = nullptr;
  StringTables* texts_ = nullptr;
  std::unique_ptr<RecipeContextViewStateMachine> stateMachine_;
  std::vector<Owned<RecipeUIDataConstructor>> uiDataConstructors_;  // in the order of the content
  ScrollHistoryHolder scrollHistory_;
  Ref<SingleFoodUI> foodInUse_;
  Subscriptions listening_;
};

}  // namespace ladle::world::inline ui
