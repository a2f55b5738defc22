#pragma once
#include <string>

namespace ladle::world {

enum class CanvasOpenType { Default, ClearStack, Additive, Static };

/// Opens the game's screens.
class IUICanvasManager {
 public:
  virtual ~IUICanvasManager() = default;
  virtual void RequestCanvas(const std::string& uiIdentifier, CanvasOpenType openType = CanvasOpenType::Default) = 0;
  virtual bool IsCanvasOpen(const std::string& uiIdentifier) const = 0;
};

}  // namespace ladle::world
