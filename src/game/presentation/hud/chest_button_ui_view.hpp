#pragma once
#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/presentation/flights/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/world_completion.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline ui {

class ScaleLoopTweenAnim;

/// The chest that holds the reward for a world's last mission. It is there from then until it is opened.
class ChestButtonUIView final : public Component {
 public:
  void OpenRewardUI();

 private:
  DESCRIBED(ChestButtonUIView);
  void started() override;
  void Offer();
  void Withdraw();
  Task<> Pay(Reward reward);

  Ref<Object> button_;
  Ref<ScaleLoopTweenAnim> animator_;
  IWorldCompletion* completion_ = nullptr;
  IRewardSystem* rewards_ = nullptr;
  SingleFlightManager* flights_ = nullptr;
  SignalBus* signals_ = nullptr;
  Subscription listening_;
  WANTS(ChestButtonUIView, completion_, rewards_, flights_, signals_);
};

}  // namespace ladle::world::inline ui
