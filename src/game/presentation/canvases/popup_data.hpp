#pragma once
#include <functional>
#include <string>

/// What other screens open these popups with.
namespace ladle::world::inline ui {

struct InfoPopupUIData {
  std::function<void()> OpenPreviousCanvas{};  // the way back to the screen that is explained, if there is one
};

struct ProductToRecipeUICanvasData {
  std::string ProductIdentifier;
  std::string OpenType = "Popup";
};

}  // namespace ladle::world::inline ui
