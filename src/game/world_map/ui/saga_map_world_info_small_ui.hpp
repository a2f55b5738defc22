#pragma once
#include <optional>
#include <string>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "game/economy/forward.hpp"
#include "game/world_map/world_standing.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline accessors {
class WorldInfoLoaderAccessor;
class WorldUnlockAccessor;
}  // namespace ladle::world::inline accessors

namespace ladle::world {

/// The panel beside a house on the map: that the player is there, that the world is new, or what waits in one that he
/// has left.
class SagaMapWorldInfoSmallUI final : public Component {
 public:
  /// It comes when its world is first near, and stands back while another is in the middle of the map.
  enum class Motion { Initial, Open, Close };

  INJECT(SagaMapWorldInfoSmallUI, (const WorldUnlockAccessor& worlds, const WorldInfoLoaderAccessor& others,
                                   CustomerAccessor& customers, Named<int, "ManagerOfflineImpactTime"> managerHours));

  /// It is not seen before its first motion. `side` is 1 at the right of its house, -1 at the left.
  void Setup(const std::string& world, float side);
  void Play(Motion motion);

  /// As of now. None for a world of which nothing is known.
  std::optional<WorldStanding> Standing() const;
  /// There is nothing that a popup could tell first.
  bool ShouldGoToWorldDirectly() const;

 private:
  DESCRIBED(SagaMapWorldInfoSmallUI);
  void enabled() override { KeepFresh(); }
  void disabled() override { following_.cancel(); }
  void KeepFresh();
  Task<> RefreshEverySoOften(CancelToken token);
  void Refresh();
  void ShowWhatWaits(const WorldStanding& standing);

  Ref<Object> panel_, youAreHerePanel_, newWorldPanel_;
  Ref<Rectangle> tip_;
  Ref<Label> titleText_, countText_, countText2_;
  Ref<Object> notifObject_, notifImg_, openOfflineText_, closedOfflineText_, fullGlow_, readyGlow_;
  Ref<ImageView> piggyImage_, lockImage_;

  const WorldUnlockAccessor* worlds_ = nullptr;
  const WorldInfoLoaderAccessor* others_ = nullptr;
  CustomerAccessor* customers_ = nullptr;
  int managerHours_ = 0;
  std::string worldID_;
  CancelSource following_;
  Tween motion_;
};

}  // namespace ladle::world
