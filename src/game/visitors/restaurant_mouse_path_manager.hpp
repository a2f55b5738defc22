#pragma once
#include <optional>
#include <vector>

#include "engine/forward.hpp"
#include "engine/motion/ease.hpp"
#include "engine/scene/component.hpp"
#include "foundation/audio/forward.hpp"
#include "game/agents/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/visitors/mouse_paths.hpp"
#include "game/visitors/mouse_reward_offer.hpp"
#include "kernel/completion.hpp"
#include "kernel/forward.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

class RestaurantMouse;

/// Lets the mouse out now and then. It scurries about until it is caught, which brings its popup, or runs to its hole.
/// The first one follows the tutorials' EnableMouseEvent soon; but a visit's first comes no sooner than any other.
class RestaurantMousePathManager final : public Component {
 public:
  INJECT(RestaurantMousePathManager, (RestaurantMouseDataAccessor & accessor, SignalBus& signals, Random& random));
  /// Without the wait; nothing while it is out.
  void SpawnMouse();

 private:
  enum class Step { Spawned = 0, Caught = 1, Escaped = 4 };  // as analytics counts them

  DESCRIBED(RestaurantMousePathManager);
  void started() override;
  /// Ends what the mouse was doing, or the wait for it.
  CancelToken NextPhase();
  Task<> FirstSpawn(CancelToken phase);
  Task<> WaitThenSpawn(CancelToken phase);

  Task<> Outing(CancelToken phase);
  Task<> Scurry(CancelToken scurrying);
  Task<> RunToWaypoint(CancelToken scurrying);
  void KillMouse();
  Task<> OfferReward();
  Task<> Vanish(Step why);
  void Report(Step step);
  Movement& GetMovement() const;

  Ref<RestaurantMouse> mouse_;
  Ref<MouseRewardOffer> reward_;
  Ref<Animator> ratAnimator_;  // on the model, which grows and shrinks
  Ref<Object> particle_, waypoint_, exitLocation_;
  Ref<ParticleView> puff_;
  Ref<zeph::ZephAudioPlayer> squeak_, caughtSound_;
  std::vector<std::vector<glm::vec3>> pathGraphs_;  // beside the waypoint
  bool loopsCurrentGraph_ = false, usePathfinding_ = true;
  float mouseSpeed_ = 5;  // of straight runs
  float spawnAnimDuration_ = 0.4f, spawnAnimScale_ = 1, killAnimDuration_ = 0.35f;
  Ease spawnAnimEase_ = Ease::OutBack, killAnimEase_ = Ease::InBack;

  RestaurantMouseDataAccessor* accessor_ = nullptr;
  SignalBus* signals_ = nullptr;
  std::optional<MousePaths> paths_;
  Random* random_ = nullptr;
  Completion<> enabled_;
  CancelSource phase_, scurrying_;
  Subscriptions listening_;
};

}  // namespace ladle::world
