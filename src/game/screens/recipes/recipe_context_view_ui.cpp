/*
 * Runs the recipe menu: it fills the list and its texts on opening, keeps them current through
 * subscriptions that last while it is open, and guides a recipe from its row to the deck. Each
 * recipe has a data constructor at the same index as its row, and new data flows from there into
 * the list. foodInUse_ names the row that waits for a slot, and most of the deck's steps depend on
 * it; the mode itself is kept by the state machine. FoodClicked() sets it, and EndUse() clears it
 * after a flight, a cancellation, or on opening and closing.
 */
#include "game/screens/recipes/recipe_context_view_ui.hpp"

#include <algorithm>
#include <set>

#include "engine/device/preferences.hpp"
#include "engine/device/string_tables.hpp"
#include "engine/motion/object_tweens.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/recycling_list.hpp"
#include "foundation/logging/logger.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/presentation/cells/hc_spend_ui.hpp"
#include "game/presentation/flights/flight_mono.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/screens/recipes/max_toggle.hpp"
#include "game/screens/recipes/menu_deck_ui.hpp"
#include "game/screens/recipes/menu_food_icon.hpp"
#include "game/screens/recipes/menu_list_adapter.hpp"
#include "game/screens/recipes/menu_state_machine.hpp"
#include "game/screens/recipes/single_food_ui.hpp"
#include "game/screens/recipes/threshold_reward_flights.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS_OF(RecipeContextViewUI, CanvasUI, menuListAdapter_, menuDeckUI_, thresholdFlights_, hcSpendUI_,
          unlockedCountText_, categoriesText_, toggle_, deckUsageStateBackGround_, cancelReplacementButton_,
          deckButton_, flightMono_, scrollOffset_, scrollPivot_, timeBeforeReach_)
METHODS(RecipeContextViewUI, CancelReplacementClicked, ChangeDeckState)

constexpr float openingScrollSeconds = 1;

// Defined here, where the state machine's type is complete: the unique_ptr needs that to destroy
// it.
RecipeContextViewUI::RecipeContextViewUI() = default;
RecipeContextViewUI::~RecipeContextViewUI() = default;

void RecipeContextViewUI::Inject(RecipeContextAccessor& recipes, ProductContextAccessor& products,
                                 MenuDeckAccessor& deck, Factory<zeph::IZephStateMachine> machines,
                                 Preferences& preferences, StringTables& texts) {
  recipes_ = &recipes;
  products_ = &products;
  preferences_ = &preferences;
  texts_ = &texts;
  stateMachine_ = std::make_unique<RecipeContextViewStateMachine>(machines, deck, Signals(), Logger(),
                                                                  [this](bool isShown) { ShowChoice(isShown); });
}

// Recipes are taken by index until one is not valid, so position i is the same recipe in the
// accessor, in uiDataConstructors_ and in the list. The callbacks rely on that when they update
// row i.
void RecipeContextViewUI::OnAwake() {
  for (int i = 0; recipes_->IsRecipeIndexValid(i); ++i)
    uiDataConstructors_.push_back(makeOwned<RecipeUIDataConstructor>(
        recipes_->Get(i), *products_, [this, i](const RecipeUIData& data) { menuListAdapter_->UpdateItem(i, data); }));
  menuListAdapter_->Setup();
  listening_ += hcSpendUI_->RequestClose().add([this] { RequestClose(); });
  listening_ += toggle_->changed().add([this](bool isOn) { MaxUpgradeTogglePressed(isOn); });
}

HCSpendUI& RecipeContextViewUI::GemDialog() const {
  return *hcSpendUI_;
}

// Opening and closing

void RecipeContextViewUI::OnUIOpened(const RecipeContextUIData& data) {
  EndUse();
  stateMachine_->StartStateMachine(ScreenSequenceID());
  // Initial has no entry function that would do this, so the choice is put away by hand.
  ShowChoice(false);
  // Comes before FillList(), so that SetItems() stamps the fresh items with the stored setting.
  SetUpMaxToggle();
  FillList();
  menuDeckUI_->Setup();
  // Needs FillList() to have run, since the colours come from the data fetched there.
  SetCategories();
  SetUnlockedCountText();
  ScrollToWhatMatters(data.RecipeIdentifier);

  for (auto& constructor : uiDataConstructors_) whileOpen_ += constructor->RegisterToEvents();
  thresholdFlights_->Follow(whileOpen_);
  whileOpen_ += Signals().on<RecipeUnlockedEvent>([this] {
    SetUnlockedCountText();
    menuDeckUI_->SetSynergyInformation();  // the mix counts from some number of recipes on
  });
  whileOpen_ += Signals().on<RecipePurchasedEvent>([this] { menuListAdapter_->List().refresh(); });  // its timer
  whileOpen_ += Signals().on<RecipeToDeckRequested>([this](const RecipeToDeckRequested& request) {
    SwitchToRecipeToDeckState(request.RecipeIdentifier, CloseCancellationToken()).forget();
  });
}

