/*
 * Keeps the slots of the menu board in step with the deck, slides the board, and lets a slot be
 * given to another recipe. recipeIdentifiersAtDeck_ is its own copy of the deck: a deck change is
 * compared with it, and the slots that differ are set up anew. Choosing runs from AnimateIcons
 * through OnIconClicked to OnReplaceClicked, which locks further choices until the deck changes or
 * CancelChoice is called. Setup must come before the other calls, since it gives the slot lists
 * their size.
 */
#include "game/screens/recipes/menu_deck_ui.hpp"

#include <algorithm>
#include <cmath>

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/boosts/revenue_boost.hpp"
#include "game/screens/recipes/menu_food_icon.hpp"
#include "game/screens/recipes/menu_state_machine.hpp"
#include "game/screens/recipes/recipe_context_view_ui.hpp"
#include "game/screens/recipes/recipe_ui_data.hpp"

namespace ladle::world::inline ui {

FIELDS(MenuDeckUI, iconScripts_, recipeContextViewUI_, synergyBonusInfo_, board_, arrow_, above_, landedAudioPlayer_,
       synergyBonusString_, synergyFailString_, closedHeight_, deckOpenDuration_, deckScrollDuration_)
METHODS(MenuDeckUI, OnIconClicked)

void MenuDeckUI::Setup() {
  // Drops the subscriptions of an earlier Setup, which would otherwise be doubled.
  Exit();
  isOpen_ = false;
  ShowWay(0);
  recipeIdentifiersAtDeck_ = deck_->RecipesAtDeck();
  // A shorter deck is filled up with empty names, which stand for empty slots.
  recipeIdentifiersAtDeck_.resize(iconScripts_.size());
  upgrades_.resize(iconScripts_.size());
  // Runs SetUpCard for each entry of upgrades_, so both lists must have their size by now.
  CancelChoice();
  listening_ += deck_->RegisterToDeckChange([this] { OnDeckChangedCallback(); });
  listening_ += revenue_->RegisterToActiveStatusChanged([this] { SetSynergyInformation(); });
}

void MenuDeckUI::Exit() {
  listening_.clear();
  // Ends the upgrade subscriptions, and with no entries left OnIconClicked ignores taps until the
  // next Setup.
  upgrades_.clear();
  replacing_.cancel();
  sliding_.kill();
  StopIcons();
}

// Sliding

void MenuDeckUI::SetOpen(bool isOpen) {
  if (std::exchange(isOpen_, isOpen) == isOpen) return;
  sliding_.kill();
  // Starts from way_, not from an end, so a board that is half open turns round without a jump.
  sliding_ = tweenValue(*this, way_, isOpen ? 1 : 0, deckOpenDuration_, [this](float way) {
               ShowWay(way);
             }).ease(Ease::OutCubic);
}

void MenuDeckUI::ShowWay(float way) {
  way_ = way;
  Rectangle& panel = need<Rectangle>(object());
  // With a height of 300 and a closed height of 52, half way shows 176, so the panel lies at -124
  // and the arrow at 90 degrees.
  float height = panel.sizeDelta().y, shown = std::lerp(closedHeight_, height, way);
  panel.setAnchoredPosition({0, shown - height});
  above_->setOffsets({above_->offsetMin().x, shown}, above_->offsetMax());
  arrow_->setLocalEuler({0, 0, 180 * way});
  board_->setActive(way > 0);
}

// Its slots

void MenuDeckUI::OnDeckChangedCallback() {
  const std::vector<std::string>& deck = deck_->RecipesAtDeck();
  for (std::size_t slot = 0; slot < std::min(deck.size(), iconScripts_.size()); ++slot) {
    // Stores the new name and compares the old one, so unchanged slots neither get set up again
    // nor play their landing.
    if (std::exchange(recipeIdentifiersAtDeck_[slot], deck[slot]) == deck[slot]) continue;
    SetUpCard(slot);
    iconScripts_[slot]->FoodPlaced();
  }
  SetSynergyInformation();
  recipesInteractable_ = true;
}

void MenuDeckUI::SetUpCard(std::size_t slot) {
  // A reference, so clearing an invalid name below also makes IsEmpty true for this slot.
  std::string& identifier = recipeIdentifiersAtDeck_[slot];
  // Lets go of the former dish first, or its upgrades would still draw on this slot.
  upgrades_[slot] = {};
  if (!recipes_->IsRecipeIdentifierValid(identifier)) {
    identifier.clear();
    return iconScripts_[slot]->SetLocked();
  }
  RecipeAccessor& recipe = recipes_->Get(identifier);
  upgrades_[slot] = recipe.RegisterToUpgrade(
      [this, slot, &recipe](const std::string&) { iconScripts_[slot]->SetUpIcon(IconDataOf(recipe)); });
}

void MenuDeckUI::SetSynergyInformation() {
  bool isEnabled = synergy_->SynergyBoostEnabled(), isBoosted = revenue_->IsActive();
  int kinds = deck_->RequestDifferentCategoryAmountInDeck();
  // Fewer than two kinds count as no bonus. A multiplier of 1.25 is shown as 25.
  float mix = isEnabled && kinds >= 2 ? synergy_->SynergyBoostMultiplier() : 1;
  synergyBonusInfo_->object().setActive(isEnabled);
  if (std::abs(mix - 1) < 0.0001f)
    synergyBonusInfo_->setKey(synergyFailString_);
  else
    synergyBonusInfo_->setKey(synergyBonusString_, {{"Amount", std::to_string(kinds)},
                                                    {"Bonus", std::to_string(std::lround((mix - 1) * 100))}});
  for (std::size_t slot = 0; slot < iconScripts_.size(); ++slot)
    if (!IsEmpty(slot)) {
      const RecipeAccessor& recipe = recipes_->Get(recipeIdentifiersAtDeck_[slot]);
      iconScripts_[slot]->ChangePrice(recipe.GetFinalOrderPriceWithBoosts(VipPrice::No).Amount(), isBoosted);
    }
  recipeContextViewUI_->PricesChanged();
}

// Choosing one

void MenuDeckUI::AnimateIcons(const std::string& newcomer) {
  std::vector<std::pair<zeph::BigNum, MenuFoodIcon*>> remains;  // what the menu is worth without this dish
  for (std::size_t slot = 0; slot < iconScripts_.size(); ++slot) {
    if (IsEmpty(slot)) continue;
    iconScripts_[slot]->Animate();
    std::vector<std::string> menu = recipeIdentifiersAtDeck_;
    // Puts the newcomer in the place of this dish, to value the menu as it would be after the
    // exchange.
    menu[slot] = newcomer;
    std::erase(menu, "");
    remains.emplace_back(synergy_->WorthOf(menu), &*iconScripts_[slot]);
  }
  // The lowest remaining worth marks the best dish. If the menu is worth 80 without A and 100
  // without B, losing A costs more, so A is best and B worst.
  auto [best, worst] =
      std::minmax_element(remains.begin(), remains.end(), [](auto& a, auto& b) { return a.first < b.first; });
  // The test for an empty list comes first, as both iterators are then the end and must not be
  // read. Equal worths get no marks.
  if (remains.empty() || worst->first == best->first) return;
  best->second->BestRecipeInDeck();
  worst->second->WorstRecipeInDeck();
}

void MenuDeckUI::StopIcons() {
  for (auto& icon : iconScripts_) icon->StopAnimating();
}

void MenuDeckUI::CancelChoice() {
  // Puts a fresh source in place, as the cancelled one would hand its cancelled token to the next
  // replacement.
  std::exchange(replacing_, {}).cancel();
  StopIcons();
  for (std::size_t slot = 0; slot < upgrades_.size(); ++slot) SetUpCard(slot);
  recipesInteractable_ = true;
}

void MenuDeckUI::OnIconClicked(int idx) {
  // A negative index becomes a huge one here and fails the range test below.
  auto slot = std::size_t(idx);
  if (slot >= upgrades_.size() || IsEmpty(slot)) return;
  MenuViewState state = recipeContextViewUI_->StateMachine().CurrentStateInfo().State;
  if (state == MenuViewState::UseClicked)
    OnReplaceClicked(slot, replacing_.token()).forget();
  else if (!recipeContextViewUI_->FoodInUse())
    recipeContextViewUI_->ScrollTo(recipeIdentifiersAtDeck_[slot], deckScrollDuration_);
}

Task<> MenuDeckUI::OnReplaceClicked(std::size_t slot, CancelToken token) {
  // Takes the lock and tests it in one step, so a second tap during the flight ends here. It is
  // not released in this method, but by OnDeckChangedCallback or CancelChoice.
  if (!std::exchange(recipesInteractable_, false)) co_return;
  recipeContextViewUI_->FreezeInteractions();
  StopIcons();
  co_await iconScripts_[slot]->DisappearOldRecipe(token);
  co_await recipeContextViewUI_->StartFlight(iconScripts_[slot]->FlyingIconPlace(), recipeIdentifiersAtDeck_[slot],
                                             token);
  landedAudioPlayer_->Play();
}

}  // namespace ladle::world::inline ui
