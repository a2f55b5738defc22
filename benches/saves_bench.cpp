/*
 * Times writing a save as JSON text, reading it back, copying its fields, and adding to a currency
 * balance. The three save benches put their save through fill before the timed loop, so that only
 * the conversion or the copy is measured.
 */
#include <benchmark/benchmark.h>

#include "engine/assets/asset_folders.hpp"
#include "engine/content/content.hpp"
#include "game/data/persistent_state_data.hpp"
#include "kernel/json.hpp"

using namespace ladle;

/// The first restaurant, with timers and variables as a longer game has them.
static void fill(PersistentStateData& save) {
  Content content(assetFolders());
  // Whatever fromJson reports ends the program, so that no bench times a save that was read only
  // in part.
  if (!fromJson(save, *content.document("data/USWorld/in.json")).empty()) std::abort();
  for (int i = 0; i < 60; ++i) {
    save.flowGraphDictionary.Add("variable " + std::to_string(i), {"System.Int32", "5"});
    save.persistentUnlockTimeData.push_back({"bun@1", "1", "UnlockProduct", {}, {}});
  }
}

static void writeSave(benchmark::State& state) {
  PersistentStateData save;
  fill(save);
  for (auto _ : state) benchmark::DoNotOptimize(toJson(save));
  state.counters["bytes"] = double(toJson(save).size());
}
BENCHMARK(writeSave)->Unit(benchmark::kMicrosecond);

static void readSave(benchmark::State& state) {
  // The same target serves every pass, so from the second on the text is read over a save that is
  // already filled.
  PersistentStateData save, read;
  fill(save);
  std::string text = toJson(save);
  for (auto _ : state) benchmark::DoNotOptimize(fromJson(read, text));
}
BENCHMARK(readSave)->Unit(benchmark::kMicrosecond);

static void copySave(benchmark::State& state) {
  PersistentStateData save, copy;
  fill(save);
  for (auto _ : state) copyFields(save, copy);
}
BENCHMARK(copySave)->Unit(benchmark::kMicrosecond);

static void addCurrency(benchmark::State& state) {
  CurrencyValue balance("SC", 0), price("SC", 57.5);
  // Each sum feeds the next, 57.5 after one pass and 115 after two.
  for (auto _ : state) balance = balance + price;
  benchmark::DoNotOptimize(balance);
}
BENCHMARK(addCurrency);
