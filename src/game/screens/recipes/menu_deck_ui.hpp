#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "foundation/audio/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/screens/recipes/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/task.hpp"

namespace ladle::world {
inline namespace accessors {
class RevenueBoostAccessor;
}

inline namespace ui {

/// The board below the list of recipes, with the dishes that guests can order and what their mix is worth. A tap on a
/// slot shows its recipe, or gives the slot to the recipe that waits.
class MenuDeckUI final : public Component {
 public:
  /// Closed, and following the deck until Exit().
  void Setup();
  void Exit();
  void SetSynergyInformation();

  /// Turns round when it is on its way.
  void SetOpen(bool isOpen);
  bool IsOpen() const { return isOpen_; }

  /// The slots ask to be chosen for this recipe, and tell whose loss would cost the menu least and most.
  void AnimateIcons(const std::string& newcomer);
  void StopIcons();
  /// Also gives up a replacement that has begun.
  void CancelChoice();
  void OnIconClicked(int idx);

 private:
  DESCRIBED(MenuDeckUI);
  void ShowWay(float way);
  void OnDeckChangedCallback();
  bool IsEmpty(std::size_t slot) const { return recipeIdentifiersAtDeck_[slot].empty(); }
  void SetUpCard(std::size_t slot);
  Task<> OnReplaceClicked(std::size_t slot, CancelToken token);

  std::vector<Ref<MenuFoodIcon>> iconScripts_;
  Ref<RecipeContextViewUI> recipeContextViewUI_;
  Ref<Label> synergyBonusInfo_;
  Ref<Object> board_, arrow_;  // the board is off while it is out of sight
  Ref<Rectangle> above_;       // ends where the deck begins
  Ref<zeph::ZephAudioPlayer> landedAudioPlayer_;
  std::string synergyBonusString_, synergyFailString_;
  float closedHeight_ = 52, deckOpenDuration_ = 0.25f, deckScrollDuration_ = 0.5f;

  MenuDeckAccessor* deck_ = nullptr;
  RecipeContextAccessor* recipes_ = nullptr;
  const PassiveBoostAccessor* synergy_ = nullptr;
  RevenueBoostAccessor* revenue_ = nullptr;
  std::vector<std::string> recipeIdentifiersAtDeck_;  // for each slot; empty for none
  std::vector<Subscription> upgrades_;                // likewise
  Subscriptions listening_;
  CancelSource replacing_;
  Tween sliding_;
  float way_ = 0;  // 1 is open
  bool isOpen_ = false, recipesInteractable_ = true;
  WANTS(MenuDeckUI, deck_, recipes_, synergy_, revenue_);
};

}  // namespace ui
}  // namespace ladle::world
