#pragma once
#include <string>

#include "foundation/numbers/big_num.hpp"

/// Families of signals. Who listens to one hears all of its signals that are fired with fireAbstract().
namespace ladle::world::inline events {

/// What belongs to the save has changed.
struct IDataChangeSignal {};

/// So has an amount, which happens all the time.
struct ISmallerChangeSignal {
  zeph::BigNum ChangeAmount;
};

/// Something has been bought that the player gets when a timer ends.
struct IPurchaseEvent {
  std::string TimelineEventIdentifier;  // of that timer
  std::string Identifier, Type;         // of what was bought
};

}  // namespace ladle::world::inline events
