#pragma once
#include <string>

namespace ladle::world::inline controllers {

/// Changes the menu: the few recipes that the restaurant offers.
class IMenuDeckController {
 public:
  virtual ~IMenuDeckController() = default;
  virtual void AddToMenuDeck(const std::string& newIdentifier) = 0;
  virtual void ChangeMenuDeck(const std::string& newIdentifier, const std::string& oldIdentifier) = 0;
};

}  // namespace ladle::world::inline controllers
