/*
 * Opens and closes a world's screens and keeps the list of those that are open. A screen enters
 * through RegisterCanvas; a request then looks it up by name, closes the others if the open type
 * asks for it, and hands the screen a callback that leads back to CloseCanvas. Closed static
 * screens stay in the open list: areStaticsClosed_ remembers them, and they open again once no
 * other screen is left. Opening and closing end in UpdateState, which pauses the task queue behind
 * a full screen. A screen may be destroyed while it closes, so it is checked again afterwards.
 */
#include "game/presentation/canvases/canvas_manager.hpp"

#include <algorithm>
#include <stdexcept>

#include "engine/input/input.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/canvas.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/tasks/async_task_queue.hpp"
#include "game/data/visual_data.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

static bool IsStatic(const IBaseCanvasUI* canvas) {
  return canvas && canvas->GetDefaultOpenType() == CanvasOpenType::Static;
}

UICanvasManager::UICanvasManager(zeph::IZephLogger& log, const CanvasUIsAccessor& screens,
                                 const IVisualAccessor& visuals)
    : log_(log), screens_(screens), visuals_(visuals), taskQueue_(makeOwned<zeph::AsyncTaskQueue>(log)) {}

UICanvasManager::~UICanvasManager() = default;

void UICanvasManager::Inject(IDecorationMode* decorationMode, SignalBus& signals, const Input* input) {
  decorationMode_ = decorationMode;
  input_ = input;
  if (!decorationMode) return;
  // It counts from the request on: a popup that opened behind the paint would be closed before anybody saw it.
  listening_ += signals.on<DecorationSwitching>([this](const DecorationSwitching& request) {
    // Only the request to open counts here. The flag falls again when the mode reports that it is
    // no longer visible, in Initialize.
    if (request.Open) isDecorationModeActive_ = true;
  });
}

void UICanvasManager::Initialize() {
  taskQueue_->Start();
  if (!decorationMode_) return;
  listening_ += decorationMode_->RegisterToVisibilityChange([this](bool isActive) {
    isDecorationModeActive_ = isActive;
    if (isActive) CloseAllCanvases(true);
  });
}

// What there is

void UICanvasManager::RegisterCanvas(const std::string& identifier, IBaseCanvasUI& canvas) {
  if (Find(identifier)) {
    log_.E("CanvasManager: multiple objects are claiming the same canvas type: {0}", {identifier});
    throw std::logic_error("There is a screen " + identifier + " already");
  }
  // An entry outlives its destroyed canvas until this sweep. Find stops at the first entry with
  // the name, so a dead one left here would hide a new screen of the same name.
  std::erase_if(registry_, [](const Screen& screen) { return !screen.canvas; });
  registry_.push_back({identifier, canvas});
  canvas.SetCanvasIdentifier(identifier);
  // Comes last, because opening looks the screen up in registry_.
  if (IsStatic(&canvas) || canvas.OpensWhenRegistered()) RequestCanvas(identifier);
}

void UICanvasManager::UnregisterCanvas(const std::string& identifier) {
  if (!Find(identifier)) return log_.W("UICanvasManager: Trying to Unregister a not registered ui.");
  if (IsCanvasOpen(identifier)) CloseCanvas(identifier, {.muteCloseAudio = true});
  // Looked up a second time, since closing may already have destroyed the canvas.
  if (IBaseCanvasUI* canvas = Find(identifier)) dynamic_cast<Component&>(*canvas).object().destroy();
  // CloseCanvas leaves static screens in the list. A name left behind without a canvas would count
  // as a dynamic screen and keep the statics from opening again.
  std::erase(openCanvases_, identifier);
}

IBaseCanvasUI* UICanvasManager::Find(const std::string& identifier) const {
  auto found = std::ranges::find(registry_, identifier, &Screen::identifier);
  return found == registry_.end() ? nullptr : found->canvas.get();
}

