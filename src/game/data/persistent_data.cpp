/*
 * Names the fields under which the small records of both saves are stored, and turns values into
 * them. A kernel Value becomes a pair of type name and text, and a currency amount of any size
 * becomes a whole number with a power of ten.
 */
#include "game/data/persistent_data.hpp"

#include <cmath>

#include "kernel/text.hpp"
#include "kernel/value.hpp"

namespace ladle::inline data {

FIELDS(PersistentCurrencyData, currencyValue)
FIELDS(UnlockTimeData, identifier, progressionID, eventName, completionTime, startTime)
FIELDS(PersistentDataStoreObject, type, value)
FIELDS(CurrencyValueMediator, identifier, value, exponential)
FIELDS(RevenueBoostShopOfferData)
FIELDS(ManagerOfferData, offlineEarningMaxTimeInHours, totalExistTime, managerIconAddress)
FIELDS(OfferContentData, contentType, currencyContent, doubleRevenueContent, managerOfferContent)
FIELDS(PersistentShopOfferData, identifier, state, contentTypesInOffer, offerActivationDuration, purchasesBefore)

PersistentDataStoreObject PersistentDataStoreObject::FromValue(const Value& value) {
  return {std::string(value.typeName()), value.text()};
}

OfferContentData::OfferContentData(const CurrencyValue& currency) {
  zeph::BigNum amount = currency.Amount();
  // At most six powers of ten stay in value and the rest goes to exponential: Exp() of 9 gives 6
  // and 3, Exp() of 4 gives 4 and 0. As digits is never above Exp(), the unsigned subtraction
  // cannot wrap.
  unsigned digits = std::min(amount.Exp(), 6u);
  currencyContent = {currency.Identifier(), saturate<int>(amount.Align(amount.Exp() - digits).Value()),
                     amount.Exp() - digits};
}

}  // namespace ladle::inline data
