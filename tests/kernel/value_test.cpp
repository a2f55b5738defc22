/*
 * Checks Value, which holds nothing, a number, a text, an enum or a record, by its type name and
 * text, by its JSON and by conversion to C++ types. The enum and the records are registered with
 * macros first, which lets a Value name them, write them out and reach their fields by name.
 * Records are shared and not copied, and both comparison and field access build on that.
 */
#include "kernel/value.hpp"

#include <gmock/gmock.h>

#include "kernel/json.hpp"

using namespace ladle;

namespace {

enum class Side { Left, Right };
ENUM(Side, Left, Right)

struct Order {
  virtual ~Order() = default;
  std::string dish;
  std::optional<int> table;
  DESCRIBED(Order);
};
FIELDS(Order, dish, table)
struct RushOrder : Order {
  int seconds = 0;
  DESCRIBED(RushOrder);
};
FIELDS_OF(RushOrder, Order, seconds)

struct OrderFired {
  std::string _identifier;
  std::shared_ptr<Order> order;
  float Amount = 0;
  Value anything;
  DESCRIBED(OrderFired);
};
FIELDS(OrderFired, _identifier, order, Amount, anything)

TEST(Value, IsKeptAsTypeNameAndTextAndAsJson) {
  // JSON leaves the type out where the form tells it: 5 is an int, and 2.0 a float thanks to its
  // point. A 64-bit integer, a double, an enum or a record needs `$type` to come back as what it
  // was.
  struct {
    Value value;
    std::string type, text, json;
  } cases[] = {
      {{}, "", "", "null"},
      {true, "System.Boolean", "True", "true"},
      {-5, "System.Int32", "-5", "-5"},
      {std::int64_t(5), "System.Int64", "5", R"({"$type":"System.Int64","value":5})"},
      {0.1f, "System.Single", "0.1", "0.1"},
      {2.0f, "System.Single", "2", "2.0"},
      {0.1, "System.Double", "0.1", R"({"$type":"System.Double","value":0.1})"},
      {"5", "System.String", "5", R"("5")"},
      {Side::Right, "Side", "Right", R"({"$type":"Side","value":"Right"})"},
      {Order(), "Order", R"({"dish":"","table":null})", R"({"$type":"Order","dish":"","table":null})"},
  };
  for (auto& [value, type, text, json] : cases) {
    EXPECT_EQ(value.typeName(), type);
    EXPECT_EQ(value.text(), text);
    EXPECT_EQ(toJson(value), json);
    Value read;
    EXPECT_THAT(fromJson(read, json), testing::IsEmpty());
    // An empty value has no type name to be read by, so it makes the round trip through JSON
    // alone.
    if (value) read = Value::fromText(type, text);
    EXPECT_EQ(read.typeName(), type);
    EXPECT_EQ(read.text(), text);
    // Records are equal only if they are the same object, which one that was read back is not.
    if (type != "Order") EXPECT_EQ(read, value);
  }
}

TEST(Value, ConvertsWhereThatMakesSense) {
  EXPECT_EQ(Value(3).to<float>(), 3);
  // A number that is too large stops at the limit, whereas a text that is too large, further down,
  // throws.
  EXPECT_EQ(Value(1e30).to<int>(), 2147483647);
  EXPECT_EQ(Value("0.5").to<float>(), 0.5f);
  EXPECT_EQ(Value("Right").to<Side>(), Side::Right);
  EXPECT_EQ(Value(Side::Right).to<std::string>(), "Right");
  EXPECT_EQ(Value("7").to<std::optional<int>>(), 7);
  EXPECT_EQ(Value().to<std::optional<int>>(), std::nullopt);
  EXPECT_THROW(Value("0,5").to<float>(), std::invalid_argument);
  EXPECT_THROW(Value("2147483648").to<int>(), std::invalid_argument);
  EXPECT_THROW(Value(1).to<Order>(), std::invalid_argument);
  // get() wants the very type that is held, where to() would have converted the 1.
  EXPECT_THROW(Value(1).get<float>(), std::invalid_argument);
  EXPECT_THROW(Value().get<int>(), std::invalid_argument);
  EXPECT_THROW(Value::fromText("System.Int32", "0.5"), std::invalid_argument);
  EXPECT_THROW(Value::fromText("System.Nothing", "5"), std::invalid_argument);
}

TEST(Value, ComparesNumbersByCountAndRecordsByIdentity) {
  EXPECT_LT(Value(1), Value(1.5f));
  EXPECT_EQ(Value(2), Value(2.0));
  EXPECT_LT(Value("a"), Value("b"));
  EXPECT_NE(Value("1"), Value(1));
  // Text and numbers have no order between them, not even when they look alike.
  EXPECT_EQ(Value("1") <=> Value(1), std::partial_ordering::unordered);
  EXPECT_NE(Value(), Value(0));
  // The copy shares the record, so it is equal; a new Order with the same fields is not.
  Value order = Order(), same = order;
  EXPECT_EQ(order, same);
  EXPECT_NE(order, Value(Order()));
}

TEST(Value, CarriesFieldsByNameAndSharesRecords) {
  auto rush = std::make_shared<RushOrder>();
  OrderFired signal{"pie", rush, 2.5f, Side::Left};
  EXPECT_EQ(getField(signal, "_identifier"), Value("pie"));
  EXPECT_EQ(getField(signal, "anything"), Value(Side::Left));
  // Names of fields are matched by case: this one is `Amount`.
  EXPECT_EQ(getField(signal, "amount"), std::nullopt);

  Value order = *getField(signal, "order");
  signal.order = nullptr;
  EXPECT_EQ(order.find<Order>(), rush.get()) << "it keeps the record that the signal shared";
  EXPECT_EQ(order.find<RushOrder>(), rush.get());
  // The field is declared as a pointer to Order, yet the value tells what the record really is.
  EXPECT_EQ(order.typeName(), "RushOrder");
  EXPECT_EQ(order.find<OrderFired>(), nullptr);

  setField(signal, "order", order);
  // The text is converted to the type of the field.
  setField(signal, "Amount", "0.25");
  EXPECT_EQ(signal.order, rush);
  EXPECT_EQ(signal.Amount, 0.25f);
  EXPECT_THROW(setField(signal, "order", OrderFired()), std::invalid_argument);
  EXPECT_THROW(setField(signal, "Missing", 1), std::invalid_argument);
  // The failed calls have left the field as it was.
  EXPECT_EQ(signal.order, rush);
}

}  // namespace
