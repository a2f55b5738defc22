#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle {
class Gauge;
}

namespace ladle::world::inline accessors {
class WorldUnlockAccessor;
}

namespace ladle::world::inline ui {

/// A mark on the bar of points, where a star is earned.
class StarThresholdItem final : public Component {
 public:
  void SetPrestigePoint(int prestigePoint, int maxPrestige);
  void SetState(bool isEarned);

 private:
  DESCRIBED(StarThresholdItem);
  std::vector<Ref<Label>> targetTexts_;
  Ref<Object> unearned_, earned_;
};

/// The bar of the points that missions give, with a mark for each star of the world.
class StarProgressControl final : public Component {
 public:
  /// The bar glides for so long.
  void Show(double seconds);

 private:
  DESCRIBED(StarProgressControl);
  void MakeMarks();

  std::string mark_;  // a prefab with a StarThresholdItem
  Ref<Object> starRewardLayout_;
  Ref<Gauge> fillBar_;
  Ref<Label> prestigePointsText_;
  Ref<zeph::AssetIcon> prestigeIconImage_;

  const StarAccessor* stars_ = nullptr;
  EconomyContextAccessor* economy_ = nullptr;
  Prefabs* prefabs_ = nullptr;
  std::vector<Ref<StarThresholdItem>> marks_;
  WANTS(StarProgressControl, stars_, economy_, prefabs_);
};

/// The world's stars in a row, and the picture of what the next one brings.
class EarnedStarsControl final : public Component {
 public:
  void Show();
  /// The same, and those that are new since then jump.
  void Celebrate();

 private:
  DESCRIBED(EarnedStarsControl);

  std::string starPrefab_;  // it has an ImageView, which is grey until the star is earned
  Ref<Object> layoutGroup_;
  Ref<zeph::AssetIcon> starRewardImage_;

  const StarAccessor* stars_ = nullptr;
  Prefabs* prefabs_ = nullptr;
  std::vector<Ref<ImageView>> spawnedStars_;
  int shownAsEarned_ = 0;
  const WorldUnlockAccessor* worlds_ = nullptr;
  WANTS(EarnedStarsControl, stars_, prefabs_, worlds_);
};

}  // namespace ladle::world::inline ui
