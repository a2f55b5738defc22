/*
 * Checks whether a skin may be shown, and puts it on a mesh or a sprite. Both Change methods go
 * through Showable, which gets the skin from ValidateSafety and then asks the virtual Validate, so
 * a derived class that overrides Validate also changes what they accept. Unlocks are kept in the
 * preferences as the integer 1 under a key made from the skin's ID.
 */
#include "game/decoration/skins/skin_manager.hpp"

#include "engine/device/preferences.hpp"
#include "foundation/logging/logger.hpp"
#include "game/economy/decoration/decorations_data_holder.hpp"

namespace ladle::world::inline decorations {

FIELDS(SkinManager, skinCluster_, inspectionPoint_)
FIELDS_OF(MeshSkinManager, SkinManager, meshRenderer_)
FIELDS_OF(SpriteSkinManager, SkinManager, spriteRenderer_)

void SkinManager::RegisterDataToDecorationsHolder() {
  // The holder is optional, and a cluster without an ID is not registered.
  if (decorationsDataHolder_ && !skinCluster_.clusterID.empty())
    decorationsDataHolder_->RegisterClusterData(skinCluster_, inspectionPoint_ ? inspectionPoint_.get() : &object());
}

bool SkinManager::Validate(const std::string& skinID) const {
  return preferences_->integer(PlayerPrefsKeyFromSkinID(skinID)) == 1;
}

bool SkinManager::Unlock(int skinIndex) {
  const SkinData* skin = skinCluster_.Skin(skinIndex);
  if (!skin) return false;
  // The qualified call passes over overrides, so this reads the same preference that is written
  // below and not a derived class's own rule.
  if (SkinManager::Validate(skin->skinID)) return true;
  preferences_->set(PlayerPrefsKeyFromSkinID(skin->skinID), 1);
  logger_->I("Skin '{0}' unlocked successfully.", {skin->skinName});
  return true;
}

const SkinData* SkinManager::ValidateSafety(int skinIndex) const {
  const SkinData* skin = skinCluster_.Skin(skinIndex);
  // An empty cluster gets one warning whatever the index, while an index missing from a filled
  // cluster is logged as an error.
  if (skinCluster_.skins.empty())
    logger_->W("No skin cluster provided to {0}", {object().name()});
  else if (!skin)
    logger_->E("Skin Index {0} is more than the count of skins in cluster.", {skinIndex});
  return skin;
}

const SkinData* SkinManager::Showable(int skinIndex) const {
  const SkinData* skin = ValidateSafety(skinIndex);
  if (!skin || Validate(skin->skinID)) return skin;
  logger_->I("Skin did not unlocked yet.");
  logger_->W("Skin validation failed. {0}", {skin->skinID});
  return nullptr;
}

Task<bool> MeshSkinManager::Change(int skinIndex, Changing how) {
  if (!meshRenderer_) Logger().W("No mesh renderer provided to {0}", {object().name()});
  const SkinData* skin = Showable(skinIndex);
  if (!skin || !meshRenderer_) co_return false;
  // Tints and mesh are independent: where the skin leaves one empty, the renderer keeps what it
  // has.
  if (!skin->material.empty()) meshRenderer_->setTints(skin->material);
  if (!skin->mesh.empty()) meshRenderer_->setMesh(skin->mesh);
  if (how.onObjectChanged) how.onObjectChanged(meshRenderer_->object(), how.onAnimationsFinished);
  co_return true;
}

Task<bool> SpriteSkinManager::Change(int skinIndex, Changing how) {
  if (!spriteRenderer_) Logger().W("No sprite renderer provided to {0}", {object().name()});
  const SkinData* skin = Showable(skinIndex);
  if (!skin || !spriteRenderer_) co_return false;
  // A skin without a picture still counts as changed, but the old picture stays and
  // onObjectChanged is not called.
  if (skin->sprite.empty()) co_return true;
  spriteRenderer_->setIcon(skin->sprite);
  if (how.onObjectChanged) how.onObjectChanged(spriteRenderer_->object(), how.onAnimationsFinished);
  co_return true;
}

}  // namespace ladle::world::inline decorations
