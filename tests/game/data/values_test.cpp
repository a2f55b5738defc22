#include <gmock/gmock.h>

#include "game/data/persistent_data.hpp"
#include "game/data/values/currency_value.hpp"
#include "game/data/values/reward.hpp"
#include "game/data/values/time_stamp.hpp"
#include "kernel/json.hpp"
#include "kernel/text.hpp"
#include "support/printed_amounts.hpp"

using namespace ladle;
using zeph::BigNum;

TEST(CurrencyValue, KeepsEveryDigitInSavesAndNoNumberInMemory) {
  struct Case {
    double amount;
    const char *saved, *hidden;
  };
  for (auto& [amount, saved, hidden] : {Case{1500, "1.5e3", "AAAAAAAA+D8=!AwAAAA=="},
                                        {250, "250e0", "AAAAAABAb0A=!AAAAAA=="},
                                        {0, "0e0", "AAAAAAAAAAA=!AAAAAA=="},
                                        {-1500, "-1.5e3", "AAAAAAAA+L8=!AwAAAA=="},
                                        {16.875, "16.875e0", nullptr},
                                        {10070, "10.07e3", nullptr},
                                        {1.0 / 3e-40, nullptr, nullptr}}) {
    CurrencyValue value("SC", amount), read("XP", 7);
    std::string json = toJson(value);
    if (saved) EXPECT_EQ(json, "{\"serializedAmount\":\"" + std::string(saved) + "\",\"identifier\":\"SC\"}");
    if (hidden) EXPECT_EQ(value.Hidden().Code(), hidden);
    EXPECT_THAT(fromJson(read, json), testing::IsEmpty());
    EXPECT_EQ(read, value) << json;
  }
}

TEST(CurrencyValue, ReadsWhatOlderSavesAndHandsWrote) {
  struct Case {
    const char* json;
    double amount;
    bool isSound = true;
  };
  for (auto& [json, amount, isSound] : {Case{R"({"serializedAmount":"1.23e3","identifier":"SC"})", 1230},
                                        {R"({"serializedAmount":"1000e3"})", 1e6},
                                        {R"({"serializedAmount":"250"})", 250},
                                        {R"({"serializedAmount":""})", 0},
                                        {R"({"identifier":"SC"})", 0},
                                        {R"({"serializedAmount":"rich"})", 0, false},
                                        {R"({"serializedAmount":"1e99999999999"})", 0, false}}) {
    CurrencyValue value;
    EXPECT_EQ(fromJson(value, json).empty(), isSound) << json;
    EXPECT_EQ(value.Amount(), BigNum(amount)) << json;
  }
}

TEST(CurrencyValue, CountsInTheCurrencyOnTheLeft) {
  CurrencyValue money("SC", 1500), gems("HC", 500);
  EXPECT_EQ(money + gems, CurrencyValue("SC", 2000));
  EXPECT_EQ(gems - money, CurrencyValue("HC", -1000));
  EXPECT_EQ((gems - money).Abs(), CurrencyValue("HC", 1000));
  EXPECT_EQ(0.5f * money, CurrencyValue("SC", 750));
  EXPECT_EQ(money * -2, money);
  EXPECT_EQ(money.ToString(), "1.5k SC");
}

TEST(Reward, SharesItsAmountsWithCopies) {
  Reward reward;
  reward.AddCurrency({"SC", 10}).AddCurrency({"HC", 1}).AddCurrency({"SC", 5});
  Reward copy = reward, deep;
  copyFields(reward, deep);
  copy.AddCurrency({"HC", 2}).AddCurrency({"XP", 3});
  EXPECT_EQ(toJson(reward.currencyReward),
            R"([{"serializedAmount":"15e0","identifier":"SC"},{"serializedAmount":"3e0","identifier":"HC"}])");
  EXPECT_EQ(toJson(deep), toJson(reward));
  EXPECT_EQ(copy.currencyReward.size(), 3u);

  VirtualClock clock;
  int before = reward.Regenerate(clock).id;
  EXPECT_NE(reward.Regenerate(clock).id, before);
}

TEST(TimeStamp, IsTheTextOfAMoment) {
  TimeStamp newYear = *parseDate("2023-01-01T00:00:01Z"), before = *parseDate("2022-12-31T23:59:59Z");
  EXPECT_EQ(toJson(before), R"({"savedString":"12/31/2022 23:59:59"})");
  EXPECT_GT(before, newYear);
  EXPECT_LT(before.DateTime(), newYear.DateTime());
  EXPECT_EQ(dateText(TimeStamp().DateTime()), "01/01/0001 00:00:00");
  TimeStamp wrong;
  wrong.savedString = "yesterday";
  EXPECT_THROW(wrong.DateTime(), std::invalid_argument);
}

TEST(OfferContent, HoldsAnAmountAsAWholeNumber) {
  struct Case {
    BigNum amount;
    int value;
    unsigned exponential;
  };
  for (auto& [amount, value, exponential] : {Case{{1.5, 9}, 1500000, 3}, {{2.5, 2}, 250, 0}, {1234567.5, 1234567, 0}}) {
    OfferContentData content{CurrencyValue("HC", amount)};
    EXPECT_EQ(content.currencyContent.value, value);
    EXPECT_EQ(content.currencyContent.exponential, exponential);
  }
  EXPECT_EQ(OfferContentData().currencyContent.GetCurrencyValue(), CurrencyValue("SC", 0));
}
