#pragma once
#include "app/driver/command.hpp"
#include "app/driver/driver.hpp"
#include "app/host/host.hpp"

namespace ladle {

/// The command for a stand-in of the project whose line() is a described record: lays the JSON that follows over it,
/// and answers what it is like now.
template <class Service>
void setLine(Driver& driver, Words& words, JsonNode& answer) {
  auto& line = driver.host().container().get<Service>().line();
  if (!words.isEmpty()) {
    JsonProblems problems = fromJson(line, words.rest(), "", {JsonReading::Unknown::Report, {}});
    if (!problems.empty()) throw Command::Failure(problems.front());
  }
  answer.set("line", JsonNode::parse(toJson(line)));
}

}  // namespace ladle
