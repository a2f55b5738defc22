#pragma once
#include <string>

/// What the screens of an event world are opened with. They follow its state by themselves.
namespace ladle::world::inline ui {

struct EventWorldPopupCanvasData {
  std::string WorldID;
  std::string OpenType = "Button";
};

struct EventWorldUICanvasViewData {
  std::string WorldIdentifier;
};

struct EventPassUIData {
  std::string OpenType;
  std::string WorldId;
};

}  // namespace ladle::world::inline ui
