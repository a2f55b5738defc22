#include "game/startup/terms_ui.hpp"

#include "engine/ui/frame.hpp"
#include "kernel/class.hpp"

namespace ladle::inline startup {

FIELDS(TermsUI, frame_)
METHODS(TermsUI, ButtonClicked)

void TermsUI::Show() {
  frame_->open().forget();
}

void TermsUI::Hide() {
  frame_->close().forget();
}

}  // namespace ladle::inline startup
