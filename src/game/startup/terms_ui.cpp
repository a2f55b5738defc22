/*
 * Opens and closes the frame with the terms, and sends a tap on either document to the device as
 * the page to open. The locale is set before the frame opens.
 */
#include "game/startup/terms_ui.hpp"

#include "engine/content/content.hpp"
#include "engine/device/device.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/frame.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/data/support_settings.hpp"
#include "kernel/class.hpp"

namespace ladle::inline startup {

FIELDS(TermsUI, frame_)
METHODS(TermsUI, ButtonClicked, ReadTerms, ReadPrivacyPolicy)

void TermsUI::Show(const std::string& locale) {
  Label::setLocale(object(), locale);
  frame_->open().forget();
}

void TermsUI::Hide() {
  frame_->close().forget();
}

void TermsUI::ReadTerms() {
  // The settings are fetched at each tap; without them the tap does nothing.
  if (auto pages = content_->get<SupportSettings>("support.json")) device_->open(pages->termsOfServiceUrl);
}

void TermsUI::ReadPrivacyPolicy() {
  if (auto pages = content_->get<SupportSettings>("support.json")) device_->open(pages->privacyPolicyUrl);
}

}  // namespace ladle::inline startup
