/*
 * Declares the manager that other code reaches through IUICanvasManager to register, open and
 * close screens by name. The constructor takes what it cannot do without, Inject adds the
 * collaborators that may be null, and Initialize starts the queue and listens to the decoration
 * mode, so it has to run after Inject. The registry says which screens exist, openCanvases_ which
 * of them are open.
 */
#pragma once
#include <string>
#include <vector>

#include "foundation/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injectable.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/lifetime.hpp"

namespace ladle::world::inline ui {

/// Knows a world's screens and which of them are open. That is a list and no stack: nothing leads "back".
class UICanvasManager final : public IUICanvasManager, public IInitializable, public IDisposable, public Injectable {
 public:
  INJECTED(UICanvasManager,
           (zeph::IZephLogger & log, const CanvasUIsAccessor& screens, const IVisualAccessor& visuals));
  INJECT(UICanvasManager, (IDecorationMode * decorationMode, SignalBus& signals, const Input* input));
  ~UICanvasManager() override;
  void Initialize() override;
  // The callbacks capture this, so they must be dropped before the manager goes.
  void Dispose() override { listening_.clear(); }

  void RequestCanvasWith(const std::string& identifier, const std::any& data, CanvasOpenType openType) override;
  void CloseCanvas(const std::string& identifier, CloseOptions options = {}) override;
  void CloseAllCanvases(bool ignoreStatic) override;
  void EnableUI(const std::string& identifier) override { SwitchUI(identifier, true); }
  void DisableUI(const std::string& identifier) override { SwitchUI(identifier, false); }

  bool IsCanvasOpen(const std::string& identifier) const override;
  bool IsOneCanvasOpen(const std::vector<std::string>& identifiers) const override;
  bool IsAnyPopupOpen() const override;
  bool IsMakingRoom() const override { return makingRoom_ > 0; }
  bool IsDecorationModeActive() const override { return isDecorationModeActive_; }
  bool IsPlayerTouching() const override;

  void RegisterCanvas(const std::string& identifier, IBaseCanvasUI& canvas) override;
  void UnregisterCanvas(const std::string& identifier) override;
  // True only while the canvas lives: the name of a destroyed screen can be loaded again.
  bool IsUILoadedBefore(const std::string& identifier) const override { return Find(identifier); }
  bool IsInitialized() const override { return isInitialized_; }
  // Called by the loader once its screens are made; Initialize does not set the flag.
  void SetInitialized() override { isInitialized_ = true; }

  zeph::AsyncTaskQueue& AsyncTaskQueue() override { return *taskQueue_; }
  // Changing the number has no effect on the queue until UpdateState runs.
  int& DisableRequestCounter() override { return disableRequestCounter_; }
  void UpdateState() override;

  // For developers
  /// In the order in which they were registered.
  std::vector<std::string> Identifiers() const;
  /// With the data that the screen itself suggests.
  void RequestSample(const std::string& identifier);

 private:
  // The canvas belongs to its scene object. The Ref turns empty when that is destroyed, and the
  // entry then counts as not registered.
  struct Screen {
    std::string identifier;
    Ref<IBaseCanvasUI> canvas;
  };
  // Null for an unknown name and for a destroyed canvas alike.
  IBaseCanvasUI* Find(const std::string& identifier) const;
  bool IsLeftOut(const std::string& identifier) const;
  bool IsDynamicCanvasOpen() const;
  // Never returns without a match: it logs and throws if the screen is missing or its data type
  // differs.
  IBaseCanvasUI& CanvasFor(const std::string& identifier, const std::any& data) const;
  IBaseCanvasUI::CloseRequest CloseRequestOf(const std::string& identifier);
  void CloseMany(bool ignoreStatic, CloseOptions options);
  void OpenStaticCanvases();
  void SwitchUI(const std::string& identifier, bool isOn);

  zeph::IZephLogger& log_;
  const CanvasUIsAccessor& screens_;
  const IVisualAccessor& visuals_;
  IDecorationMode* decorationMode_ = nullptr;
  const Input* input_ = nullptr;  // none without a window or a driver
  Owned<zeph::AsyncTaskQueue> taskQueue_;
  std::vector<Screen> registry_;
  // In the order of opening, each name once; static screens remain in it while closed.
  std::vector<std::string> openCanvases_;
  // The sequence number goes up with each request that reaches OnOpened. The other two count
  // holds, so that they can be nested.
  int screenSequenceID_ = 0, disableRequestCounter_ = 0, makingRoom_ = 0;
  bool isDecorationModeActive_ = false, isInitialized_ = false, areStaticsClosed_ = false;
  Subscriptions listening_;
};

}  // namespace ladle::world::inline ui
