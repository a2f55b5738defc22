#include "game/presentation/canvases/canvas_base.hpp"

#include "engine/scene/object.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/frame.hpp"
#include "foundation/logging/logger.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/loop.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

FIELDS(CanvasUI, canvasOpenType_, uiType_)
METHODS(CanvasUI, Close)

CanvasUI::CanvasUI() : uiType_(UIType::Popup) {}

void CanvasUI::created() {
  if (!GetRootCanvas()) logger_->E("UICanvasBase: The UI {0} does not have a canvas component.", {object().name()});
  if (auto* frame = object().get<Frame>()) dismissal_ = frame->dismissed().add([this] { OnDismissed(); });
  OnAwake();
}

Canvas* CanvasUI::GetRootCanvas() const {
  return object().get<Canvas>();
}

std::chrono::milliseconds CanvasUI::TimeOpen() const {
  return std::chrono::floor<std::chrono::milliseconds>(Loop::current().clock().steadyUtc() - screenOpenTime_);
}

// Open and closed

void CanvasUI::OnOpened(int screenID, const std::any& data, CloseRequest closeRequest) {
  EndOpening();
  opening_ = {};
  screenSequenceID_ = screenID;
  screenOpenTime_ = Loop::current().clock().steadyUtc();
  closeRequest_ = std::move(closeRequest);
  Open(data);
  signals_->fire(OnUIScreenOpened{canvasIdentifier_, uiType_});
}

void CanvasUI::OnClosed(bool closedByFullscreen) {
  CancelToken closing = opening_.token();
  try {
    OnUIClosed(closedByFullscreen);
  } catch (const std::exception&) {  // it must not keep the other screens from closing and opening
    console::report(std::current_exception(), "closing the screen " + canvasIdentifier_);
  }
  if (closing == opening_.token()) EndOpening();  // unless the hook has opened it again
  signals_->fire(OnUIScreenClosed{uiType_, canvasIdentifier_});
}

void CanvasUI::EndOpening() {
  whileOpen_.clear();
  opening_.cancel();
}

void CanvasUI::RequestClose(bool muteCloseAudio) {
  if (CloseRequest request = closeRequest_) request(muteCloseAudio);  // a copy, since it may lead to a new opening
}

// In sight and out of it

void CanvasUI::Appear() {
  if (auto* frame = object().get<Frame>())
    frame->open().forget();
  else
    object().setActive(true);
}

void CanvasUI::Disappear(bool muteCloseAudio) {
  if (auto* frame = object().get<Frame>())
    Leave(*frame, muteCloseAudio).forget();
  else
    object().setActive(false);
}

Task<> CanvasUI::Leave(Frame& frame, bool isMute) {
  CancelToken closing = opening_.token();
  co_await frame.close(isMute ? Frame::Sound::Mute : Frame::Sound::Play);
  if (closing == opening_.token()) object().setActive(false);  // its world may have been hidden while it left
}

}  // namespace ladle::world::inline ui
