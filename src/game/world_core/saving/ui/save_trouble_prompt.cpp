#include <string>

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/frame.hpp"
#include "engine/ui/graphics/label.hpp"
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
  Subscription listening_, reading_;
  WANTS(SaveTroublePrompt, trouble_, prefabs_);
};

FIELDS(SaveTroublePrompt, screen_)

void SaveTroublePrompt::started() {
  listening_ = trouble_->RegisterToChange([this] { Refresh(); });
  Refresh();
}

void SaveTroublePrompt::Refresh() {
  if (!trouble_->IsOn() && popup_) need<Frame>(*popup_).close().forget();
  auto reason = trouble_->Untold();
  if (!reason) return;
  if (!popup_) popup_ = prefabs_->make(screen_, scene());
  need<Label>(*popup_, "Panel/Body/Reason").setKey("Common/saveTrouble" + std::string(enumName(*reason)));
  Frame& frame = need<Frame>(*popup_);
  reading_ = frame.dismissed().add([this, &frame] {
    trouble_->NoteTold();
    frame.close().forget();
  });
  frame.open().forget();
}

}  // namespace ladle::world
