#pragma once
#include <string>

#include "kernel/describe.hpp"

namespace ladle::world {

/// How an order or one of its dishes is shown.
enum class BixOrderStatus { InQueue, Cooking, Ready, Canceled, Completed, Delivered };
ENUM(BixOrderStatus, InQueue, Cooking, Ready, Canceled, Completed, Delivered)

/// What an OrderUpdateEvent tells. Listeners copy what they keep.
struct OrderUIData {
  int ID = 0;  // negative for a delivery
  BixOrderStatus Status{}, Food1Status{}, Food2Status{};
  std::string Icon{};
  std::string Food1{}, Food2{};  // recipes
};

}  // namespace ladle::world
