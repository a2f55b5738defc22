#pragma once

// The classes of the restaurant's service, for headers that only name them.

namespace ladle::world {
class Cashier;
class Customer;
class CustomerModel;
class CustomerQueue;
class Food;
class IOrderTaker;
class IServedOrder;
class IWaiterDispatcher;
struct Order;
class OrderCreator;
class Table;
}  // namespace ladle::world
