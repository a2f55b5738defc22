#pragma once
#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"

namespace ladle::inline startup {

/// Shows a new player the terms, on the loading screen.
class TermsUI final : public Component {
 public:
  void Show();
  void Hide();
  void ButtonClicked() { continueClicked_(); }
  Event<>& ContinueClicked() { return continueClicked_; }

 private:
  DESCRIBED(TermsUI);
  Ref<Frame> frame_;
  Event<> continueClicked_;
};

}  // namespace ladle::inline startup
