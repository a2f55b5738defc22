#pragma once
#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::inline startup {

/// Shows a new player the terms, on the loading screen. "support.json" knows where they can be read.
class TermsUI final : public Component {
 public:
  /// In the player's own language, also where the game cannot speak it yet.
  void Show(const std::string& locale);
  void Hide();
  void ButtonClicked() { continueClicked_(); }
  void ReadTerms();
  void ReadPrivacyPolicy();
  Event<>& ContinueClicked() { return continueClicked_; }

 private:
  DESCRIBED(TermsUI);
  Ref<Frame> frame_;
  Event<> continueClicked_;
  Device* device_ = nullptr;
  Content* content_ = nullptr;
  WANTS(TermsUI, device_, content_);
};

}  // namespace ladle::inline startup
