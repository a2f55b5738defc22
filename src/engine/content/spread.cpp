/*
 * Joins the members of several JSON files into one object, skipping files that are absent or do
 * not parse. Files are read in order and the first to give a name keeps it, so their order settles
 * conflicts.
 */
#include "engine/content/spread.hpp"

#include <string>
#include <vector>

#include "engine/content/content.hpp"

namespace ladle {

JsonNode gather(Content& content, std::string_view file, std::string_view folder) {
  std::vector<std::string> files = content.list(folder);
  // Put in front of the sorted list, so that its names win over those in the folder.
  if (!content.file(file).empty()) files.emplace(files.begin(), file);
  JsonNode all = JsonNode::object();
  for (const std::string& address : files) {
    const JsonNode* document = content.document(address);
    if (!document) continue;
    if (document->kind() != JsonNode::Kind::Object) {
      content.complain(document->place() + ": a list by names is written {...}");
      continue;
    }
    for (const JsonNode& member : document->items()) {
      if (const JsonNode* first = all.find(member.name()))
        content.complain(member.place() + ": \"" + member.name() + "\" is given twice, first at " + first->place());
      else
        all.set(member.name(), member);
    }
  }
  return all;
}

JsonNode iconList(Content& content) {
  return gather(content, "icons.json", "icon-lists/");
}

}  // namespace ladle
