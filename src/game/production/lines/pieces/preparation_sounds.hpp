#pragma once
#include "engine/scene/component.hpp"
#include "foundation/audio/forward.hpp"
#include "game/economy/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

/// The sound of work on products. It goes on while they keep coming, and stops a while after the last.
class PreparationSounds final : public Component {
 public:
  void OnCut(const ProductAccessor& product);
  Subscription RegisterToIdle(std::function<void()> listener) { return idle_.add(std::move(listener)); }

 private:
  DESCRIBED(PreparationSounds);
  Task<> StopLater(CancelToken token);

  float maxTimeBetweenTwoProducts_ = 1;
  Ref<zeph::ZephAudioSource> productCutAudioSource_, productUnpackAudioSource_, productPeelAudioSource_;  // if any

  Ref<zeph::ZephAudioSource> playing_;
  CancelSource waiting_;
  Event<> idle_;
};

}  // namespace ladle::world
