#include "game/world_core/saving/ui/save_trouble_prompt.hpp"

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/need.hpp"
#include "engine/ui/frame.hpp"
#include "engine/ui/graphics/label.hpp"

namespace ladle::world {

FIELDS(SaveTroublePrompt, screen_)

void SaveTroublePrompt::started() {
  listening_ = trouble_->RegisterToChange([this] { Refresh(); });
  Refresh();
}

void SaveTroublePrompt::Refresh() {
  if (!trouble_->IsOn() && popup_) need<Frame>(*popup_).close().forget();
  auto reason = trouble_->TakeUntold();
  if (!reason) return;
  if (!popup_) popup_ = prefabs_->make(screen_, scene());
  need<Label>(*popup_, "Panel/Body/Reason").setKey("Common/saveTrouble" + std::string(enumName(*reason)));
  need<Frame>(*popup_).open().forget();
}

}  // namespace ladle::world
