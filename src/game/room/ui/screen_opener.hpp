#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle::room {

/// Opens a screen with the scene that it stands in.
class ScreenOpener final : public Component {
 public:
  INJECT(ScreenOpener, (Prefabs & prefabs));

 private:
  DESCRIBED(ScreenOpener);
  void created() override;

  std::string screen_;
  Prefabs* prefabs_ = nullptr;
};

}  // namespace ladle::room
