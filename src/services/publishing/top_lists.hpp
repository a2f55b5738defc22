#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "kernel/describe.hpp"

namespace ladle {

/// Stands in for the service that publishes who has served the most guests: it invents a hundred chefs for the world,
/// and for each country. The same plan always gives the same lists.
struct TopLists {
  static constexpr const char* address = "top-lists.json";

  struct Scores {
    double last = 1, first = 1;
    DESCRIBED(Scores);
  };
  struct Step {
    int score = 0;
    std::string world;
    DESCRIBED(Step);
  };

  int seed = 0;
  Scores world, country;
  std::vector<std::string> countries;
  int pictures = 1, flags = 1;
  std::vector<Step> steps;
  std::vector<std::string> firstWords, secondWords;
  DESCRIBED(TopLists);

  /// Into the folder "Leaderboard" of a bucket. Throws when the words make too few names, or the disk refuses.
  void write(const std::filesystem::path& bucket) const;
};

}  // namespace ladle
