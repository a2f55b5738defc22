#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/economy/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

struct RestaurantMousePopupData {
  std::string OpenType;
};

/// Brings the popup of a caught mouse. The device keeps a note of the catch until its reward is paid, so that a game
/// which ends before the player has chosen asks him again.
class MouseRewardOffer final : public Component {
 public:
  INJECT(MouseRewardOffer,
         (RestaurantMouseDataAccessor & mouse, IUICanvasManager& canvases, const CanvasUIsAccessor& screens,
          const UILoader& loader, IDataSaveSystem& saves, Preferences& preferences,
          const universe::IWorldManager& world, const ITutorialManager* tutorials));
  void NoteCatch();
  /// As soon as the player is not decorating.
  Task<> Open();

 private:
  DESCRIBED(MouseRewardOffer);
  void started() override;
  Task<> OpenAgain();

  RestaurantMouseDataAccessor* mouse_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  const UILoader* loader_ = nullptr;
  const ITutorialManager* tutorials_ = nullptr;
  Preferences* preferences_ = nullptr;
  std::string noteKey_;
  Subscription listening_;
};

}  // namespace ladle::world
