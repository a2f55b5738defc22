/*
 * Keeps a cluster's saved choice readable and turns a purchase into an unlock. Buy checks the
 * index, then whether the skin is unlocked, then the price, and only then takes the currency and
 * calls Grant, so a refusal on the way costs the player nothing.
 */
#include "game/decoration/skins/quor_skin_manager.hpp"

#include "foundation/logging/logger.hpp"
#include "game/economy/decoration/decoration_accessor.hpp"
#include "game/economy/unlocks/unlock_accessor.hpp"
#include "game/world_core/economy_accessor.hpp"

namespace ladle::world::inline decorations {

FIELDS(SkinEvents, onSkinChanged, onSkinPurchased, onSkinPreviewed)

int SkinShop::Choice(const SkinCluster& cluster) const {
  // A stored preference below zero counts as no choice: -1 gives index 0, while 2 stays 2.
  return std::max(0, decorations_.GetDecorationPref(cluster.clusterID));
}

const SkinData* SkinShop::InRange(const SkinCluster& cluster, int skinIndex) const {
  const SkinData* skin = cluster.Skin(skinIndex);
  if (!skin) logger_.E("Skin Index was out of range.");
  return skin;
}

bool SkinShop::Buy(const SkinCluster& cluster, int skinIndex) {
  const SkinData* skin = InRange(cluster, skinIndex);
  if (!skin) return false;
  if (decorations_.IsDecorationUnlocked(skin->skinID)) return true;
  CurrencyValue price = decorations_.PriceOfDecoration(skin->skinID);
  if (!economy_.CanAfford(price)) {
    logger_.W("Can not afford the pay {0} ", {price.ToString()});
    return false;
  }
  economy_.Get(price.Identifier()).RemoveCurrency(price.Amount());
  Grant(*skin);
  return true;
}

void SkinShop::Grant(const SkinData& skin) {
  // Checked here as well as in Buy, so that granting an unlocked skin again makes no second
  // attempt.
  if (!decorations_.IsDecorationUnlocked(skin.skinID)) unlocks_.AttemptUnlockDecoration(skin.skinID);
}

}  // namespace ladle::world::inline decorations
