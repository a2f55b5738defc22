#include "engine/controls/text_field.hpp"
#include "engine/device/string_tables.hpp"
#include "engine/scene/object.hpp"
#include "foundation/errors/errors.hpp"
#include "foundation/feedback/feedback_manager.hpp"
#include "foundation/region/bucket_region_provider.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "kernel/class.hpp"

namespace ladle::world::inline ui {

/// A letter to support, which the player's own mail program sends. What he has written stays until then; if he has no
/// such program, he learns where to write.
class FeedbackPopupUIView final : public UICanvasBase<> {
 public:
  void SendFeedbackClicked() {
    constexpr const char* regionNames[] = {"US", "EU", "ASIA"};
    const std::string letter = bugReportInputField_->text();
    const zeph::AuthUserInfo* user = authentication_->GetActiveUser();
    if (!feedback_->OpenDefaultMailApplication(user ? user->userId : "", letter.empty() ? "E#" : letter,
                                               regionNames[int(regions_->GetRegionID())])) {
      const std::string advice = texts_->text({"Settings", "noMail", {{"0", feedback_->MailAddress()}}});
      return errors_->Alert(advice, texts_->text("Settings", "codeOk")).forget();
    }
    bugReportInputField_->setText({});
    RequestClose();
  }

 private:
  DESCRIBED(FeedbackPopupUIView);
  Ref<TextField> bugReportInputField_;

  zeph::ZephFeedbackManager* feedback_ = nullptr;
  zeph::IAuthenticationManager* authentication_ = nullptr;
  zeph::BucketRegionProvider* regions_ = nullptr;
  zeph::IErrorHandler* errors_ = nullptr;
  StringTables* texts_ = nullptr;
  WANTS(FeedbackPopupUIView, feedback_, authentication_, regions_, errors_, texts_);
};

FIELDS_OF(FeedbackPopupUIView, CanvasUI, bugReportInputField_)
METHODS(FeedbackPopupUIView, SendFeedbackClicked)

}  // namespace ladle::world::inline ui
