#pragma once
#include <any>
#include <string>

#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/clock.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline ui {

/// What all screens share; they derive from UICanvasBase below. It stands beside the screen's Canvas. A Frame there
/// brings the screen in and out with its motion and sounds, and its close button and backdrop lead to OnDismissed().
///
/// A screen is closed from the moment that it is asked to, and still seen until its frame has left. So it stops
/// listening in OnUIClosed(), but leaves its picture alone. Each hook may come twice in a row.
class CanvasUI : public Component, public IBaseCanvasUI {
 public:
  CanvasOpenType GetDefaultOpenType() const final { return canvasOpenType_; }
  UIType GetUIType() const final { return uiType_; }
  Canvas* GetRootCanvas() const final;
  void SetCanvasIdentifier(const std::string& identifier) final { canvasIdentifier_ = identifier; }
  bool OpensWhenRegistered() const override { return false; }
  void OnOpened(int screenID, const std::any& data, CloseRequest closeRequest) final;
  void OnClosed(bool closedByFullscreen) final;
  void Appear() final;
  void Disappear(bool muteCloseAudio) final;

  /// The only way for a screen to close itself. Nothing before its first opening.
  void RequestClose(bool muteCloseAudio = false);
  /// The same for buttons.
  void Close() { RequestClose(); }

 protected:
  CanvasUI();
  DESCRIBED(CanvasUI);
  /// Once, when the world makes its screens.
  virtual void OnAwake() {}
  virtual void OnUIClosed(bool closedByFullscreen) { (void)closedByFullscreen; }
  /// The player has tapped the frame's close button or backdrop.
  virtual void OnDismissed() { RequestClose(); }

  /// For the work of this opening: cancelled after OnUIClosed(), and before the next OnUIOpened().
  CancelToken CloseCancellationToken() const { return opening_.token(); }
  const std::string& CanvasIdentifier() const { return canvasIdentifier_; }
  // For analytics
  int ScreenSequenceID() const { return screenSequenceID_; }
  std::chrono::milliseconds TimeOpen() const;

  zeph::IZephLogger& Logger() const { return *logger_; }
  SignalBus& Signals() const { return *signals_; }
  /// Ended after OnUIClosed(), and before the next OnUIOpened().
  Subscriptions whileOpen_;

 private:
  virtual void Open(const std::any& data) = 0;
  void created() final;
  void EndOpening();
  Task<> Leave(Frame& frame, bool isMute);

  CanvasOpenType canvasOpenType_ = CanvasOpenType::Default;
  UIType uiType_;

  zeph::IZephLogger* logger_ = nullptr;
  SignalBus* signals_ = nullptr;
  std::string canvasIdentifier_;
  CloseRequest closeRequest_;
  CancelSource opening_;
  int screenSequenceID_ = 0;
  Utc screenOpenTime_{};
  Subscription dismissal_;
  WANTS(CanvasUI, logger_, signals_);
};

/// Base of a screen that is opened with data of exactly this type. It is never Static.
///
///   FIELDS_OF(PantryView, CanvasUI, list_)
template <class T = void>
class UICanvasBase : public CanvasUI {
 public:
  const std::type_info& DataType() const final { return typeid(T); }
  std::any SampleData() final { return Sample(); }

 private:
  virtual void OnUIOpened(const T& data) = 0;
  /// What the driver's `open` gives it.
  virtual T Sample() = 0;
  void Open(const std::any& data) final { OnUIOpened(std::any_cast<const T&>(data)); }
};

/// Base of a screen that needs none.
template <>
class UICanvasBase<void> : public CanvasUI {
 public:
  const std::type_info& DataType() const final { return typeid(void); }
  std::any SampleData() final { return {}; }

 private:
  virtual void OnUIOpened() {}
  void Open(const std::any&) final { OnUIOpened(); }
};

}  // namespace ladle::world::inline ui
