#pragma once
#include <functional>
#include <string>

#include "flow/state_machine/state_machine.hpp"
#include "foundation/forward.hpp"
#include "game/economy/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/factory.hpp"

namespace ladle::world::inline ui {

enum class MenuViewState {
  Initial,         // the player browses
  UseClicked,      // a recipe waits for its place on the deck
  ReplaceClicked,  // it takes that of another; left again at once
};

/// The recipe menu's mode, which says what a tap means. A request changes the record at once; what the mode shows and
/// does follows in the next frame. It runs only while the menu is open.
class RecipeContextViewStateMachine final {
 public:
  struct StateInfo {
    MenuViewState State = MenuViewState::Initial;
    std::string ActiveFoodId{};
  };
  RecipeContextViewStateMachine(zeph::ZephStateMachineFactory factory, MenuDeckAccessor& deck, SignalBus& signals,
                                zeph::IZephLogger& logger, std::function<void(bool isShown)> showChoice);
  ~RecipeContextViewStateMachine();

  /// In Initial, whatever was before.
  void StartStateMachine(int screenID);
  void StopStateMachine();

  const StateInfo& CurrentStateInfo() const { return current_; }

  void ChangeToInitialState();
  void ChangeToUseClickedState(const std::string& foodIdentifier);
  /// With the recipe that makes way; only while another waits.
  void ChangeToReplaceClickedState(const std::string& foodIdentifier);

  /// Tells analytics how far the choice has come.
  enum class DeckStep { Begun, Replaced, Cancelled };
  void Report(DeckStep step, const std::string& content);

 private:
  class State;
  void Change(MenuViewState state, const std::string& foodIdentifier);
  void Replace();

  zeph::ZephStateMachineFactory factory_;
  MenuDeckAccessor& deck_;
  SignalBus& signals_;
  zeph::IZephLogger& logger_;
  std::function<void(bool)> showChoice_;
  Owned<zeph::IZephStateMachine> machine_;
  StateInfo current_, previous_;
  int screenSequenceID_ = 0;
};

}  // namespace ladle::world::inline ui
