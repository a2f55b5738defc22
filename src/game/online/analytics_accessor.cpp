#include "game/online/analytics_accessor.hpp"

namespace ladle::world {

AnalyticsAccessor::AnalyticsAccessor(AnalyticsController& controller) : controller_(controller) {}

}  // namespace ladle::world
