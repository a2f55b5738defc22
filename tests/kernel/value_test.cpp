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
    if (value) read = Value::fromText(type, text);
    EXPECT_EQ(read.typeName(), type);
    EXPECT_EQ(read.text(), text);
    if (type != "Order") EXPECT_EQ(read, value);
  }
}

}  // namespace
