/*
 * Measures turning a data block into JSON, reading it back and copying it field by field. The
 * structs imitate a product with text, numbers, a flag, an enum and nested lists, and FIELDS names
 * the members that toJson, fromJson and copyFields go through. largeBlock() fills the block before
 * the timed rounds, so that making it is not counted.
 */
#include <map>

#include <benchmark/benchmark.h>

#include "kernel/json.hpp"

using namespace ladle;

namespace {

enum class Rarity { Common, Rare };
ENUM(Rarity, Common, Rare)

struct Price {
  std::string currency = "coin";
  double amount = 1.25e6;
  DESCRIBED(Price);
};
FIELDS(Price, currency, amount)

struct SoldSoup {
  std::string identifier = "product_leek_soup";
  int startLevel = 1;
  float seconds = 0.35f;
  bool isPremium = false;
  Rarity rarity = Rarity::Rare;
  std::vector<int> thresholds{10, 25, 50, 100, 200};
  // Three prices with their defaults: no Price can be made from a number, so the 3 is a size,
  // whereas the braces of thresholds list five values.
  std::vector<Price> prices{3};
  std::vector<std::string> ingredients{"leek", "potato", "cream"};
  DESCRIBED(SoldSoup);
};
FIELDS(SoldSoup, identifier, startLevel, seconds, isPremium, rarity, thresholds, prices, ingredients)

struct Block {
  std::vector<std::shared_ptr<SoldSoup>> products;
  DESCRIBED(Block);
};
FIELDS(Block, products)

/// A data block of 300 KB, as a restaurant's products fill it.
Block largeBlock() {
  Block block;
  for (int i = 0; i < 1080; ++i) block.products.push_back(std::make_shared<SoldSoup>());
  return block;
}

}  // namespace

static void readDataBlock(benchmark::State& state) {
  std::string text = toJson(largeBlock());
  for (auto _ : state) {
    Block block;
    benchmark::DoNotOptimize(fromJson(block, text));
  }
  state.SetBytesProcessed(state.iterations() * text.size());
}
BENCHMARK(readDataBlock)->Unit(benchmark::kMillisecond);

static void writeDataBlock(benchmark::State& state) {
  Block block = largeBlock();
  // Sums the text of all rounds, so it isn't multiplied by the iterations as the reader's is.
  std::size_t size = 0;
  for (auto _ : state) size += toJson(block).size();
  state.SetBytesProcessed(size);
}
BENCHMARK(writeDataBlock)->Unit(benchmark::kMillisecond);

static void copyDataBlock(benchmark::State& state) {
  Block from = largeBlock();
  for (auto _ : state) {
    Block to;
    copyFields(from, to);
  }
}
BENCHMARK(copyDataBlock)->Unit(benchmark::kMillisecond);
