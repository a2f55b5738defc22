#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "kernel/describe.hpp"
#include "kernel/event.hpp"
#include "kernel/task.hpp"

namespace ladle {

struct StorePrice {
  double amount = 0;
  std::string currencyCode;  // "USD"
};

/// Says that something is paid for.
struct StoreReceipt {
  std::string transactionId, productId;
  std::string note;  // as it was given with the order
  DESCRIBED(StoreReceipt);
};

struct StoreAnswer {
  enum class Verdict { Approved, Refused, Unreachable };
  Verdict verdict = Verdict::Refused;
  StoreReceipt receipt{};  // of what is approved
};

/// Whoever takes money for the game. It keeps each receipt, also when the game is killed, until the game has said that
/// the goods are safe with it.
class Store {
 public:
  virtual ~Store() = default;

  // Prices. Nothing is sold before they are there.
  /// Has them fetched, for as long as that takes. Calls back when they are there, which may be at once.
  virtual Subscription whenPricesAreReady(std::function<void()> callback) = 0;
  /// None before that, and for what is not on sale.
  virtual std::optional<StorePrice> priceOf(const std::string& productId) const = 0;

  /// Never throws, and may take any time.
  virtual Task<StoreAnswer> buy(std::string productId, std::string note) = 0;
  /// The notes of the orders that it is still thinking about.
  virtual const std::vector<std::string>& unanswered() const = 0;
  /// The oldest first.
  virtual std::vector<StoreReceipt> unfinished() const = 0;
  /// Forgets the receipt, if there is one.
  virtual void finish(const std::string& transactionId) = 0;
};

}  // namespace ladle
