/*
 * Brings a panel into sight for a few seconds when DTAreaCalled arrives, while pieces fly. Receive
 * starts the flight, lifts the panel and plays one sequence of drop, stay and return, and SetDrop
 * turns its progress into a position. Both share drop_, from which a new call takes over a running
 * sequence.
 */
#include <algorithm>

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/presentation/flights/flight_mono.hpp"
#include "game/presentation/hud/hud_lift.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

/// The counter of decoration tokens outside of the decoration mode. It drops in from the top edge while some fly to it.
class DecorationTokenPanel final : public Component {
 public:
  INJECT(DecorationTokenPanel, (SignalBus & signals)) {
    listening_ = signals.on<DTAreaCalled>([this](const DTAreaCalled& call) { Receive(call); });
  }

 private:
  DESCRIBED(DecorationTokenPanel);
  void Receive(const DTAreaCalled& call);
  void SetDrop(float drop);

  Ref<CanvasGroup> canvasGroup_;
  Ref<FlightMono> flightMono_;
  int mostPieces_ = 10;
  float shownY_ = 0, hiddenY_ = 0, moveTime_ = 0.35f, stayTime_ = 2.2f;

  float drop_ = 0;  // 1 is all in sight
  HudLift lift_;
  Tween motion_;
  Subscription listening_;
};

FIELDS(DecorationTokenPanel, canvasGroup_, flightMono_, mostPieces_, shownY_, hiddenY_, moveTime_, stayTime_)

void DecorationTokenPanel::Receive(const DTAreaCalled& call) {
  zeph::BigNum amount = call.CurrencyValue.Amount();
  // The pieces are held between 1 and mostPieces_: with 10, an amount of 250 flies as 10 pieces,
  // and an amount of 0 still as one.
  flightMono_->FlyToAssigned(std::clamp(amount.ToInt(), 1, mostPieces_), amount, call.RectTransform);

  auto setDrop = [this](float drop) { SetDrop(drop); };
  lift_.Lift(*canvasGroup_, 0, moveTime_ + stayTime_ + moveTime_);
  SetDrop(drop_);
  motion_.kill();
  // The way in starts at drop_ and not at 0, so a call during the return turns the panel round
  // where it is.
  motion_ = Sequence(*this)
                .append(tweenValue(*this, drop_, 1, moveTime_, setDrop).ease(Ease::OutBack))
                .wait(stayTime_)
                .append(tweenValue(*this, 1, 0, moveTime_, setDrop).ease(Ease::InQuad))
                .call([this] {
                  lift_.Drop();
                  // The panel rests at shownY_ with drop_ at 0, which is why Receive sets the
                  // position again before it moves. SetDrop writes drop_ too, so the 0 has to come
                  // after it.
                  SetDrop(1);
                  drop_ = 0;
                })
                .play(scene());
}

void DecorationTokenPanel::SetDrop(float drop) {
  drop_ = drop;
  Rectangle& rectangle = need<Rectangle>(object());
  // Nothing limits drop to 1, so the overshoot of OutBack carries the panel a little past shownY_.
  rectangle.setAnchoredPosition({rectangle.anchoredPosition().x, hiddenY_ + (shownY_ - hiddenY_) * drop});
}

}  // namespace ladle::world::inline ui
