#pragma once
#include <any>
#include <functional>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline events {
enum class UIType;
}

namespace ladle::zeph::inline util {
class AsyncTaskQueue;
}

namespace ladle::world {

enum class CanvasOpenType {
  Default,     // as the screen says; ClearStack if it says Default too
  ClearStack,  // closes all that is open first
  Additive,    // on top of what is open
  Static,      // of a screen: open from the start, never switched off, and opened again when no other is left
};
ENUM(CanvasOpenType, Default, ClearStack, Additive, Static)

/// What the canvas manager needs of a screen. Screens derive from UICanvasBase, which does all of it.
class IBaseCanvasUI {
 public:
  using CloseRequest = std::function<void(bool muteCloseAudio)>;
  virtual ~IBaseCanvasUI() = default;

  virtual CanvasOpenType GetDefaultOpenType() const = 0;
  virtual UIType GetUIType() const = 0;
  virtual Canvas* GetRootCanvas() const = 0;
  virtual void SetCanvasIdentifier(const std::string& identifier) = 0;
  /// What it is opened with; void for nothing.
  virtual const std::type_info& DataType() const = 0;
  /// Such data that fits the world as it is now, for developers who want to look at the screen.
  virtual std::any SampleData() = 0;
  /// It greets the player as soon as it is there, as a new world's intro does.
  virtual bool OpensWhenRegistered() const = 0;

  virtual void OnOpened(int screenID, const std::any& data, CloseRequest closeRequest) = 0;
  virtual void OnClosed(bool closedByFullscreen) = 0;
  /// Begins to come into sight, or to leave it.
  virtual void Appear() = 0;
  virtual void Disappear(bool muteCloseAudio) = 0;
};

struct CloseOptions {
  bool closedByFullscreen = false;
  bool openStatic = true;  // the static ones come back after the last other one, even if that gave way to a full screen
  bool muteCloseAudio = false;
};

/// The only way to open and close a world's screens. Their identifiers come from the CanvasUIsAccessor.
///
/// It refuses nothing because of what is open: whoever opens a popup that the player has not asked for waits until
/// IsAnyPopupOpen() and IsDecorationModeActive() are false, or takes a turn in the AsyncTaskQueue().
class IUICanvasManager {
 public:
  virtual ~IUICanvasManager() = default;

  // Opening. A request for a screen that is unknown or wants other data throws, and changes nothing. One for a screen
  // that this world does without (its record has no address) is passed over.
  void RequestCanvas(const std::string& identifier, CanvasOpenType openType = CanvasOpenType::Default) {
    RequestCanvasWith(identifier, {}, openType);
  }
  template <class T>
  void RequestCanvas(const std::string& identifier, T data, CanvasOpenType openType = CanvasOpenType::Default) {
    RequestCanvasWith(identifier, std::any(std::move(data)), openType);
  }
  virtual void RequestCanvasWith(const std::string& identifier, const std::any& data, CanvasOpenType openType) = 0;

  // Closing. It counts at once; the screen's frame may still be seen leaving. One that is not open hears of it too.
  virtual void CloseCanvas(const std::string& identifier, CloseOptions options = {}) = 0;
  virtual void CloseAllCanvases(bool ignoreStatic) = 0;
  /// Switch a screen's object on and off, and nothing else.
  virtual void EnableUI(const std::string& identifier) = 0;
  virtual void DisableUI(const std::string& identifier) = 0;

  // What is open
  virtual bool IsCanvasOpen(const std::string& identifier) const = 0;
  virtual bool IsOneCanvasOpen(const std::vector<std::string>& identifiers) const = 0;
  /// Anything but the head-up display and the developers' screen.
  virtual bool IsAnyPopupOpen() const = 0;
  /// Screens are being closed to make room for one that was requested.
  virtual bool IsMakingRoom() const = 0;
  virtual bool IsDecorationModeActive() const = 0;
  /// He has a finger on the screen, and may be moving the camera.
  virtual bool IsPlayerTouching() const = 0;

  // What there is
  /// Throws for an identifier that is taken.
  virtual void RegisterCanvas(const std::string& identifier, IBaseCanvasUI& canvas) = 0;
  /// Destroys the screen.
  virtual void UnregisterCanvas(const std::string& identifier) = 0;
  virtual bool IsUILoadedBefore(const std::string& identifier) const = 0;
  /// The screens that come with the world are registered.
  virtual bool IsInitialized() const = 0;
  virtual void SetInitialized() = 0;

  // Popups that take turns
  /// It waits while a full screen is open, which the manager sees to, and while the counter is above 0.
  virtual zeph::AsyncTaskQueue& AsyncTaskQueue() = 0;
  virtual int& DisableRequestCounter() = 0;
  /// After the counter has changed.
  virtual void UpdateState() = 0;
};

}  // namespace ladle::world
