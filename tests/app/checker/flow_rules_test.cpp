/*
 * Gives the checker a graph and a trigger file with one faulty entry per line, and a third file
 * with a graph that lacks a guid. Texts and expectations grow from the same lists, and the faults
 * found must match them exactly.
 */
#include <gmock/gmock.h>

#include "app/checker/checker.hpp"
#include "engine/assets/asset_folders.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
using testing::ContainsRegex;

TEST(Checker, ReadsGraphsAndTriggers) {
  using Lines = std::vector<std::pair<const char*, const char*>>;
  // The order counts: the fourth entry introduces the guid "a", the fifth gives it again, and the
  // sixth asks that node for an output.
  const Lines steps = {
      {R"({"node": "Shoe"})", "there is no node \"Shoe\""},
      {R"({"node": "WaitNode", "secs": 1})", "WaitNode has no such field"},
      {R"({"node": "WaitNode", "seconds": "long"})", "a number expected"},
      {R"({"node": "FillerNode", "guid": "a", "exit": "shoe"})", "no node has the guid \"shoe\""},
      {R"({"node": "FillerNode", "guid": "a"})", "given twice"},
      {R"({"node": "PrintNode", "message": {"from": "a.shoe"}})", "FillerNode has no output \"shoe\""},
      {R"({"node": "PrintNode", "message": {"input": "shoe"}})", "none called \"shoe\""},
      {R"({"node": "NotNode"})", "is no step"},
      {R"({"node": "DataStoreNode", "scope": "App Session", "variable": "shoe"})", "no variable \"shoe\""},
      {R"({"node": "SubGraphNode", "subgraph": "graphs/parts/shoe.json"})", "there is no graph"},
  };
  // The last entry aims at the graph Queued, written below, so that only its value is at fault.
  const Lines triggers = {
      {R"({"eventType": "ShoeEvent"})", "no signal \"ShoeEvent\""},
      {R"({"eventType": "LevelUpEvent", "targetGraphs": ["Shoe"]})", "no graph \"Shoe\""},
      {R"({"eventType": "LevelUpEvent", "properties": [{"propertyName": "shoe"}]})", "no field \"shoe\""},
      {R"({"eventType": "LevelUpEvent", "properties": [{"propertyName": "CurrentLevel", "targetValue": "2"}]})",
       "counts only with"},
      {R"({"eventType": "LevelUpEvent", "targetGraphs": ["Queued"], )"
       R"("properties": [{"propertyName": "CurrentLevel", "checkProperty": true, "targetValue": "two"}]})",
       "\"two\" is no"},
  };
  TemporaryFolder folder;
  std::vector<testing::Matcher<std::string>> expected{ContainsRegex("Queued.json:1: .*needs a \"guid\"")};
  auto write = [&](const std::string& file, std::string text, const Lines& lines, const char* end) {
    int number = 1;
    for (auto& [line, fault] : lines) {
      text += std::string("\n") + line + ",";
      expected.push_back(ContainsRegex(file + ":" + std::to_string(++number) + ": .*" + fault));
    }
    folder.write(file, text + end);
  };
  write("graphs/Faulty.json", R"({"flowGraph": {"steps": [)", steps, "]}}");
  write("graph-triggers/faulty.json", R"({"graphTriggers": [)", triggers, "]}");
  // The missing guid counts here, in a graph with a queueIdentifier. Faulty.json has steps without
  // one too, and no such fault is expected there.
  folder.write("graphs/Queued.json",
               R"({"queueIdentifier": "Main", "flowGraph": {"steps": [{"node": "FillerNode"}]}})");
  auto folders = assetFolders();
  folders.insert(folders.begin(), folder.path());
  EXPECT_THAT(checkContent(folders), testing::UnorderedElementsAreArray(expected));
}
