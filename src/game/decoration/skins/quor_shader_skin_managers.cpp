/*
 * Shows skins as patterns on meshes by setting shader numbers, for a group of renderers and for a
 * single mesh. Blend writes the two pattern numbers and the progress between them, and both
 * managers draw through it. In the group, lastShaderUV_ is the pattern that counts as worn: a
 * finished transition moves it, a preview leaves it alone and StopPreview goes back to it. Show
 * reaches only the renderers that Enable has counted, so Enable comes first.
 */
#include "game/decoration/skins/quor_shader_skin_managers.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/view/material.hpp"
#include "engine/view/mesh_view.hpp"
#include "foundation/logging/logger.hpp"
#include "game/economy/decoration/decoration_accessor.hpp"

namespace ladle::world::inline decorations {

FIELDS(ShaderGroupRenderer, renderer, alphaMatIndex)
FIELDS_OF(QuorShaderGroupSkinManager, SkinManager, disableShaderTransition_, renderers_, events_, uvAnimationDuration_,
          alphaMaterial_)
FIELDS_OF(QuorShaderSkinManager, MeshSkinManager, events_)

/// A blend that has arrived rests on its second pattern.
static void Blend(MeshView& view, int from, int to, float progress) {
  Material material(view);
  // From 2 to 5 at 0.5 this writes 2, 5 and 0.5; at 1 it writes 5, 5 and 0, so _UV1 then holds the
  // pattern that is really seen.
  material.setNumber("_UV1", float(progress < 1 ? from : to));
  material.setNumber("_UV2", float(to));
  material.setNumber("_Progress", progress < 1 ? progress : 0);
}

// A group

void QuorShaderGroupSkinManager::started() {
  if (Cluster().clusterID.empty()) return Logger().E("Skin Cluster is null for {0}", {object().name()});
  RegisterDataToDecorationsHolder();
  latestSetSkinIndex_ = shop_->Choice(Cluster());
  const SkinData* skin = Cluster().Skin(latestSetSkinIndex_);
  if (!skin) return Logger().E("Skin Data is null for cluster: {0}", {Cluster().clusterName});
  if (Validate(skin->skinID)) {
    // The blend that Change starts then has the same pattern at both ends, so nothing moves.
    lastShaderUV_ = skin->shaderUV;  // the player finds it as he has left it
    return Change(latestSetSkinIndex_, {}).forget();
  }
  bool wasDecorated = shop_->Decorations().GetDecorationPref(Cluster().clusterID) >= 0;
  // The undecorated look is set up only for a spot with no saved choice, and the emptiness test
  // guards the access to the first renderer.
  if (wasDecorated || renderers_.empty() || renderers_[0].alphaMatIndex == -1) return;
  if (!alphaMaterial_) return Logger().E("Alpha Material is null for {0}", {Cluster().clusterName});
  lastShaderAlpha_ = alphaMaterial_->a;
  Enable(true);
  Show(lastShaderUV_, lastShaderUV_, 0, lastShaderAlpha_);
}

bool QuorShaderGroupSkinManager::Validate(const std::string& skinID) const {
  return shop_->Decorations().IsDecorationUnlocked(skinID);
}

Task<bool> QuorShaderGroupSkinManager::Change(int skinIndex, Changing how) {
  const SkinData* skin = shop_->InRange(Cluster(), skinIndex) ? Showable(skinIndex) : nullptr;
  if (!skin) co_return false;
  lastShaderAlpha_ = 0;
  Enable(true);
  if (!disableShaderTransition_) StartTransition(skin->shaderUV, uvAnimationDuration_);
  if (how.onAnimationsFinished) how.onAnimationsFinished();
  latestSetSkinIndex_ = skinIndex;
  shop_->Decorations().SetDecorationPref(Cluster().clusterID, skinIndex);
  co_return true;
}

bool QuorShaderGroupSkinManager::Preview(int skinIndex, std::function<void(Object&)>) {
  const SkinData* skin = shop_->InRange(Cluster(), skinIndex);
  if (!skin) return false;
  transition_.complete();
  Enable(true);
  // Progress 1 makes Blend put the new pattern in both slots, so it shows at once without a
  // transition.
  Show(lastShaderUV_, skin->shaderUV, 1, 0);
  return true;
}

void QuorShaderGroupSkinManager::StopPreview(bool) {
  transition_.complete();  // or the skin that he has just chosen would be lost
  // Here -1 stands for no pattern, so the renderers are switched off instead.
  Enable(lastShaderUV_ != -1);
  if (lastShaderUV_ != -1) Show(lastShaderUV_, lastShaderUV_, 0, lastShaderAlpha_);
}

void QuorShaderGroupSkinManager::Enable(bool isEnabled) {
  dressed_ = renderers_.size();
  for (auto& each : renderers_)
    if (each.renderer) each.renderer->setEnabled(isEnabled);
}

void QuorShaderGroupSkinManager::Show(int from, int to, float progress, float alpha) {
  for (std::size_t i = 0; i < dressed_; ++i) {
    MeshView* view = renderers_[i].renderer.get();
    if (!view) continue;
    Blend(*view, from, to, progress);
    // The first renderer's index decides for the whole group. It can be read here because the loop
    // runs only when there is one.
    if (renderers_[0].alphaMatIndex != -1) Material(*view).setNumber("_BaseAlpha", alpha);
  }
}

void QuorShaderGroupSkinManager::StartTransition(int target, float duration) {
  auto step = [this, target](float progress) {
    Show(lastShaderUV_, target, progress, 0);
    if (progress >= 1) lastShaderUV_ = target;
  };
  // A killed blend has not moved lastShaderUV_, so the next one starts from the last pattern that
  // was reached: cut off between 1 and 4, it starts again at 1.
  transition_.kill();
  step(0);
  transition_ = tweenValue(*this, 0.f, 1.f, duration, step).ease(Ease::Linear);
}

// A single mesh

void QuorShaderSkinManager::enabled() {
  Logger().E("You are using QuorShaderSkinManager which is Deprecated. Replace it with QuorGroupShaderSkinManager.");
  latestSetSkinIndex_ = shop_->Choice(Cluster());
  if (shop_->Decorations().IsDecorationSpotUnlocked(Cluster().clusterID)) Change(latestSetSkinIndex_, {}).forget();
}

bool QuorShaderSkinManager::Validate(const std::string& skinID) const {
  return shop_->Decorations().IsDecorationUnlocked(skinID);
}

Task<bool> QuorShaderSkinManager::Change(int skinIndex, Changing) {
  const SkinData* skin = shop_->InRange(Cluster(), skinIndex);
  if (!skin) co_return false;
  // A preview that is still fading would write over the chosen pattern.
  transition_.kill();
  lastShaderUV_ = skin->shaderUV;
  Blend(*meshRenderer_, lastShaderUV_, lastShaderUV_, 0);
  meshRenderer_->setEnabled(true);
  latestSetSkinIndex_ = skinIndex;
  shop_->Decorations().SetDecorationPref(Cluster().clusterID, skinIndex);
  co_return true;
}

bool QuorShaderSkinManager::Preview(int skinIndex, std::function<void(Object&)>) {
  const SkinData* skin = shop_->InRange(Cluster(), skinIndex);
  if (skin) FadeTo(skin->shaderUV);
  return skin;
}

void QuorShaderSkinManager::FadeTo(int target) {
  transition_.kill();
  meshRenderer_->setEnabled(target != -1);
  // Read before the tween writes to it. A finished fade leaves its target in _UV1, so each preview
  // fades from the pattern shown before.
  int from = int(Material(*meshRenderer_).number("_UV1"));
  auto step = [this, from, target](float progress) { Blend(*meshRenderer_, from, target, progress); };
  transition_ = tweenValue(*this, 0.f, 1.f, 0.5f, step).ease(Ease::Linear);
}

}  // namespace ladle::world::inline decorations
