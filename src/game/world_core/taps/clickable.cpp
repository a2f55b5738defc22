#include "game/world_core/taps/clickable.hpp"

#include "engine/world/box_collider.hpp"
#include "foundation/logging/logger.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS(ClickableMono, isDecorationObject_)
FIELDS_OF(ClickableUIOpener, ClickableMono)
FIELDS_OF(ClickableUpcasterMono, ClickableMono, clickReceiver_, upcastIdentifier_)

bool ClickableMono::IsHiddenByDecorating() const {
  return decorations_ && decorations_->Visibility() && !isDecorationObject_;
}

bool ClickableMono::isInteractable() const {
  return !IsHiddenByDecorating() && (!manager_ || manager_->Accepts(*this));
}

void ClickableMono::OnClick() {
  if (IsHiddenByDecorating()) return;
  ++clicks_;
  OnObjectClicked();
}

Task<> ClickableMono::WaitForClick(CancelToken token) {
  co_await nextFrameWhen([this, before = clicks_] { return clicks_ != before; }, token);
}

Bounds ClickableMono::GetBounds() const {
  auto* collider = object().getBelow<BoxCollider>();
  return collider ? collider->bounds() : Bounds::around(object().position(), glm::vec3(0));
}

// Screens

void ClickableUIOpener::RequestCanvas(const std::string& uiIdentifier, CanvasOpenType openType) {
  if (canvases_) canvases_->RequestCanvas(uiIdentifier, openType);
}

// Taps for others

void ClickableUpcasterMono::started() {
  for (Object* above = object().parent(); above && !clickReceiver_; above = above->parent()) {
    auto* receiver = above->get<ClickReceiverMono>();
    if (receiver && (upcastIdentifier_.empty() || receiver->ClickReceiverIdentifier() == upcastIdentifier_))
      clickReceiver_ = receiver;
  }
  if (clickReceiver_) return;
  logger_->E("ClickReceiver isn't assigned and couldn't find a ClickReceiver in higher hierarchy of object " +
             object().name() + " terminating ClickableUpcast operation.");
  destroy();
}

void ClickableUpcasterMono::OnObjectClicked() {
  if (clickReceiver_) clickReceiver_->OnObjectClicked();
}

}  // namespace ladle::world
