#pragma once
#include "engine/ui/graphics/box.hpp"

namespace ladle::world::inline ui {

/// Lets the Box beside it look switched off, while its button still answers.
class DisableableButton final : public Component {
 public:
  void SetVisualsEnabled(bool isEnabled);

 private:
  DESCRIBED(DisableableButton);
  Box::Style enabledBackground_ = Box::Style::Buy, disabledBackground_ = Box::Style::TooDear;
};

}  // namespace ladle::world::inline ui
