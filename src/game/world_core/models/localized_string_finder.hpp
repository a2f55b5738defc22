#pragma once
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

/// For buttons and clips to call: all labels on its object and below it look their texts up again.
class LocalizedStringFinder final : public Component {
 public:
  void FindLocalizedStrings();

 private:
  DESCRIBED(LocalizedStringFinder);
};

}  // namespace ladle::world