// The scroll position is kept for ScrollToWhatMatters() at the next opening. A recipe still
// waiting is dropped without a change to the deck.
void RecipeContextViewUI::OnUIClosed(bool) {
  scrollHistory_ = menuListAdapter_->History();
  EndUse();
  hcSpendUI_->CloseUI();
  menuDeckUI_->Exit();
  stateMachine_->StopStateMachine();
}

void RecipeContextViewUI::FillList() {
  std::vector<RecipeUIData> items;
  for (auto& constructor : uiDataConstructors_) {
    constructor->FetchData();
    items.push_back(constructor->Data());
  }
  menuListAdapter_->SetItems(std::move(items));
}

void RecipeContextViewUI::PricesChanged() {
  for (auto& constructor : uiDataConstructors_) constructor->SendData();
}

// Names each category once, in the order of the recipes and in the colour of its first recipe. The
// set only tells which were named; its own sorting does not reach the text.
void RecipeContextViewUI::SetCategories() {
  std::set<std::string> named;
  std::string line;
  for (std::size_t i = 0; i < uiDataConstructors_.size(); ++i) {
    const std::string& category = recipes_->Get(int(i)).RecipeCategory();
    if (!named.insert(category).second) continue;
    if (!line.empty()) line += texts_->text("Recipes", "comma");
    line += "<color=" + InkOf(uiDataConstructors_[i]->Data().RecipeColor).text() + ">" +
            texts_->text("Recipes", category) + "</color>";
  }
  categoriesText_->setArguments({{"categories", line}});
}

void RecipeContextViewUI::SetUnlockedCountText() {
  unlockedCountText_->setText(std::to_string(recipes_->GetUnlockedRecipeAmount()) + "/" +
                              std::to_string(uiDataConstructors_.size()));
}

// Buying many levels at once

void RecipeContextViewUI::SetUpMaxToggle() {
  if (!preferences_->has(MaxToggleKey)) preferences_->set(MaxToggleKey, 0);
  toggle_->setQuietly(preferences_->integer(MaxToggleKey) == 1);
  // The list is told directly rather than through MaxUpgradeTogglePressed(), which would also
  // report a click.
  menuListAdapter_->SetMaxUpgrade(toggle_->isOn());
}

void RecipeContextViewUI::MaxUpgradeTogglePressed(bool maxUpgrade) {
  Signals().fire(UIClickAnalyticsEvent{"Visual_ClickUI_MaxButton", maxUpgrade ? "on" : "off", ScreenSequenceID()});
  preferences_->set(MaxToggleKey, maxUpgrade ? 1 : 0);
  menuListAdapter_->SetMaxUpgrade(maxUpgrade);
}

// Scrolling

/// To the recipe that was asked for; else to one that can be unlocked now; else to where the player was; else to the
/// next one to unlock.
void RecipeContextViewUI::ScrollToWhatMatters(const std::string& identifier) {
  if (!identifier.empty()) return ScrollTo(identifier, openingScrollSeconds);
  for (RecipeAccessor* recipe : recipes_->GetAllLockedRecipes())
    if (recipe->CanBePurchased()) return ScrollToRow(recipe->RecipeIndex(), openingScrollSeconds);
  // Index 0 counts as no history, and a place at a recipe that is still locked is not returned to.
  if (scrollHistory_.Index >= 1 && recipes_->Get(scrollHistory_.Index).IsUnlocked())
    return menuListAdapter_->ReturnTo(scrollHistory_);
  ScrollToRow(recipes_->GetLastUnlockedRecipe().RecipeIndex() + 1, openingScrollSeconds);
}

void RecipeContextViewUI::ScrollTo(const std::string& identifier, float duration) {
  ScrollToRow(recipes_->GetRecipeIndex(identifier), duration);
}

void RecipeContextViewUI::ScrollToRow(int index, float duration) {
  menuListAdapter_->List().scrollToItem(index, duration, {scrollOffset_, scrollPivot_});
}

// Putting a recipe on the deck

void RecipeContextViewUI::ChangeDeckState() {
  // While a recipe waits, the deck that FoodClicked() opened has to stay open for the choice.
  if (!foodInUse_) menuDeckUI_->SetOpen(!menuDeckUI_->IsOpen());
}