std::vector<std::string> UICanvasManager::Identifiers() const {
  std::vector<std::string> identifiers;
  for (const Screen& screen : registry_)
    if (screen.canvas) identifiers.push_back(screen.identifier);
  return identifiers;
}

// True for an empty name, and for a screen whose visual record has an empty prefab address:
// requests for these are dropped quietly. A name without any visual record is not left out, so
// opening it throws.
bool UICanvasManager::IsLeftOut(const std::string& identifier) const {
  if (Find(identifier)) return false;
  if (!visuals_.VisualPartExistsForEconomicPart(identifier)) return identifier.empty();
  const UIData* record = visuals_.GetUIVisualData(identifier);
  return record && record->prefabAddress.empty();
}

void UICanvasManager::SwitchUI(const std::string& identifier, bool isOn) {
  IBaseCanvasUI* canvas = Find(identifier);
  if (canvas && canvas->GetRootCanvas()) canvas->GetRootCanvas()->object().setActive(isOn);
}

// Opening

void UICanvasManager::RequestCanvasWith(const std::string& identifier, const std::any& data, CanvasOpenType openType) {
  if (IsLeftOut(identifier)) return;
  Ref<IBaseCanvasUI> canvas = CanvasFor(identifier, data);
  // A screen whose own default is Static or additive keeps that type here and closes nothing; one
  // whose default is Default or ClearStack closes the others.
  if (openType == CanvasOpenType::Default) openType = canvas->GetDefaultOpenType();
  if (openType == CanvasOpenType::Default || openType == CanvasOpenType::ClearStack) {
    // While this is above zero UpdateState does nothing, so the queue stays as it is until the new
    // screen is in the list.
    ++makingRoom_;
    CloseMany(false, {.closedByFullscreen = canvas->GetUIType() == UIType::FullScreen, .openStatic = false});
    --makingRoom_;
  }
  // Brings back the statics that were closed to make room, once no dynamic screen is open.
  if (!canvas) return CloseAllCanvases(true);  // it has unregistered itself when it was closed
  if (!IsCanvasOpen(identifier)) openCanvases_.push_back(identifier);
  canvas->Appear();
  try {
    canvas->OnOpened(screenSequenceID_++, data, CloseRequestOf(identifier));
  } catch (const std::exception&) {  // a screen that is half filled may offer no way out
    // Static screens are spared, as CloseCanvas would not take them off the list anyway.
    if (!IsStatic(canvas.get())) CloseCanvas(identifier, {.muteCloseAudio = true});
    throw;
  }
  UpdateState();
}

void UICanvasManager::RequestSample(const std::string& identifier) {
  IBaseCanvasUI* canvas = Find(identifier);
  if (!canvas) throw std::invalid_argument("This world has no screen " + identifier);
  RequestCanvasWith(identifier, canvas->SampleData(), CanvasOpenType::Default);
}

IBaseCanvasUI& UICanvasManager::CanvasFor(const std::string& identifier, const std::any& data) const {
  IBaseCanvasUI* canvas = Find(identifier);
  // The type must match exactly, without conversions. An empty std::any has the type void, so a
  // screen that is opened without data has to report that.
  if (canvas && canvas->DataType() == data.type()) return *canvas;
  log_.E(data.has_value() ? "CanvasManager: invalid data type for canvas!"
                          : "CanvasManager: invalid type of canvas! All canvases should be of type ICanvasUI");
  throw std::invalid_argument(canvas ? "The screen " + identifier + " wants other data"
                                     : "This world has no screen " + identifier);
}

IBaseCanvasUI::CloseRequest UICanvasManager::CloseRequestOf(const std::string& identifier) {
  // Holds the name and not the canvas, so a late call on a destroyed screen ends in a warning at
  // most.
  return [this, identifier](bool isMute) { CloseCanvas(identifier, {.muteCloseAudio = isMute}); };
}

