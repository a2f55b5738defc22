#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "game/data/saves/save_trouble.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

/// Tells the player once that his progress cannot be saved, and why. Its popup goes by itself when saves work again.
class SaveTroublePrompt final : public Component {
  DESCRIBED(SaveTroublePrompt);
  void started() override;
  void Refresh();

  std::string screen_;
  SaveTrouble* trouble_ = nullptr;
  Prefabs* prefabs_ = nullptr;
  Ref<Object> popup_;  // made when it is first needed
  Subscription listening_;
  WANTS(SaveTroublePrompt, trouble_, prefabs_);
};

}  // namespace ladle::world
