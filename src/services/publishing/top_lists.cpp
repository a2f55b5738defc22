#include "services/publishing/top_lists.hpp"

#include <cmath>
#include <fstream>
#include <stdexcept>

#include "kernel/json.hpp"
#include "kernel/random.hpp"
#include "kernel/text.hpp"

namespace ladle {

FIELDS(TopLists::Scores, last, first)
FIELDS(TopLists::Step, score, world)
FIELDS(TopLists, seed, world, country, countries, pictures, flags, steps, firstWords, secondWords)

namespace {

constexpr int places = 100;

JsonNode inventChef(const TopLists& plan, std::string name, int score, Random& random) {
  JsonNode chef;
  std::size_t steps = 0;
  while (steps < plan.steps.size() && score >= plan.steps[steps].score) ++steps;
  chef.set("score", score);
  chef.set("cloudId", "invented " + name);
  chef.set("name", std::move(name));
  chef.set("worldId", steps == 0 ? "" : plan.steps[random.chance(0.6) ? steps - 1 : random.index(steps)].world);
  chef.set("picture", toText(random.between(0, plan.pictures - 1)));
  chef.set("flag", random.between(0, plan.flags - 1));
  return chef;
}

JsonNode inventList(const TopLists& plan, TopLists::Scores scores, Random& random) {
  std::vector<std::string> names;
  for (const std::string& first : plan.firstWords)
    for (const std::string& second : plan.secondWords) names.push_back(first + ' ' + second);
  if (names.size() < places) throw std::invalid_argument("the top lists have too few words for their names");

  JsonNode list, document;
  for (int place = 0; place < places; ++place) {
    const double way = (place + random.between(-0.4f, 0.4f)) / (places - 1);  // uneven, but still in order
    const int score = saturate<int>(scores.first * std::pow(scores.last / scores.first, way));
    std::swap(names[random.index(names.size())], names.back());
    list.add(inventChef(plan, std::move(names.back()), score, random));
    names.pop_back();
  }
  document.set("list", std::move(list));
  return document;
}

}  // namespace

void TopLists::write(const std::filesystem::path& bucket) const {
  const std::filesystem::path folder = bucket / "Leaderboard";
  std::filesystem::create_directories(folder);
  Random random{std::uint64_t(seed)};
  auto publish = [&](const std::string& name, Scores scores) {
    std::ofstream file(folder / name);
    if (!(file << toJson(inventList(*this, scores, random))).flush()) throw std::runtime_error("cannot write " + name);
  };
  publish("topScorers.json", world);
  for (const std::string& code : countries) publish(code + "_topScorers.json", country);
}

}  // namespace ladle
