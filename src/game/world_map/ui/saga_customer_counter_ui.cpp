#include "engine/scene/component.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/economy/service/customer_accessor.hpp"
#include "kernel/describe.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

/// The guests of all worlds together, counted again every few seconds while it is shown.
class SagaCustomerCounterUI final : public Component {
  DESCRIBED(SagaCustomerCounterUI);
  void enabled() override {
    counting_ = {};
    Count(counting_.token()).forget();
  }
  void disabled() override { counting_.cancel(); }

  Task<> Count(CancelToken token) {
    for (;;) {
      totalServedText_->setKey("Map/totalServed", {{"0", customers_->GetUniverseTotalServedCustomerCount()}});
      co_await seconds(5, token);
    }
  }

  Ref<Label> totalServedText_;
  CustomerAccessor* customers_ = nullptr;
  CancelSource counting_;
  WANTS(SagaCustomerCounterUI, customers_);
};

FIELDS(SagaCustomerCounterUI, totalServedText_)

}  // namespace ladle::world::inline ui
