/*
 * Declares the daily reward button with the parts it changes, the services it asks for and the
 * places it hands to the popup. The countdown decides when the look changes, and a click only
 * requests the canvas.
 */
#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "game/economy/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline ui {

class ExclamationAnimation;

/// Counts down to the next daily reward, and calls when it is ready.
class DailyRewardViewUI final : public Component {
 public:
  void ButtonClicked();

 private:
  DESCRIBED(DailyRewardViewUI);
  void started() override;
  // Started once by started() and then loops without an exit of its own. It calls ShowReady only
  // when readiness changes, but renews the text on each pass while waiting.
  Task<> CountDown();
  void ShowReady(bool isReady);

  Ref<Box> face_, tag_;
  Ref<ExclamationAnimation> exclamation_;
  Ref<Object> buttonBgParticle_;
  Ref<Label> countdownText_;
  // Passed to the time converter along with the time left.
  int maxTimeElementCount_ = 2;
  std::string readyTextKey_;
  // Where the rewards fly to
  Ref<Rectangle> decotPos_;
  Ref<CanvasGroup> bottomCanvas_, tickets_;

  DailyRewardAccessor* rewards_ = nullptr;
  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  WANTS(DailyRewardViewUI, rewards_, times_, canvases_, screens_);
};

}  // namespace ladle::world::inline ui
