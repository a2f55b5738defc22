/*
 * Measures adding, comparing and writing BigNum amounts, each on a list that prices() makes before
 * the timed rounds begin, so that the drawing of random numbers is not counted.
 */
#include <vector>

#include <benchmark/benchmark.h>

#include "foundation/numbers/big_num.hpp"
#include "kernel/random.hpp"

using namespace ladle;
using zeph::BigNum;

/// From a few coins to billions, as a restaurant's prices are; their exponents differ.
static std::vector<BigNum> prices(std::size_t count) {
  Random random(1);
  std::vector<BigNum> amounts;
  // The exponent is a multiple of three: a draw of 2 gives 6, so a 5 in front of it stands for
  // five million.
  for (std::size_t i = 0; i < count; ++i)
    amounts.emplace_back(1 + 999 * random.unit(), std::uint32_t(3 * random.between(0, 3)));
  return amounts;
}

static void addMillionAmounts(benchmark::State& state) {
  auto amounts = prices(1'000'000);
  for (auto _ : state) {
    BigNum sum;
    for (BigNum amount : amounts) sum += amount;
    benchmark::DoNotOptimize(sum);
  }
}
BENCHMARK(addMillionAmounts)->Unit(benchmark::kMillisecond);

static void compareMillionAmounts(benchmark::State& state) {
  auto amounts = prices(1'000'000);
  for (auto _ : state) {
    int rises = 0;
    // A million amounts make 999,999 pairs, so i starts at 1. Counting the rises gives each
    // comparison a use, and the compiler can't drop it.
    for (std::size_t i = 1; i < amounts.size(); ++i) rises += amounts[i - 1] < amounts[i];
    benchmark::DoNotOptimize(rises);
  }
}
BENCHMARK(compareMillionAmounts)->Unit(benchmark::kMillisecond);

static void writeHundredThousandAmounts(benchmark::State& state) {
  auto amounts = prices(100'000);
  for (auto _ : state)
    for (BigNum amount : amounts) benchmark::DoNotOptimize(amount.GetReadableName());
}
BENCHMARK(writeHundredThousandAmounts)->Unit(benchmark::kMillisecond);
