#include "engine/scene/object.hpp"
#include "game/boosts/offers/boost_listening.hpp"
#include "game/presentation/effects/drop_in.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

/// Somebody who has no more to do than to be there while his boost is offered.
class OfferingFigure final : public Component {
  DESCRIBED(OfferingFigure);
  void created() override {
    registered_ = ListenToBoost(*registrator_, boostType_, {BoostStateEnum::BoostOffered},
                                {[this](auto, auto&) { Show(true); }, [this](auto, auto&) { Show(false); }});
  }
  void Show(bool isShown) {
    if (!figure_) return;
    figure_->setActive(isShown);
    if (isShown) DropIn(*figure_);
  }

  BoostId boostType_ = BoostId::CutterBoost;
  Ref<Object> figure_;
  IBoostRegistrator* registrator_ = nullptr;
  Subscription registered_;
  WANTS(OfferingFigure, registrator_);
};
FIELDS(OfferingFigure, boostType_, figure_)

}  // namespace ladle::world