/// A recipe that took its time is celebrated wherever the player is. A menu that opens for it scrolls there first, or
/// else its row may be out of sight: one that leaves it ends the choice.
Task<> RecipeContextViewUI::SwitchToRecipeToDeckState(std::string identifier, CancelToken token) {
  // What is left of the opening scroll: 0.3 seconds after opening it waits 0.7, and after 5
  // seconds the result is negative and it goes on at once.
  double scrolling = openingScrollSeconds - std::chrono::duration<double>(TimeOpen()).count();
  if (scrolling > 0) co_await seconds(scrolling, std::move(token));
  // FoodClicked() refuses a second recipe, so an earlier choice has to end first.
  if (foodInUse_) CancelReplacement();
  int index = recipes_->GetRecipeIndex(identifier);
  // A row exists only while it is in sight. The jump brings it there, and it is looked up anew
  // afterwards because the first answer was none.
  if (!menuListAdapter_->RowOf(index)) menuListAdapter_->List().jumpTo(index, {scrollOffset_, scrollPivot_});
  if (SingleFoodUI* row = menuListAdapter_->RowOf(index)) row->UseRecipe();
}

SingleFoodUI* RecipeContextViewUI::FoodInUse() const {
  return foodInUse_.get();
}

// Only one row can wait at a time. Scrolling is stopped because a row that leaves the screen would
// end the choice; EndUse() allows it again.
bool RecipeContextViewUI::FoodClicked(SingleFoodUI& row) {
  if (foodInUse_) return false;
  foodInUse_ = &row;
  menuDeckUI_->SetOpen(true);
  menuListAdapter_->DisableInteraction();
  return true;
}

// Called with true when UseClicked is entered and with false when it is left, and once directly on
// opening.
void RecipeContextViewUI::ShowChoice(bool isShown) {
  CanvasGroup& dimmer = *deckUsageStateBackGround_;
  dimmer.object().setActive(isShown);
  deckButton_->setActive(!isShown);
  cancelReplacementButton_->setInteractable(isShown);
  // Hidden in both cases: when the choice begins, PopIn() below brings it in.
  cancelReplacementButton_->object().setActive(false);
  if (!isShown) return;
  dimmer.setAlpha(0);
  tweenValue(dimmer, 0, 1, 0.15, [&dimmer](float alpha) { dimmer.setAlpha(alpha); });
  PopIn(cancelReplacementButton_->object());
  // The mode's entry runs a frame after the request, and by then the choice may have ended.
  if (foodInUse_) menuDeckUI_->AnimateIcons(foodInUse_->GetIdentifier());
}

// CancelReplacementClicked() checks the same flag, so a late tap does nothing even while the
// button is still popping out.
void RecipeContextViewUI::FreezeInteractions() {
  cancelReplacementButton_->setInteractable(false);
  PopOut(cancelReplacementButton_->object());
}

// The target and the id are taken by value because the id is used after the wait, when the
// caller's own may be gone.
Task<> RecipeContextViewUI::StartFlight(Ref<Rectangle> endTarget, std::string recipeToReplace, CancelToken token) {
  if (!foodInUse_) co_return Logger().W("Tried to start flight not in use state");
  MenuFoodIcon& dish = foodInUse_->UseIcon();
  FlightSettings& flight = flightMono_->Settings();
  flight.elementPrefabSettings.spriteSettings.sprite = dish.Picture().icon();
  flightMono_->StartFlightWithData(1, FlightEnds{&dish.FlyingIconPlace(), endTarget}).forget();
  dish.DisappearOldRecipe(token).forget();
  // Stops short of the landing by timeBeforeReach_: with a flight of 0.5 seconds the deck changes
  // after 0.46.
  co_await seconds(flight.flightTime - timeBeforeReach_, token);
  stateMachine_->ChangeToReplaceClickedState(recipeToReplace);
  // May clear the waiting row before the swap is carried out, since Replace() takes its ids from
  // the state machine's record and not from foodInUse_.
  EndUse();
}

void RecipeContextViewUI::CancelReplacementClicked() {
  if (!foodInUse_ || !cancelReplacementButton_->isInteractable()) return;
  stateMachine_->Report(RecipeContextViewStateMachine::DeckStep::Cancelled, "null");
  CancelReplacement();
}

// Sends no analytics, unlike the button, because it also serves a newly finished recipe that
// pushes an earlier choice aside.
void RecipeContextViewUI::CancelReplacement() {
  EndUse();
  menuDeckUI_->CancelChoice();
  stateMachine_->ChangeToInitialState();
}

void RecipeContextViewUI::EndUse() {
  // foodInUse_ is emptied before the row is told, so anything the row calls in return already
  // finds no recipe waiting. With none waiting, only the list is enabled again.
  if (Ref<SingleFoodUI> row = std::exchange(foodInUse_, nullptr)) row->CloseUseState();
  menuListAdapter_->EnableInteraction();
}

}  // namespace ladle::world::inline ui
