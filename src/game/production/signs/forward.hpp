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
class PassUnlockTimerButtonWorldUI;
class ProductCutUI;
class ProductStockUIShowerView;
class UnlockableWorldUIArrow;
class UnlockableWorldUIShowerView;
class UnlockTimerWorldUIManager;
}  // namespace ladle::world
