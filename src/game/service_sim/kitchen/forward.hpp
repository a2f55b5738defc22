#pragma once

// The classes of the kitchen, for headers that only name them.

namespace ladle::world {
class DeliveryPackModel;
class OrderManager;
class OrderMono;
class OrderMonoPool;
class OrderPoint;
class OrderTable;
class PlateModel;
class TrayModel;
}  // namespace ladle::world
