#pragma once
#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "engine/scene/scene.hpp"
#include "kernel/json.hpp"

namespace ladle {

class Content;

/// Objects as text:
///
///   {
///     "extends": "prefabs/furniture.json",       // everything there, with what follows laid over it
///     "tag": "Furniture", "layer": "Default", "active": true,
///     "position": [0, 0, 2], "rotation": [0, 90, 0], "scale": 1,
///     "components": {
///       "MeshView": {"mesh": "meshes/table.json"},
///       "Table": {"plate": "Plate", "bell": "../Counter/Bell"}   // references are paths to objects
///     },
///     "children": {"Plate": {"extends": "prefabs/plate.json"}, "Old lamp": null},
///     "childrenFrom": "prefabs/table/"           // a child for each file in it: "20-Vase.json" is the child Vase
///   }
///
/// The children from a folder follow the others, in the order of their files' names; folders within are passed over.
///
/// Components are named by their class, members by their fields; a second one of a class is "Class 2". A component that
/// an extended prefab has too is changed, not replaced; null removes. References start at the component's own object,
/// with "/" at the prefab's root. What is wrong is logged with file and line and left out; for a prefab that cannot be
/// read at all a placeholder stands in. Any component may begin with "enabled": false.
class Prefabs {
 public:
  explicit Prefabs(Content& content);

  /// A new object from the prefab, with its dependencies and first hooks. Before them, `prepare` may change it.
  Object& make(std::string_view address, Scene& scene, Object* parent = nullptr,
               const std::function<void(Object&)>& prepare = nullptr);

  /// The whole text of a prefab with everything it extends; nullptr when there is none.
  const JsonNode* resolved(std::string_view address);
  /// Stands in for broken ones.
  void setPlaceholder(std::string address) { placeholder_ = std::move(address); }

 private:
  struct Pending;
  JsonNode resolve(JsonNode node, int depth);
  void addChildrenOfFolder(JsonNode& node);
  void build(Object& object, const JsonNode& node, std::vector<Pending>& pending);
  void fill(Object& root, const std::vector<Pending>& pending);

  Content& content_;
  std::map<std::string, JsonNode, std::less<>> resolved_;
  int version_ = 0;  // of the content that they come from
  std::string placeholder_;
};

}  // namespace ladle
