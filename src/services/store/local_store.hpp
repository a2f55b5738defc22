#pragma once
#include <filesystem>

#include "engine/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/line/service_line.hpp"
#include "services/store/store.hpp"

namespace ladle {

/// What the stand-in sells, from assets/store.json.
struct PriceList {
  struct Product {
    std::string id;
    double price = 0;
    DESCRIBED(Product);
  };
  std::string currencyCode;
  std::vector<Product> products;

  const Product* find(const std::string& id) const;
  DESCRIBED(PriceList);
};

/// Stands in for it: takes no money, and approves after a moment. Its receipts are a file.
class LocalStore final : public Lifetime, public Store {
 public:
  struct Line : ServiceLine {
    bool refuses = false;
    double seconds = 0.6;  // that it thinks about a purchase
    DESCRIBED(Line);
  };

  INJECTED(LocalStore, (PriceList prices, std::filesystem::path file, const Device& device));

  Line& line() { return line_; }

  Subscription whenPricesAreReady(std::function<void()> callback) override;
  std::optional<StorePrice> priceOf(const std::string& productId) const override;

  Task<StoreAnswer> buy(std::string productId, std::string note) override;
  const std::vector<std::string>& unanswered() const override { return unanswered_; }
  std::vector<StoreReceipt> unfinished() const override { return books_.unfinished; }
  void finish(const std::string& transactionId) override;

  struct Books {
    int sold = 0;
    std::vector<StoreReceipt> unfinished;
    DESCRIBED(Books);
  };

 private:
  Task<> fetchPrices();
  void openBooks();
  bool write(const Books& books) const;

  PriceList prices_;
  std::filesystem::path file_;
  const Device& device_;
  Line line_;
  Books books_;
  std::vector<std::string> unanswered_;
  bool arePricesAskedFor_ = false, arePricesReady_ = false;
  bool areOutOfReach_ = false;  // the books: nothing is sold then
  Event<> pricesCame_;
};

}  // namespace ladle
