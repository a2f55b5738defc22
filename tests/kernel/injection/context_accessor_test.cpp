// How the game reads what it has many of: one context accessor a world, which makes one accessor an item through a
// factory that only accessors may have. What may change the save is decided by a class's name.
#include <map>
#include <string>
#include <vector>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

using namespace ladle;

namespace bistro {
CLASS_SPACE("World.BixWorld.Accessors")

struct EconomicData {
  // A product's position here is the index its accessor gets.
  std::vector<std::string> products;
};
struct SavedState {
  std::vector<std::string> products;
  std::map<std::string, int> stock;
};
struct StockChangedEvent {
  std::string product;
};

/// The only one that writes.
class StockController {
 public:
  INJECTED(StockController, (SavedState & state, SignalBus& bus)) : state_(state), bus_(bus) {}
  void Add(const std::string& product, int amount) {
    // A product without an entry starts at 0. The stock changes before the event is fired, so
    // listeners that read it see the new amount.
    state_.stock[product] += amount;
    bus_.fire(StockChangedEvent{product});
  }

 private:
  SavedState& state_;
  SignalBus& bus_;
};

class ProductAccessor {
 public:
  // The index and identifier come from the factory's caller, in this order; the container supplies
  // the rest.
  INJECTED(ProductAccessor,
           (int index, std::string identifier, const SavedState& state, StockController& stock, SignalBus& bus))
      : index(index), identifier(std::move(identifier)), state_(state), stock_(stock) {
    // The event reaches the accessors of all products, so each compares identifiers before passing
    // it on. The member is spelled with this-> because the constructor's parameter of the same
    // name has been moved from.
    changes_ = bus.on<StockChangedEvent>([this](const StockChangedEvent& event) {
      if (event.product == this->identifier) DataChanged(this->identifier);
    });
    ++made;
  }
  // Throws std::out_of_range for a product that has no stock entry yet.
  int Stock() const { return state_.stock.at(identifier); }
  void AddStock(int amount) { stock_.Add(identifier, amount); }
  Event<const std::string&> DataChanged;

  const int index;
  const std::string identifier;
  static inline int made = 0;

 private:
  const SavedState& state_;
  StockController& stock_;
  // The callback holds this, so it must not outlive the accessor. Declared last, the subscription
  // is destroyed before the other members.
  Subscription changes_;
};

class ProductContextAccessor : public IDisposable {
 public:
  INJECTED(ProductContextAccessor,
           (const EconomicData& data, const SavedState& state, Factory<ProductAccessor, int, std::string> make))
      : data_(data), make_(make) {
    // Keeps the order of the save and drops what the menu no longer has: with three products a
    // missing one gets index 3, which is not below 3.
    for (auto& product : state.products)
      if (IndexOf(product) < int(data.products.size())) identifiers.push_back(product);
  }
  // Makes the accessor on first request and lends the same one afterwards. The reference holds
  // until Dispose() clears the map.
  ProductAccessor& Get(const std::string& identifier) {
    auto& accessor = made_[identifier];
    if (!accessor) accessor = make_(IndexOf(identifier), identifier);
    return *accessor;
  }
  void Dispose() override { made_.clear(); }
  std::vector<std::string> identifiers;

 private:
  // Returns the number of products when there is no match: among leek, onion and radish, radish is
  // 2 and anything unknown is 3.
  int IndexOf(const std::string& product) const {
    return int(std::find(data_.products.begin(), data_.products.end(), product) - data_.products.begin());
  }
  const EconomicData& data_;
  Factory<ProductAccessor, int, std::string> make_;
  std::map<std::string, Owned<ProductAccessor>> made_;
};

class ProductPanelView {
 public:
  INJECTED(ProductPanelView, (ProductContextAccessor & products)) : products(products) {}
  ProductContextAccessor& products;
};
// Wants the writable save, which is kept for names with "Controller".
class GreedyView {
 public:
  INJECTED(GreedyView, (SavedState&)) {}
};
// Wants the factory itself, which is kept for names with "Accessor"; views have to go through
// ProductContextAccessor.
class CuriousView {
 public:
  INJECTED(CuriousView, (Factory<ProductAccessor, int, std::string>)) {}
};

class WorldInstaller : public Installer {
 public:
  INJECTED(WorldInstaller, (Given<EconomicData&> data, Given<SavedState&> state)) : data_(data), state_(state) {}

  void Install(Container& container) override {
    // Nobody listens until an accessor has been made, so an unheard change is no cause for a
    // remark.
    container.signals().declare<StockChangedEvent>(Audience::Optional);
    container.bindInstance(data_).onlyFor(Data);
    // The same object is bound twice: writable for controllers, and const for the wider circle
    // that Data admits.
    container.bindInstance(state_).onlyFor([](const Class& asker) { return containsAny(asker.name, {"Controller"}); });
    container.bindInstance<const SavedState>(state_).onlyFor(Data);
    container.bind<StockController>().onlyFor(Data);
    container.bindFactory<ProductAccessor>().onlyFor(
        [](const Class& asker) { return containsAny(asker.name, {"Accessor"}); });
    // andInterfaces() also offers it as IDisposable, so that the container can call Dispose(),
    // while views still find it by its own type.
    container.bind<ProductContextAccessor>().andInterfaces().onlyFor(
        [](const Class& asker) { return containsAny(asker.name, {"System", "View", "Accessor", "Node"}); });
    container.bind<ProductPanelView>();
  }

 private:
  static bool Data(const Class& asker) { return containsAny(asker.name, {"Accessor", "Controller", "System"}); }
  EconomicData& data_;
  SavedState& state_;
};

}  // namespace bistro

namespace {

using namespace bistro;

TEST(ContextAccessor, ServesViewsKeepsTheSaveFromThemAndEndsWithItsWorld) {
  EconomicData data{{"leek", "onion", "radish"}};
  SavedState state{{"radish", "leek", "gone from the menu"}, {{"leek", 2}, {"radish", 0}}};
  ProductAccessor::made = 0;
  std::vector<std::string> changed;
  // Declared outside the world's scope so that it can be examined after the world has ended.
  Subscription listening;
  {
    Container world;
    world.install<WorldInstaller>(data, state);
    world.start();

    auto& products = world.get<ProductPanelView>().products;
    EXPECT_THAT(products.identifiers, testing::ElementsAre("radish", "leek"));
    ProductAccessor& leek = products.Get("leek");
    EXPECT_EQ(&leek, &products.Get("leek"));
    EXPECT_EQ(ProductAccessor::made, 1);

    products.Get("radish");
    listening = leek.DataChanged.add([&](const std::string& product) { changed.push_back(product); });
    leek.AddStock(3);
    // Radish has an accessor too, but leek's ignores this change, so changed holds a single entry.
    products.Get("radish").AddStock(1);
    EXPECT_EQ(leek.Stock(), 5);
    EXPECT_THAT(changed, testing::ElementsAre("leek"));

    // The unary plus turns both lambdas into the same function pointer type, without which the
    // list could not be deduced.
    for (auto tryIt :
         {+[](Container& world) { world.make<GreedyView>(); }, +[](Container& world) { world.make<CuriousView>(); }}) {
      try {
        tryIt(world);
        ADD_FAILURE() << "a view was given what it must not have";
      } catch (const std::runtime_error& refusal) {
        EXPECT_THAT(refusal.what(), testing::ContainsRegex("View may not have .* bound by bistro::WorldInstaller"));
      }
    }
  }
  // The accessor that owned DataChanged went with the world, and the subscription notices.
  EXPECT_FALSE(listening.isActive());
}

}  // namespace
