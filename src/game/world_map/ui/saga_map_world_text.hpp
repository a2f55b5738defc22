#pragma once
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline accessors {
class WorldUnlockAccessor;
}

namespace ladle::world::inline ui {

class SagaMapChunkListAdapter;
class SagaMapIconMono;

/// Follows the map as it scrolls, and greets the world that comes to its middle: its panel steps forward, a locked one
/// tells its name, and over the player's own a pin spins. Name and pin fade after a while.
class SagaMapWorldText final : public Component {
  struct World {
    Ref<SagaMapIconMono> icon;
    bool hasPlayed = false;
  };
  DESCRIBED(SagaMapWorldText);
  void created() override;
  void enabled() override;
  void disabled() override { fades_.cancel(); }
  void RemoveWorld(SagaMapIconMono& icon);
  Task<> AddWorld(Ref<SagaMapIconMono> icon);
  void OnScrolled();
  SagaMapIconMono* FindCentred();
  void Greet(SagaMapIconMono& centred);
  void Follow();
  Task<> FadeTo(Ref<CanvasGroup> group, float alpha, CancelToken token);
  Task<> ShowForAWhile(Ref<CanvasGroup> group, CancelToken token);

  Ref<SagaMapChunkListAdapter> sagaMapChunkListAdapter_;
  Ref<Label> displayText_;
  Ref<CanvasGroup> display_, location_;
  float playAnimDistance_ = 1000, displayDistance_ = 440, displayDistanceForUnlocked_ = 440;
  float displayDuration_ = 4, fadeSpeed_ = 4;

  const WorldUnlockAccessor* worlds_ = nullptr;
  std::vector<World> known_;  // in the order of their coming
  Ref<SagaMapIconMono> lastWorld_, pinned_;
  CancelSource fades_;
  Subscriptions listening_;
  WANTS(SagaMapWorldText, worlds_);
};

}  // namespace ladle::world::inline ui
