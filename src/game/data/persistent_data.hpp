#pragma once
#include <string>
#include <vector>

#include "foundation/collections/serializable_dictionary.hpp"
#include "game/data/values/currency_value.hpp"
#include "game/data/values/records.hpp"
#include "game/data/values/time_stamp.hpp"
#include "kernel/forward.hpp"

/// What the save of a world and the save of the universe have in common.
///
/// Saves are plain records whose fields are named as in their JSON; a field that a text lacks keeps the value it has in
/// a new record. Controllers get the save itself; everybody else gets a const one, which shows every change and allows
/// none. copyFields() makes one save the same as another.
namespace ladle::inline data {

/// A balance.
struct PersistentCurrencyData {
  CurrencyValue currencyValue;

  const std::string& Identifier() const { return currencyValue.Identifier(); }
  zeph::BigNum Amount() const { return currencyValue.Amount(); }
  void SetIdentifier(std::string identifier) { currencyValue = {std::move(identifier), Amount()}; }
  void SetAmount(zeph::BigNum amount) { currencyValue = {Identifier(), amount}; }
  DESCRIBED(PersistentCurrencyData);
};

/// A timer that goes on while the game is closed.
struct UnlockTimeData {
  std::string identifier;     // of what it is for
  std::string progressionID;  // of the timer itself
  std::string eventName;
  TimeStamp completionTime, startTime;
  DESCRIBED(UnlockTimeData);
};

/// A variable of a flow graph or tutorial: a value of any type as text.
struct PersistentDataStoreObject {
  std::string type, value;  // "System.Int32", "5"

  static PersistentDataStoreObject FromValue(const Value& value);
  DESCRIBED(PersistentDataStoreObject);
};

/// What loading, saving and the store of variables know of a save.
struct IPersistentData {
  IPersistentData() = default;
  IPersistentData(const IPersistentData&) = delete;
  IPersistentData& operator=(const IPersistentData&) = delete;

  std::string stateDataVersion;  // of the content that it belongs to
  TimeStamp stateTimeStamp;      // when it was last saved
  int progressionCounter = 0;    // the save that got further wins
  zeph::SerializableDictionary<std::string, PersistentDataStoreObject> flowGraphDictionary;
};

// The contents of offers

enum class ShopContentType { CurrencyOffer = 0, RevenueBoostOffer = 10, ManagerOffer = 20 };
ENUM(ShopContentType, CurrencyOffer, RevenueBoostOffer, ManagerOffer)

/// value * 10^exponential
struct CurrencyValueMediator {
  std::string identifier = "SC";
  int value = 0;
  unsigned exponential = 0;

  CurrencyValue GetCurrencyValue() const { return {identifier, zeph::BigNum(value, exponential)}; }
  DESCRIBED(CurrencyValueMediator);
};

struct RevenueBoostShopOfferData {
  DESCRIBED(RevenueBoostShopOfferData);
};

struct ManagerOfferData {
  float offlineEarningMaxTimeInHours = 0, totalExistTime = 0;
  std::string managerIconAddress;
  DESCRIBED(ManagerOfferData);
};

/// One thing that an offer grants: the content that `contentType` names.
struct OfferContentData {
  ShopContentType contentType = ShopContentType::CurrencyOffer;
  CurrencyValueMediator currencyContent;
  RevenueBoostShopOfferData doubleRevenueContent;
  ManagerOfferData managerOfferContent;

  OfferContentData() = default;
  /// Cuts off what the mediator's whole number cannot hold.
  explicit OfferContentData(const CurrencyValue& currency);
  DESCRIBED(OfferContentData);
};

struct PersistentShopOfferData {
  std::string identifier;
  int state = 0;
  Records<OfferContentData> contentTypesInOffer;
  float offerActivationDuration = 0;
  int purchasesBefore = -1;  // of it, when it was last offered; unknown in old saves
  DESCRIBED(PersistentShopOfferData);
};

}  // namespace ladle::inline data
