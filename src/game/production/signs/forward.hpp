#pragma once

// The signs in the world, for headers that only name them.

namespace ladle::world {
class BoostedStockUIShowerView;
class BoostWorldUIShower;
class CircleProgressUIView;
class CookWorldUIShower;
class CustomerWorldUIShower;
class DeliveryWorldUIShowerView;
class IconedCircleProgressUIView;
class NegativeIconedWorldUI;
class ProductCutUI;
class ProductStockUIShowerView;
class RisingAmounts;
}  // namespace ladle::world
