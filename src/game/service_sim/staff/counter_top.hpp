#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/object.hpp"
#include "foundation/scenes/id_binders.hpp"
#include "game/economy/accessors/recipe_kinds.hpp"
#include "game/service_sim/staff/arrival.hpp"
#include "game/service_sim/staff/forward.hpp"

namespace ladle::world {

/// What is seen on a station while one kind of dish is cooked there.
class CookAnimation final : public Component {
 public:
  bool CheckCookObject(RecipeAnimationCategory category) const { return category == recipeCategory_; }
  /// For a cook who stands there, and works so many times as fast as usual.
  void ActivateObjects(const Object& cook, float haste);
  void DeactivateObjects() { parentObject_->setActive(false); }
  /// What lies in the pan, if these props have one.
  void ShowFood(const std::string& mesh);

 private:
  DESCRIBED(CookAnimation);
  RecipeAnimationCategory recipeCategory_{};
  Ref<Object> parentObject_;
  Ref<MeshView> food_;
  bool followsCook_ = false;  // along the station: for what he holds wherever he stands
};

/// A station of the kitchen, bought or not.
class CookPoint final : public Component {
 public:
  Object& Workbench() const { return *workbench_; }
  /// None when it has no props for that.
  CookAnimation* PropsFor(RecipeAnimationCategory category) const;
  ParticleView& WaterParticles() const;

 private:
  DESCRIBED(CookPoint);
  Ref<Object> workbench_, cookObjets_;
  Ref<ParticleView> waterParticles_;
};

class CookPointBinder final : public zeph::IdComponentBinder<CookPoint> {
  DESCRIBED(CookPointBinder);
};

/// Makes a station a cook's own: it has the places where he stands.
class CounterTop final : public Component {
 public:
  INJECT(CounterTop, (CookManager & cooks));

  /// Goes there, shows the workbench, and asks for its cook.
  void Occupy(world::CookPoint& station, Arrival arrival);

  world::CookPoint& Station() const { return *station_; }
  Object& CookPoint() const { return *cookPoint_; }
  Object& SaladPoint() const { return *saladPoint_; }
  /// Behind the cook, at its two ends.
  const std::vector<Ref<Object>>& YellingPoints() const { return yellingPoints_; }

 private:
  DESCRIBED(CounterTop);
  std::vector<Ref<Object>> yellingPoints_;
  Ref<Object> cookPoint_, saladPoint_;

  Ref<CookManager> cooks_;
  Ref<world::CookPoint> station_;
};

}  // namespace ladle::world
