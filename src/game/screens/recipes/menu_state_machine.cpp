/*
 * Keeps the recipe menu's mode and carries out the swap on the deck. A request goes through
 * Change(), which writes the record and then asks the machine to switch; the functions given to
 * the states do the rest when a state is entered or left. Replace() runs on entering
 * ReplaceClicked, takes both recipes from the record and leads back to Initial. Without a started
 * machine a request changes nothing.
 */
#include "game/screens/recipes/menu_state_machine.hpp"

#include "flow/state_machine/state.hpp"
#include "foundation/logging/logger.hpp"
#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

/// What is done when a mode begins, and when it ends.
class RecipeContextViewStateMachine::State final : public zeph::ZephStateBase<> {
 public:
  // Either function may be left out, as Initial leaves out both.
  explicit State(std::function<void()> entry = {}, std::function<void()> exit = {})
      : entry_(std::move(entry)), exit_(std::move(exit)) {}
  static std::string NameOf(MenuViewState state) { return std::to_string(int(state)); }

 private:
  void Setup() override {}
  Task<> Entry(CancelToken) override {
    if (entry_) entry_();
    co_return;
  }
  Task<> Exit(CancelToken) override {
    if (exit_) exit_();
    co_return;
  }
  void CleanUp() override {}

  std::function<void()> entry_, exit_;
};

RecipeContextViewStateMachine::RecipeContextViewStateMachine(zeph::ZephStateMachineFactory factory,
                                                             MenuDeckAccessor& deck, SignalBus& signals,
                                                             zeph::IZephLogger& logger,
                                                             std::function<void(bool)> showChoice)
    : factory_(factory), deck_(deck), signals_(signals), logger_(logger), showChoice_(std::move(showChoice)) {}

RecipeContextViewStateMachine::~RecipeContextViewStateMachine() = default;

/// A new machine each time: one that was asked to exit cannot be started again in the same frame.
void RecipeContextViewStateMachine::StartStateMachine(int screenID) {
  using enum MenuViewState;
  // Also clears the record, so an id from the last time the menu was open cannot be taken for a
  // waiting recipe.
  StopStateMachine();
  screenSequenceID_ = screenID;
  machine_ = factory_();
  machine_->RegisterUniqueState(makeOwned<State>(), State::NameOf(Initial))
      .RegisterUniqueState(makeOwned<State>([this] { showChoice_(true); }, [this] { showChoice_(false); }),
                           State::NameOf(UseClicked))
      .RegisterUniqueState(makeOwned<State>([this] { Replace(); }), State::NameOf(ReplaceClicked));
  machine_->StartStateMachine(State::NameOf(Initial));
}

void RecipeContextViewStateMachine::StopStateMachine() {
  machine_ = nullptr;
  current_ = previous_ = {};
}

void RecipeContextViewStateMachine::ChangeToInitialState() {
  Change(MenuViewState::Initial, "");
}

void RecipeContextViewStateMachine::ChangeToUseClickedState(const std::string& foodIdentifier) {
  Change(MenuViewState::UseClicked, foodIdentifier);
}

// Replace() finds the waiting recipe in previous_, which is right only when the step before was
// UseClicked. From another mode the request is logged and dropped.
void RecipeContextViewStateMachine::ChangeToReplaceClickedState(const std::string& foodIdentifier) {
  if (current_.State == MenuViewState::UseClicked) return Change(MenuViewState::ReplaceClicked, foodIdentifier);
  logger_.W("RecipeContextViewStateMachine.ChangeToReplaceClickedState: Tried to change state in an unexpected state.");
}

void RecipeContextViewStateMachine::Change(MenuViewState state, const std::string& foodIdentifier) {
  if (!machine_) return;
  // With UseClicked "a" as the current record, a change to ReplaceClicked "b" leaves "a" in
  // previous_ and "b" in current_.
  previous_ = std::exchange(current_, {state, foodIdentifier});
  machine_->SwitchToState(State::NameOf(state));
}

void RecipeContextViewStateMachine::Replace() {
  // The ids are read before ChangeToInitialState(), which shifts the record: previous_ would then
  // name the old recipe and current_ none.
  std::string waiting = previous_.ActiveFoodId, old = current_.ActiveFoodId;
  Report(DeckStep::Replaced, old);
  deck_.RequestDeckChange(waiting, old);
  ChangeToInitialState();
}

// The step is sent as its number, Begun 0, Replaced 1 and Cancelled 2, so reordering the
// enumerators changes what analytics receives.
void RecipeContextViewStateMachine::Report(DeckStep step, const std::string& content) {
  signals_.fire(DeckInteractionAnalyticEvent{int(step), content, screenSequenceID_, "Progression_Deck_Switch"});
}

}  // namespace ladle::world::inline ui
