#include "game/production/street/casual_cars.hpp"

#include "engine/motion/animator.hpp"
#include "engine/prefab/prefab.hpp"
#include "foundation/audio/zeph_audio_source.hpp"
#include "game/data/economic_data.hpp"
#include "kernel/random.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS(CasualCar, animator_, models_, randomizeValues_, carBackgroundAudioSource_)
FIELDS(CasualCarManager, spawnPoints_)

void CasualCar::ResetModels() {
  const std::size_t shown = random_->index(models_.size());
  for (std::size_t i = 0; i < models_.size(); ++i) models_[i]->setActive(i == shown);
}

void CasualCar::Ride() {
  animator_->setSpeed(random_->between(randomizeValues_.x, randomizeValues_.y));
  animator_->setTrigger("Idle");
  if (carBackgroundAudioSource_) carBackgroundAudioSource_->Play().forget();
}

bool CasualCar::IsNear(const glm::vec3& point, float distance) const {
  constexpr float halfALane = 1.6f;
  const Object& body = *models_.front()->parent();
  const glm::vec3 way = object().toLocal(point) - body.localPosition();
  return body.localPosition().z > 0 && std::abs(way.x) < halfALane && std::abs(way.z) < distance;
}

Task<> CasualCarManager::CreateCars() {
  auto prefab = co_await assets_->LoadAsync<Prefab>(cars_->CarPrefabAddress())->GetAwaiter();
  if (!prefab) co_return;
  Cars right, left;
  for (std::size_t point = 0; point < spawnPoints_.size(); ++point)
    for (int i = 0; i < cars_->CarAmountPerSpawn(); ++i)
      (point == 0 ? right : left).emplace_back(prefab->make(scene(), spawnPoints_[point].get()).get<CasualCar>());
  StartCarLoop(std::move(right)).forget();
  StartCarLoop(std::move(left)).forget();
}

float CasualCarManager::Between(const Vector2& range) {
  return random_->between(range.x, range.y);
}

Task<> CasualCarManager::StartCarLoop(Cars cars) {
  while (true) {
    co_await seconds(Between(cars_->DelayPerSpawn()));
    SpawnCars(cars).forget();
  }
}

Task<> CasualCarManager::SpawnCars(Cars cars) {
  for (auto& car : cars) {
    co_await seconds(Between(cars_->DelayPerCar()));
    car->ResetModels();
    car->Ride();
  }
}

}  // namespace ladle::world
