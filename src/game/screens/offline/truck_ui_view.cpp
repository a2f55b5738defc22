/*
 * Writes two texts: the truck's hours of earning, counted from the present clock time, and its
 * income per hour. Opening subscribes to two sources, the truck's own data and the currency that
 * it accumulates, and keeps both subscriptions in whileOpen_. Either one leads to Show, which
 * reads everything anew, so no figure is carried over between calls.
 */
#include <chrono>
#include <cmath>

#include "engine/ui/graphics/label.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "kernel/clock.hpp"
#include "kernel/describe.hpp"
#include "kernel/loop.hpp"

namespace ladle::world::inline ui {

/// Shows the truck that sells while the game is closed.
class TruckUIView final : public UICanvasBase<> {
  DESCRIBED(TruckUIView);
  void OnUIOpened() override;
  void Show();

  Ref<Label> hoursText_, incomePerHourText_;
  OfflineEarningAccessor* truck_ = nullptr;
  EconomyContextAccessor* economy_ = nullptr;
  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  WANTS(TruckUIView, truck_, economy_, times_);
};

FIELDS_OF(TruckUIView, CanvasUI, hoursText_, incomePerHourText_)

/// Whatever the player buys changes what the truck earns, and his balance.
void TruckUIView::OnUIOpened() {
  whileOpen_ += truck_->RegisterToDataChange([this] { Show(); });
  whileOpen_ += economy_->Get(truck_->AccumulatedIncome().Identifier()).RegisterToDataChange([this](auto&) { Show(); });
}

void TruckUIView::Show() {
  // Rounding comes after the change to minutes: 1.999 hours are 119.94 minutes and become 120,
  // where cutting off the fraction would leave 119.
  const std::chrono::minutes span(std::lround(truck_->HoursOfEarningFrom(Loop::current().clock().steadyUtc()) * 60));
  hoursText_->setText(times_->ConvertToStringLimited(span, 2));
  incomePerHourText_->setKey("Common/perHour", {{"0", truck_->CurrentIncomePerHour().GetReadableName()}});
}

}  // namespace ladle::world::inline ui
