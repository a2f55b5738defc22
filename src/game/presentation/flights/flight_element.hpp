#pragma once
#include <string>
#include <vector>

#include <glm/vec2.hpp>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "engine/ui/graphics/canvas_particles.hpp"
#include "engine/ui/graphics/canvas_trail.hpp"
#include "foundation/collections/pool.hpp"

namespace ladle::world::inline ui {

/// The coin, gem or picture that flies. It comes from a pool, and goes back as its prefab made it.
class FlightElement final : public Component, public zeph::IPoolable {
 public:
  /// In pixels; its parent covers the screen.
  void SetPosition(glm::vec2 screenPosition);
  void SetSprite(std::string icon);
  void SetBackgroundColor(Colour colour);
  void SetAlpha(float alpha);
  void ResetColor();
  /// Trail, particles and frames. `phase`, from 0 to 1, keeps elements from tumbling in step.
  void StartEffects(float phase);
  void StopEffects();

  void OnSpawn() override {}
  void OnDespawn() override;

 private:
  DESCRIBED(FlightElement);
  void created() override;
  void update() override;

  Ref<ImageView> image_, background_;
  Ref<CanvasTrail> trailRenderer_;
  Ref<CanvasParticles> particleSystemElement_;
  bool useSpriteAnimation_ = false;
  std::vector<std::string> animSprites_;
  float animDuration_ = 1;  // of all frames
  float tumbles_ = 0;       // how often a second it shows its edge, as a tossed coin does

  Ref<Rectangle> rectTransform_;
  Colour initialColor_;
  std::string initialSprite_;
  float age_ = 0, phase_ = 0;
};

}  // namespace ladle::world::inline ui