void UICanvasManager::OpenStaticCanvases() {
  areStaticsClosed_ = false;
  // Walks a copy, because OnOpened may register or open screens and so change registry_. The
  // screens get the number 0 and no data, past the checks of RequestCanvasWith.
  for (const Screen& screen : std::vector(registry_))
    if (IsStatic(screen.canvas.get())) screen.canvas->OnOpened(0, {}, CloseRequestOf(screen.identifier));
}

// Closing

void UICanvasManager::CloseCanvas(const std::string& identifier, CloseOptions options) {
  // A Ref and no plain pointer: Disappear may destroy the canvas, and the check before OnClosed
  // has to notice it.
  Ref<IBaseCanvasUI> canvas = Find(identifier);
  if (!canvas) {
    if (!IsLeftOut(identifier)) log_.W("CanvasManager: there is no canvas {0} to close", {identifier});
    return;
  }
  if (IsStatic(canvas.get())) {
    areStaticsClosed_ = true;
  } else {
    canvas->Disappear(options.muteCloseAudio);
    // Must precede the next check, or the closing screen would itself count as an open dynamic
    // one.
    std::erase(openCanvases_, identifier);
    // With a static H and then a popup P in the list, a full screen that makes room closes both
    // and H stays closed. A popup that makes room passes closedByFullscreen as false, so H opens
    // again as soon as P is gone.
    if (!IsDynamicCanvasOpen() && (options.openStatic || !options.closedByFullscreen)) OpenStaticCanvases();
  }
  if (canvas) canvas->OnClosed(options.closedByFullscreen);
  UpdateState();
}

void UICanvasManager::CloseAllCanvases(bool ignoreStatic) {
  CloseMany(ignoreStatic, {});
  // If closing the last dynamic screen has already reopened the statics, the flag is down and they
  // are not opened twice.
  if (areStaticsClosed_ && !IsDynamicCanvasOpen()) OpenStaticCanvases();
}

void UICanvasManager::CloseMany(bool ignoreStatic, CloseOptions options) {
  // Iterates over a copy, since CloseCanvas erases from openCanvases_. A name whose canvas has
  // gone meanwhile is skipped.
  for (const std::string& identifier : std::vector(openCanvases_)) {
    IBaseCanvasUI* canvas = Find(identifier);
    if (canvas && !(ignoreStatic && canvas->GetUIType() == UIType::Static)) CloseCanvas(identifier, options);
  }
}

// What is open

bool UICanvasManager::IsCanvasOpen(const std::string& identifier) const {
  return std::ranges::find(openCanvases_, identifier) != openCanvases_.end();
}

bool UICanvasManager::IsOneCanvasOpen(const std::vector<std::string>& identifiers) const {
  return std::ranges::any_of(identifiers, [this](auto& identifier) { return IsCanvasOpen(identifier); });
}

bool UICanvasManager::IsAnyPopupOpen() const {
  return std::ranges::any_of(openCanvases_, [this](auto& identifier) {
    // Every other open screen counts as a popup, static ones included.
    return identifier != screens_.InGameUIIdentifier() && identifier != screens_.DebugUIIdentifier();
  });
}

bool UICanvasManager::IsPlayerTouching() const {
  return input_ && !input_->isIdle();
}

bool UICanvasManager::IsDynamicCanvasOpen() const {
  return std::ranges::any_of(openCanvases_, [this](auto& identifier) { return !IsStatic(Find(identifier)); });
}

void UICanvasManager::UpdateState() {
  if (IsMakingRoom()) return;  // or a popup would slip in between two full screens
  bool isFullScreenOpen = std::ranges::any_of(openCanvases_, [this](auto& identifier) {
    const IBaseCanvasUI* canvas = Find(identifier);
    return canvas && canvas->GetUIType() == UIType::FullScreen;
  });
  // Two reasons hold the queue, and both must be gone before it continues. With a counter of 1,
  // closing the last full screen leaves it paused.
  if (isFullScreenOpen || disableRequestCounter_ > 0)
    taskQueue_->Pause();
  else if (disableRequestCounter_ == 0 && taskQueue_->IsPaused())
    taskQueue_->Continue();
}

}  // namespace ladle::world::inline ui
