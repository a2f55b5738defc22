#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace ladle {

class Content;
struct Mesh;
struct MeshRecipe;

/// The game's meshes by the address of their recipe, "meshes/chair.json". Each is built once, when first asked for.
class Meshes {
 public:
  explicit Meshes(Content& content);

  /// What is wrong with a recipe is logged with its file. In place of one that can't be read stands a pink box.
  std::shared_ptr<const Mesh> get(std::string_view address);

 private:
  Content& content_;
  std::map<std::string, std::shared_ptr<const Mesh>, std::less<>> built_;
};

}  // namespace ladle
