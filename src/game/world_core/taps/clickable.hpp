#pragma once
#include <string>

#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/pointer.hpp"
#include "foundation/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/taps/world_click_manager.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline clicks {

/// Base of what does something when its object is tapped in the world. The object, or one below it, has a collider or
/// is a sign.
class ClickableMono : public Component, public Pressable, public IWorldClickListener {
 public:
  void OnClick() override;
  Bounds GetBounds() const override;
  Task<> WaitForClick(CancelToken token) override;

 protected:
  DESCRIBED(ClickableMono);
  virtual void OnObjectClicked() = 0;

 private:
  bool isInteractable() const override;
  void tapped(const Pointer&) override { OnClick(); }
  bool IsHiddenByDecorating() const;

  bool isDecorationObject_ = false;  // the only ones that can be tapped while the player decorates
  int clicks_ = 0;
  const WorldClickManager* manager_ = nullptr;
  const IDecorationMode* decorations_ = nullptr;
  WANTS(ClickableMono, maybe(manager_), maybe(decorations_));
};

/// Base of what opens a screen when it is tapped.
class ClickableUIOpener : public ClickableMono {
 protected:
  DESCRIBED(ClickableUIOpener);
  void RequestCanvas(const std::string& uiIdentifier, CanvasOpenType openType = CanvasOpenType::Default);
  template <class T>
  void RequestCanvas(const std::string& uiIdentifier, T data, CanvasOpenType openType = CanvasOpenType::Default) {
    if (canvases_) canvases_->RequestCanvas(uiIdentifier, std::move(data), openType);
  }

 private:
  IUICanvasManager* canvases_ = nullptr;
  WANTS(ClickableUIOpener, maybe(canvases_));
};

/// Does what is to be done when a part of it is tapped.
class ClickReceiverMono : public Component {
 public:
  virtual void OnObjectClicked() = 0;
  virtual std::string ClickReceiverIdentifier() const { return {}; }
};

/// Hands its taps to the nearest receiver above it, or to the nearest one of that identifier.
class ClickableUpcasterMono final : public ClickableMono {
  DESCRIBED(ClickableUpcasterMono);
  void started() override;
  void OnObjectClicked() override;

  Ref<ClickReceiverMono> clickReceiver_;
  std::string upcastIdentifier_;
  zeph::IZephLogger* logger_ = nullptr;
  WANTS(ClickableUpcasterMono, logger_);
};

}  // namespace ladle::world::inline clicks
