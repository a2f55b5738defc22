#pragma once
#include <string>

#include "foundation/collections/serializable_dictionary.hpp"
#include "foundation/numbers/big_num.hpp"
#include "kernel/injected.hpp"
#include "kernel/lifetime.hpp"

namespace ladle::zeph::inline util {
class ZephRegionProvider;
}

namespace ladle::inline data {
struct CasualCarData;
struct CustomerEconomicData;
struct CustomerSatisfactionData;
struct EconomicData;
class CurrencyValue;
class IUserDataAccess;
struct PersistentStateData;
struct PersistentUniverseStateData;
struct TipBoxData;
struct Vector2;
}  // namespace ladle::inline data

/// What the content and the save say of guests, and of others who come to the restaurant.
namespace ladle::world {

inline namespace controllers {

/// Tells the player's document in the cloud how many guests he has served, and where he lives, for the leaderboards.
class CustomerController final : public IInitializable, public Lifetime {
 public:
  INJECTED(CustomerController, (const PersistentStateData& state, const PersistentUniverseStateData& universeState,
                                IUserDataAccess& document, zeph::ZephRegionProvider* region));
  void Initialize() override;

  /// Call it when guests have been counted; the counts themselves are the leaderboard's.
  void IncreaseServedCustomerCount(int count);
  std::string GetUniverseTotalServedCustomerCount() const;
  std::string GetWorldTotalServedCustomerCount() const;

 private:
  const PersistentStateData& state_;
  const PersistentUniverseStateData& universeState_;
  IUserDataAccess& document_;
  zeph::ZephRegionProvider* region_;
};

class CustomerSatisfactionController final {
 public:
  INJECTED(CustomerSatisfactionController, (PersistentStateData & state));
  void SetSatisfaction(float satisfaction);
  void SetInitialized();

 private:
  PersistentStateData& state_;
};

class InspectorController final {
 public:
  INJECTED(InspectorController, (PersistentStateData & state));
  void SetFineAmount(const CurrencyValue& amount);
  void SetInspectingStatus(bool inspecting);
  void FirstPopupHappened();

 private:
  PersistentStateData& state_;
};

}  // namespace controllers

inline namespace accessors {

class IVisualAccessor;
class LevelAccessor;

class CustomerAccessor final {
 public:
  INJECTED(CustomerAccessor, (const EconomicData& economicData, const IVisualAccessor& visuals,
                              const LevelAccessor& level, CustomerController& controller));

  const CustomerEconomicData& CustomerData() const { return data_; }
  const std::string& CustomerAddress() const;
  float MovementSpeed() const;
  int CustomerMinimumSpawnPerMin() const;
  /// At the restaurant's level.
  int CurrentSpawnPerMin() const;

  void IncreaseServedCustomerCount(int count) { controller_.IncreaseServedCustomerCount(count); }
  std::string GetUniverseTotalServedCustomerCount() const { return controller_.GetUniverseTotalServedCustomerCount(); }
  std::string GetWorldTotalServedCustomerCount() const { return controller_.GetWorldTotalServedCustomerCount(); }

 private:
  const CustomerEconomicData& data_;
  const IVisualAccessor& visuals_;
  const LevelAccessor& level_;
  CustomerController& controller_;
};

class CustomerSatisfactionAccessor final {
 public:
  INJECTED(CustomerSatisfactionAccessor, (const EconomicData& economicData, const PersistentStateData& state));

  float RateOfChange() const;
  float InitialSatisfaction() const;
  /// How much faster or slower guests come, by the satisfaction up to which it is so.
  const zeph::SerializableDictionary<float, float>& CustomerSpawnSpeedCoefficients() const;
  bool Initialized() const;
  float Satisfaction() const;

 private:
  const CustomerSatisfactionData& data_;
  const PersistentStateData& state_;
};

class CashierAccessor final {
 public:
  INJECTED(CashierAccessor, (const EconomicData& economicData));
  int TipPercentage() const;
  zeph::BigNum MaxTipAmount() const;
  const std::string& MaxTipIdentifier() const;

 private:
  const TipBoxData& data_;
};

/// Cars that only pass by.
class CarAccessor final {
 public:
  INJECTED(CarAccessor, (const EconomicData& economicData, const IVisualAccessor& visuals));
  const std::string& CarPrefabAddress() const { return address_; }
  int CarAmountPerSpawn() const;
  // Between the least and the most seconds
  const Vector2& DelayPerSpawn() const;
  const Vector2& DelayPerCar() const;

 private:
  const CasualCarData& data_;
  std::string address_;
};

}  // namespace accessors

}  // namespace ladle::world
