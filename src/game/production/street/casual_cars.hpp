#pragma once
#include <vector>

#include <glm/vec2.hpp>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/audio/forward.hpp"
#include "game/production/street/car_accessor.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"

namespace ladle::world {

/// A car that only passes by. Its clip drives it.
class CasualCar final : public Component {
 public:
  /// Shows one of its bodies.
  void ResetModels();
  void Ride();
  /// Whether it is on its ride, in the lane of that point and at most so far from it.
  bool IsNear(const glm::vec3& point, float distance) const;

 private:
  DESCRIBED(CasualCar);
  Ref<Animator> animator_;
  std::vector<Ref<Object>> models_;
  glm::vec2 randomizeValues_{1};  // the least and the most speed
  Ref<zeph::ZephAudioSource> carBackgroundAudioSource_;
  Random* random_ = nullptr;
  WANTS(CasualCar, random_);
};

/// Sends waves of cars along both sides of the street. The first spawn point is the right side, all others the left.
class CasualCarManager final : public Component {
  DESCRIBED(CasualCarManager);
  using Cars = std::vector<Ref<CasualCar>>;
  void started() override { CreateCars().forget(); }
  Task<> CreateCars();
  Task<> StartCarLoop(Cars cars);
  Task<> SpawnCars(Cars cars);
  float Between(const Vector2& range);

  std::vector<Ref<Object>> spawnPoints_;
  Owned<zeph::ITrackableAssetProvider> assets_;
  CarAccessor* cars_ = nullptr;
  Random* random_ = nullptr;
  WANTS(CasualCarManager, assets_, cars_, random_);
};

}  // namespace ladle::world
