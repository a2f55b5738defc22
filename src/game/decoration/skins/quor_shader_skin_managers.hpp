#pragma once
#include <optional>
#include <vector>

#include "engine/motion/tween.hpp"
#include "game/decoration/skins/quor_skin_manager.hpp"
#include "game/decoration/skins/skin_manager.hpp"

/// Spots whose meshes stay, while their surface draws the pattern of the skin's `shaderUV`. Their MeshViews name the
/// values "_UV1" and "_UV2" for two patterns, "_Progress" for the way from one to the other, and "_BaseAlpha" for how
/// worn it all looks before it was ever decorated.
namespace ladle::world::inline decorations {

struct ShaderGroupRenderer {
  Ref<MeshView> renderer;
  int alphaMatIndex = -1;  // of the first one: -1 when the group never looks worn
  DESCRIBED(ShaderGroupRenderer);
};

class QuorShaderGroupSkinManager final : public SkinManager, public IQuorSkinManager {
 public:
  /// Saves the choice and answers at once, while the new pattern fades in.
  Task<bool> Change(int skinIndex, Changing how) override;
  bool Validate(const std::string& skinID) const override;
  bool Unlock(int skinIndex) override { return shop_->Buy(Cluster(), skinIndex); }

  const SkinEvents& Events() const override { return events_; }
  int LatestSetSkinIndex() const override { return latestSetSkinIndex_; }
  bool Preview(int skinIndex, std::function<void(Object&)> onObjectChanged) override;
  void StopPreview(bool disableAnim) override;

  /// It takes the skin at the next change.
  void AddRenderer(ShaderGroupRenderer renderer) { renderers_.push_back(std::move(renderer)); }

 private:
  DESCRIBED(QuorShaderGroupSkinManager);
  void started() override;
  void Enable(bool isEnabled);
  void Show(int from, int to, float progress, float alpha);
  void StartTransition(int target, float duration);

  bool disableShaderTransition_ = false;
  std::vector<ShaderGroupRenderer> renderers_;
  SkinEvents events_;
  float uvAnimationDuration_ = 1;
  std::optional<Colour> alphaMaterial_;  // its alpha says how worn

  SkinShop* shop_ = nullptr;
  int latestSetSkinIndex_ = 0;
  int lastShaderUV_ = 0;  // where the last transition has arrived
  float lastShaderAlpha_ = 0.1f;
  std::size_t dressed_ = 0;  // renderers that were there at the last change
  Tween transition_;
  WANTS(QuorShaderGroupSkinManager, shop_);
};

/// The older form, for a single mesh. It asks for no unlock, and changes without a transition.
class QuorShaderSkinManager final : public MeshSkinManager, public IQuorSkinManager {
 public:
  Task<bool> Change(int skinIndex, Changing how) override;
  bool Validate(const std::string& skinID) const override;
  bool Unlock(int skinIndex) override { return shop_->Buy(Cluster(), skinIndex); }

  const SkinEvents& Events() const override { return events_; }
  int LatestSetSkinIndex() const override { return latestSetSkinIndex_; }
  bool Preview(int skinIndex, std::function<void(Object&)> onObjectChanged) override;
  void StopPreview(bool) override { FadeTo(lastShaderUV_); }

 private:
  DESCRIBED(QuorShaderSkinManager);
  void enabled() override;
  void FadeTo(int target);

  SkinEvents events_;
  SkinShop* shop_ = nullptr;
  int latestSetSkinIndex_ = 0, lastShaderUV_ = 0;
  Tween transition_;
  WANTS(QuorShaderSkinManager, shop_);
};

}  // namespace ladle::world::inline decorations
