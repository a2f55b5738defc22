#include "services/store/local_store.hpp"

#include <algorithm>

#include "engine/device/device.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/json.hpp"
#include "kernel/replace_file.hpp"
#include "kernel/stored_file.hpp"
#include "kernel/waits.hpp"

namespace ladle {

FIELDS(StoreReceipt, transactionId, productId, note)
FIELDS(PriceList::Product, id, price)
FIELDS(PriceList, currencyCode, products)
FIELDS(LocalStore::Books, sold, unfinished)
FIELDS_OF(LocalStore::Line, ServiceLine, refuses, seconds)

constexpr double secondsBetweenTries = 3;

const PriceList::Product* PriceList::find(const std::string& id) const {
  auto found = std::ranges::find(products, id, &Product::id);
  return found == products.end() ? nullptr : &*found;
}

LocalStore::LocalStore(PriceList prices, std::filesystem::path file, const Device& device)
    : prices_(std::move(prices)), file_(std::move(file)), device_(device) {
  openBooks();
}

/// Damaged ones are kept beside the new ones.
void LocalStore::openBooks() {
  const StoredFile file = readStored(file_);
  areOutOfReach_ = file.state == StoredFile::State::Refused;
  JsonProblems problems;
  if (!file.why.empty()) problems = {file_.string() + ": " + file.why};
  if (file.isWhole()) problems = fromJson(books_, file.content, file_.string());
  for (const std::string& problem : problems) console::warn(problem);
  if (!problems.empty() && !areOutOfReach_) putAside(file_);
}

// Prices

Subscription LocalStore::whenPricesAreReady(std::function<void()> callback) {
  if (!std::exchange(arePricesAskedFor_, true)) fetchPrices().forget();
  if (!arePricesReady_) return pricesCame_.add(std::move(callback));
  callback();
  return {};
}

Task<> LocalStore::fetchPrices() {
  while (true) {
    if (co_await reaches(*this, line_, device_)) break;
    co_await seconds(secondsBetweenTries, TimeKind::Real);
  }
  arePricesReady_ = true;
  pricesCame_();
}

std::optional<StorePrice> LocalStore::priceOf(const std::string& productId) const {
  const PriceList::Product* product = arePricesReady_ ? prices_.find(productId) : nullptr;
  if (!product) return std::nullopt;
  return StorePrice{product->price, prices_.currencyCode};
}

// Purchases

Task<StoreAnswer> LocalStore::buy(std::string productId, std::string note) {
  using enum StoreAnswer::Verdict;
  const bool knewThePrice = arePricesReady_;
  unanswered_.push_back(note);
  co_await seconds(line_.seconds, TimeKind::Real);
  const bool isReached = co_await reaches(*this, line_, device_);
  unanswered_.erase(std::ranges::find(unanswered_, note));
  if (!isReached || !knewThePrice) co_return StoreAnswer{Unreachable};
  if (line_.refuses || !prices_.find(productId)) co_return StoreAnswer{Refused};

  if (areOutOfReach_) openBooks();
  Books books = books_;
  const auto second = std::chrono::floor<std::chrono::seconds>(Loop::current().clock().utc());
  std::string id = device_.id() + '-' + std::to_string(second.time_since_epoch().count()) + '-';  // never given again
  StoreReceipt receipt{id + std::to_string(++books.sold), std::move(productId), std::move(note)};
  books.unfinished.push_back(receipt);
  if (!write(books)) co_return StoreAnswer{Refused};
  books_ = std::move(books);
  co_return StoreAnswer{Approved, std::move(receipt)};
}

void LocalStore::finish(const std::string& transactionId) {
  auto isIt = [&](const StoreReceipt& receipt) { return receipt.transactionId == transactionId; };
  if (std::erase_if(books_.unfinished, isIt) > 0) write(books_);
}

bool LocalStore::write(const Books& books) const {
  if (areOutOfReach_) return false;
  try {
    makeFolderOf(file_);
    replaceFile(file_, toJson(books, JsonStyle::Pretty) + '\n', OnDisk::Now);
    return true;
  } catch (const std::system_error& failure) {
    console::warn(std::string("The store cannot keep its books: ") + failure.what());
    return false;
  }
}

}  // namespace ladle
