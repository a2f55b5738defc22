/*
 * Decides when the exclamation badges call for attention. Each kind listens to its own source,
 * such as decoration spots, free claims, recipes, products or worlds, and reduces it to Show(true)
 * or Show(false). Exclamation passes that on to the ExclamationAnimation on the same object, which
 * pops the badge in or out.
 */
#include "game/presentation/hud/exclamations.hpp"

#include "engine/device/preferences.hpp"
#include "engine/motion/object_tweens.hpp"
#include "engine/scene/object.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/interfaces/closing_world.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS(ExclamationAnimation, badge_, throbs_)
FIELDS(DecorationExclamation)
FIELDS(ShopExclamation)
FIELDS(MenuExclamation)
FIELDS(ProductLineExclamation)
FIELDS_OF(ProductlineWorldExclamation, ProductLineExclamation)
FIELDS(WorldExclamation)

void ExclamationAnimation::Show(bool isShown) {
  // Asking for the state it already has does nothing, so the listeners may call Show as often as
  // they like without restarting the motion. Without a badge the flag stays untouched.
  if (!badge_ || std::exchange(isShown_, isShown) == isShown) return;
  Object& badge = *badge_;
  Tween motion = isShown ? PopIn(badge) : PopOut(badge);
  if (!isShown || !throbs_) return;
  // The endless throbbing waits for the pop to finish, so that the two do not run together.
  motion.onComplete([&badge] {
    scaleTo(badge, {1.16f, 1.16f, 1}, 0.6).ease(Ease::InOutSine).loops(Tween::forever, Repeat::BackAndForth);
  });
}

void Exclamation::Show(bool isShown) {
  if (auto* animation = object().get<ExclamationAnimation>()) animation->Show(isShown);
}

// Decorations and the shop

void DecorationExclamation::started() {
  listening_ += spots_->RegisterToNewDecorationSpot([this](bool anySheens) { Show(anySheens); });
  if (world_) CloseWithTheWorld().forget();
}

Task<> DecorationExclamation::CloseWithTheWorld() {
  co_await when([this] { return world_->IsClosing(); });
  // Unsubscribes before hiding, or a later notice about a decoration spot could bring the badge
  // back.
  listening_.clear();
  Show(false);
}

void ShopExclamation::started() {
  listening_ += items_->RegisterToFreeClaimExists([this](bool exists) { Show(exists); });
}

// Recipes

void MenuExclamation::Refresh() {
  RecipeAccessor* next = recipes_->GetFirstLockedRecipe();
  Show(next && next->CanBePurchased());
  // While the same recipe is next, its subscriptions stay. When another takes its place they are
  // exchanged, and when no locked one is left they are dropped.
  if (std::exchange(watched_, next) == next) return;
  listening_.clear();
  if (!next) return;
  listening_ += next->RegisterToDataChange([this](auto&) { Refresh(); });
  listening_ += signals_->on<RecipePurchasedEvent>([this] { Refresh(); });  // it is on its way
}

// Products

void ProductLineExclamation::Watch() {
  listening_ += signals_->on<ProductPurchasedEvent>([this] { HideUnlessAny(); });
  products_->ForAllProductAccessors([this](ProductAccessor& product) {
    // Products that are unlocked by now are not watched. MayCall is also asked just once, as the
    // subscription is made; a product that fails it can still hide the badge but not show it.
    if (product.IsUnlocked()) return;
    listening_ += product.RegisterToDataChange([this, &product, mayCall = MayCall(product)](auto&) {
      if (!CanBeBought(product))
        HideUnlessAny();
      else if (mayCall)
        Show(true);
    });
  });
}

bool ProductLineExclamation::MayCall(const ProductAccessor& product) const {
  const std::string& line = product.BelongingProductLine();
  // The identifier is checked first, so Get is not asked for a line that is not valid.
  return lines_->IsProductLineIdentifierValid(line) && lines_->Get(line).IsUnlocked();
}

bool ProductLineExclamation::CanBeBought(const ProductAccessor& product) const {
  return product.CanBePurchased();
}

// One product that cannot be bought is no reason to hide while another can, so all are asked
// again. This never shows the badge.
void ProductLineExclamation::HideUnlessAny() {
  bool isAny = false;
  products_->ForAllProductAccessors([&](ProductAccessor& product) { isAny = isAny || CanBeBought(product); });
  if (!isAny) Show(false);
}

void ProductlineWorldExclamation::WatchLine(std::string line) {
  // Set before Watch, since CanBeBought compares each product with this line.
  line_ = std::move(line);
  Watch();
}

bool ProductlineWorldExclamation::CanBeBought(const ProductAccessor& product) const {
  return product.BelongingProductLine() == line_ && product.CanBePurchased();
}

// Worlds

void WorldExclamation::started() {
  // The fallback is 1, so without a stored value the badge stays hidden; only 0 shows it at the
  // start.
  Show(preferences_->integer("UnlockAnimationSeen", 1) == 0);
  listening_ += signals_->on<WorldUnlockedEvent>([this](auto&) { Show(true); });
  listening_ += signals_->on<SagaMapWorldUnlockAnimationCompletedEvent>([this](auto&) { Show(false); });
}

}  // namespace ladle::world::inline ui
